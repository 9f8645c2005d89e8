/*
 * Compiles two sources, links them into an OpenGL program and sets its uniforms by name. A failure
 * to compile or link becomes an exception with the driver's log. The setters find their uniform
 * through Place and act on the program in use, so Use has to come before them.
 */
#include "engine/graphics/Shader.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <stdexcept>

static unsigned Compile(GLenum half, std::string_view text)
{
    // The version must be the first line, so it is put before the text. GLSL ES has no default
    // precision for sampler2DArray, and none for floats in fragment shaders.
    const std::string whole = "#version 300 es\nprecision highp float;\nprecision highp sampler2DArray;\n" + std::string(text);
    const char *source = whole.c_str();
    const unsigned shader = glCreateShader(half);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if(good)
        return shader;
    char words[2000] = "";
    glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    throw std::runtime_error(std::string("shader: ") + words);
}

Shader::Shader(std::string_view vertex, std::string_view fragment) : id(glCreateProgram())
{
    const unsigned halves[] = {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)};
    for(const unsigned half : halves)
        glAttachShader(id, half);
    glLinkProgram(id);
    // Once linked, the program no longer needs its halves.
    for(const unsigned half : halves) // attached shaders stay in memory
    {
        glDetachShader(id, half);
        glDeleteShader(half);
    }
    int good = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &good);
    if(good)
        return;
    char words[2000] = "";
    glGetProgramInfoLog(id, sizeof words, nullptr, words);
    throw std::runtime_error(std::string("shader: ") + words);
}

Shader::~Shader() { glDeleteProgram(id); }
void Shader::Use() const { glUseProgram(id); }

int Shader::Place(const char *name) const
{
    const auto known = std::find_if(places.begin(), places.end(), [&](const auto &place) { return place.first == name; });
    // A name that is not found is remembered too, with -1, so OpenGL is asked once for each name.
    // Setting a uniform at -1 does nothing.
    return known != places.end() ? known->second : places.emplace_back(name, glGetUniformLocation(id, name)).second;
}

void Shader::Set(const char *name, int value) const { glUniform1i(Place(name), value); }
void Shader::Set(const char *name, float x) const { glUniform1f(Place(name), x); }
void Shader::Set(const char *name, float x, float y) const { glUniform2f(Place(name), x, y); }
void Shader::Set(const char *name, float x, float y, float z) const { glUniform3f(Place(name), x, y, z); }
void Shader::Set(const char *name, float x, float y, float z, float w) const { glUniform4f(Place(name), x, y, z, w); }
void Shader::SetMatrix(const char *name, const float *columns) const { glUniformMatrix4fv(Place(name), 1, false, columns); }
