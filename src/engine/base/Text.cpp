/*
 * Converts between texts, numbers and characters without using the locale. Numbers go through
 * to_chars and from_chars, and the functions for characters work directly on the bits of UTF-8.
 */
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>

// With the values "3" and "10", "{0} of {1}" becomes "3 of 10". Inserted values are not searched
// for places again.
std::string ReplacePlaces(std::string_view text, const std::vector<std::string> &values)
{
    std::string out;
    out.reserve(text.size() + 16);
    for(std::size_t i = 0; i < text.size(); ++i)
    {
        std::size_t index = 0;
        const char *const begin = text.data() + i + 1, *const end = text.data() + text.size();
        if(text[i] == '{')
            if(const auto [stop, error] = std::from_chars(begin, end, index);
               error == std::errc() && stop != end && *stop == '}' && index < values.size())
            {
                out += values[index];
                // Now at the closing brace, which the loop then steps over.
                i = stop - text.data();
                continue;
            }
        out += text[i];
    }
    return out;
}

template <class T> static std::string Write(T value)
{
    // Enough for the shortest exact form of a double, at most 24 characters.
    char buffer[40];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr};
}
std::string ToText(double value) { return Write(value); }
std::string ToText(long long value) { return Write(value); }
std::string ToText(unsigned long long value) { return Write(value); }

template <class T> static T Read(std::string_view text, T fallback)
{
    const auto start = text.find_first_not_of(" \t\r\n");
    if(start == text.npos)
        return fallback;
    // from_chars accepts neither leading spaces nor a plus sign. " +12px" gives 12, while a number
    // too large for the type gives the fallback.
    text.remove_prefix(start + (text[start] == '+'));
    T value;
    return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc() ? value : fallback;
}
double ToNumber(std::string_view text, double fallback) { return Read(text, fallback); }
long long ToInteger(std::string_view text, long long fallback) { return Read(text, fallback); }

// Empty pieces are kept: "a,,b" gives three, and an empty text gives one.
std::vector<std::string> Split(std::string_view text, char at)
{
    std::vector<std::string> out;
    for(std::size_t start = 0;;)
    {
        const std::size_t end = text.find(at, start);
        out.emplace_back(text.substr(start, end - start));
        if(end == text.npos)
            return out;
        start = end + 1;
    }
}

std::string ToLower(std::string text)
{
    // Bytes of longer UTF-8 characters lie outside this range and stay as they are.
    for(char &c : text)
        if(c >= 'A' && c <= 'Z')
            c += 'a' - 'A';
    return text;
}

std::string ToUpper(std::string text)
{
    for(char &c : text)
        if(c >= 'a' && c <= 'z')
            c -= 'a' - 'A';
    return text;
}

std::string ShownId(const std::string &deviceId) { return ToUpper(deviceId.substr(0, 8)); }

std::u32string ToCharacters(std::string_view text)
{
    std::u32string out;
    for(std::size_t i = 0; i < text.size();)
    {
        const unsigned char first = text[i++];
        // The number of bytes that follow. 0xc0 and 0xc1 could only begin overlong forms, and from
        // 0xf5 on the result would exceed U+10FFFF.
        const int more = first < 0x80                    ? 0
                         : first >= 0xc2 && first < 0xe0 ? 1
                         : first >= 0xe0 && first < 0xf0 ? 2
                         : first >= 0xf0 && first < 0xf5 ? 3
                                                         : -1;
        // The mask keeps the payload of the first byte: for c3 a9 that is 3, and the next byte
        // makes it 3 << 6 | 0x29 = 0xe9.
        char32_t c = more < 0 ? 0xfffd : more == 0 ? first : first & (0x3f >> more);
        for(int k = 0; k < more; ++k)
        {
            // The byte that doesn't fit is not consumed, so it begins the next character.
            if(i == text.size() || (text[i] & 0xc0) != 0x80)
            {
                c = 0xfffd;
                break;
            }
            c = c << 6 | (text[i++] & 0x3f);
        }
        // Refuses overlong forms, values beyond Unicode and surrogates.
        if((more == 2 && c < 0x800) || (more == 3 && (c < 0x10000 || c > 0x10ffff)) || (c >= 0xd800 && c < 0xe000))
            c = 0xfffd;
        out += c;
    }
    return out;
}

std::string ToUtf8(std::u32string_view characters)
{
    std::string out;
    for(const char32_t c : characters)
    {
        // U+20AC takes the third case and becomes e2 82 ac.
        if(c < 0x80)
            out += char(c);
        else if(c < 0x800)
            out += {char(0xc0 | c >> 6), char(0x80 | (c & 0x3f))};
        else if(c < 0x10000)
            out += {char(0xe0 | c >> 12), char(0x80 | (c >> 6 & 0x3f)), char(0x80 | (c & 0x3f))};
        else
            out += {char(0xf0 | c >> 18), char(0x80 | (c >> 12 & 0x3f)), char(0x80 | (c >> 6 & 0x3f)), char(0x80 | (c & 0x3f))};
    }
    return out;
}

std::size_t CountCharacters(std::string_view utf8)
{
    // Counts the bytes that begin a character; on broken text the result can differ from the
    // length of ToCharacters.
    return std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xc0) != 0x80; });
}

bool IsControl(char32_t c) { return c < 0x20 || (c >= 0x7f && c < 0xa0) || c == 0x2028 || c == 0x2029; }
