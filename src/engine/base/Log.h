#pragma once
#include "engine/base/Text.h"
#include <exception>

// One log for the whole game: to the terminal or, once SetFile was called, to a file; the terminal then shows only what went wrong. Never
// write a secret, a token or a player's words into it.
namespace Log
{
enum class Level
{
    Debug,
    Info,
    Warning,
    Error
};

void Write(Level level, const std::string &text);
void Exception(std::string_view where, const std::exception_ptr &error);
void SetFile(const std::string &path);
void SetLevel(Level atLeast);

template <class... V> void Debug(std::string_view text, const V &...values) { Write(Level::Debug, Format(text, values...)); }
template <class... V> void Info(std::string_view text, const V &...values) { Write(Level::Info, Format(text, values...)); }
template <class... V> void Warning(std::string_view text, const V &...values) { Write(Level::Warning, Format(text, values...)); }
template <class... V> void Error(std::string_view text, const V &...values) { Write(Level::Error, Format(text, values...)); }

// Counts what is written while it lives: a test that expects a clean run, or a certain complaint, holds one.
class Watch
{
public:
    Watch();
    ~Watch();
    Watch(const Watch &) = delete;
    int errors = 0, warnings = 0;
    std::string text; // all lines of warnings and errors
};
}
