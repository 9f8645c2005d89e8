#pragma once
#include <string>
#include <string_view>

// Reserved: nothing uses this class. A text in escaped form: the characters U+1000 to U+FFFF stand as a backslash, "u" and four hexadecimal
// digits.
class UTF8String
{
public:
    explicit UTF8String(std::string content) : m_strContent(std::move(content)) {}
    static UTF8String ValueOf(std::string_view content); // escapes the text
    const std::string &Escaped() const { return m_strContent; }

    // The unescaped text. It also understands the escapes of EscapeCharacter. An incomplete escape is kept as it is.
    std::string ToString() const;

    // These return U+FFFD if the digits are not hexadecimal.
    static char32_t HexStringToChar(std::string_view content);
    static char32_t HexArrayToChar(std::u32string_view content, std::size_t startIndex); // four digits

    static char32_t EscapeCharacter(char32_t c); // the control character of 0, n, r or t; any other character is unchanged

private:
    std::string m_strContent;
};
