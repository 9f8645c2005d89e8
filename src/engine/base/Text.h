#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Fills in the placeholders of texts such as "{0} of {1}". Texts may come from translators, so a missing, repeated or malformed placeholder
// is left as it is and never an error.
std::string ReplacePlaces(std::string_view text, const std::vector<std::string> &values);

// Formats numbers and texts independently of the computer's language: "1234.5", never "1.234,5".
std::string ToText(double value);
std::string ToText(long long value);
std::string ToText(unsigned long long value);
inline std::string ToText(bool value) { return value ? "true" : "false"; }
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(const std::string &value) { return value; }
inline std::string ToText(const char *value) { return value; }
template <class T>
requires(std::is_integral_v<T> || std::is_enum_v<T>) std::string ToText(T value)
{
    if constexpr(std::is_signed_v<T> || std::is_enum_v<T>)
        return ToText(static_cast<long long>(value));
    else
        return ToText(static_cast<unsigned long long>(value));
}

template <class... Values> std::string Format(std::string_view text, const Values &...values)
{
    return ReplacePlaces(text, {ToText(values)...});
}

// Reads the number at the start of the text, or returns the fallback. Independent of the computer's language.
double ToNumber(std::string_view text, double fallback = 0);
long long ToInteger(std::string_view text, long long fallback = 0);

std::vector<std::string> Split(std::string_view text, char at);
std::string ToLower(std::string text); // ASCII letters only
std::string ToUpper(std::string text); // the same

// The beginning of a device's id, by which players and support name it. The whole id is a credential.
std::string ShownId(const std::string &deviceId);

// Lengths and cuts in characters, not bytes.
std::u32string ToCharacters(std::string_view utf8); // broken bytes become U+FFFD
std::string ToUtf8(std::u32string_view characters);
std::size_t CountCharacters(std::string_view utf8);
bool IsControl(char32_t c); // line breaks included, also those of other alphabets
