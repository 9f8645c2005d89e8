/*
 * Converts between plain UTF-8 and an escaped form, working on whole code points through
 * ToCharacters and ToUtf8. ToString scans the text once and hands four-digit codes to
 * HexArrayToChar and short escapes to EscapeCharacter. A wrong code becomes U+FFFD instead of an
 * error.
 */
#include "frame/UTF8String.h"
#include "engine/base/Text.h"
#include <charconv>
#include <cstdio>

UTF8String UTF8String::ValueOf(std::string_view content)
{
    std::string escaped;
    for(const char32_t c : ToCharacters(content))
        if(c >= 0x1000 && c <= 0xFFFF)
        {
            char escape[8];
            std::snprintf(escape, sizeof(escape), "\\u%04X", unsigned(c));
            escaped += escape;
        }
        else
            escaped += ToUtf8({&c, 1});
    return UTF8String(escaped);
}

std::string UTF8String::ToString() const
{
    const std::u32string text = ToCharacters(m_strContent);
    std::u32string result;
    for(std::size_t i = 0; i < text.size(); ++i)
    {
        const bool isEscape = text[i] == U'\\' && i + 1 < text.size();
        const bool isCode = isEscape && (text[i + 1] == U'u' || text[i + 1] == U'U');
        if(isCode && i + 5 < text.size())
        {
            result += HexArrayToChar(text, i + 2);
            i += 5;
        }
        else if(isEscape && !isCode)
            result += EscapeCharacter(text[++i]);
        else
            result += text[i];
    }
    return ToUtf8(result);
}

char32_t UTF8String::HexStringToChar(std::string_view content)
{
    const char *const end = content.data() + content.size();
    unsigned code = 0;
    const std::from_chars_result read = std::from_chars(content.data(), end, code, 16);
    // The whole input must be consumed: "4G" stops at the G and gives U+FFFD, as does an empty
    // string.
    return read.ec == std::errc() && read.ptr == end ? char32_t(code) : U'\uFFFD';
}

char32_t UTF8String::HexArrayToChar(std::u32string_view content, std::size_t startIndex)
{
    return HexStringToChar(ToUtf8(content.substr(startIndex, 4)));
}

char32_t UTF8String::EscapeCharacter(char32_t c)
{
    switch(c)
    {
    case U'0':
        return U'\0';
    case U'n':
        return U'\n';
    case U'r':
        return U'\r';
    case U't':
        return U'\t';
    default:
        return c;
    }
}
