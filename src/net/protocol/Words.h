#pragma once
#include <string>
#include <string_view>

// Checks of texts that players write and others read.

// True when the text is valid UTF-8 without line breaks or control characters.
bool IsOneLine(std::string_view text);

// The text in small letters, of any alphabet, for comparisons.
std::string Lower(std::string_view text);

// The text without white space or invisible characters at either end.
std::string Trimmed(std::string_view text);
