#pragma once
#include <string>
#include <string_view>
#include <vector>

// A program for the graphics card. Both halves are GLSL ES 3.00 without the version line; a mistake in them is an exception that
// carries the compiler's words.
class Shader
{
public:
    Shader(std::string_view vertex, std::string_view fragment);
    ~Shader();
    Shader(const Shader &) = delete;
    Shader &operator=(const Shader &) = delete;

    void Use() const;
    int Place(const char *name) const;           // of a uniform; -1: it has none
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
