#pragma once
#include "engine/base/Text.h"
#include <exception>

// The log of the game. It goes to the terminal or, after SetFile, to a file; the terminal then shows only warnings and errors. Never log a
// secret, a token or what players write to each other; their names may be logged.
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
// The file of the last run is kept as "<path>.old". Whatever ends this run by force is written to the log as well: a failed assertion, an
// exception that nobody catches, or a signal with the calls that led to it.
void SetFile(const std::string &path);
void SetLevel(Level atLeast);

template <class... V> void Debug(std::string_view text, const V &...values) { Write(Level::Debug, Format(text, values...)); }
template <class... V> void Info(std::string_view text, const V &...values) { Write(Level::Info, Format(text, values...)); }
template <class... V> void Warning(std::string_view text, const V &...values) { Write(Level::Warning, Format(text, values...)); }
template <class... V> void Error(std::string_view text, const V &...values) { Write(Level::Error, Format(text, values...)); }

// Counts the warnings and errors that are logged while it exists, for tests that expect none or a certain one.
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
