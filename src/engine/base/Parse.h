#pragma once
#include <charconv>
#include <optional>
#include <string_view>

// Parses a text that holds one number and nothing else but blanks around it. Empty if it does not, or if the number does not fit the type.
template <class Number> std::optional<Number> Parse(std::string_view text)
{
    const std::size_t first = text.find_first_not_of(" \t");
    if(first == text.npos)
        return std::nullopt;
    const char *const begin = text.data() + first + (text[first] == '+'), *const end = text.data() + text.find_last_not_of(" \t") + 1;
    Number value{};
    const auto [stop, error] = std::from_chars(begin, end, value);
    return error == std::errc() && stop == end ? std::optional(value) : std::nullopt;
}
