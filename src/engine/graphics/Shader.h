#pragma once
#include <string>
#include <string_view>
#include <vector>

// A shader program. Both sources are GLSL ES 3.00 without the version line. An error in them is an exception with the compiler's message.
class Shader
{
public:
    Shader(std::string_view vertex, std::string_view fragment);
    ~Shader();
    Shader(const Shader &) = delete;
    Shader &operator=(const Shader &) = delete;

    void Use() const;
    int Place(const char *name) const;           // location of a uniform; -1 if there is none
    void Set(const char *name, int value) const; // the program must be in use
    void Set(const char *name, float x) const;
    void Set(const char *name, float x, float y) const;
    void Set(const char *name, float x, float y, float z) const;
    void Set(const char *name, float x, float y, float z, float w) const;
    void SetMatrix(const char *name, const float *columns) const; // 4 x 4

private:
    unsigned id = 0;
    mutable std::vector<std::pair<std::string, int>> places;
};
