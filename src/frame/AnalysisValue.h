#pragma once
#include <concepts>
#include <map>
#include <string>
#include <variant>

// A property of an analytics event or of the player. It keeps its type when it is sent.
struct AnalysisValue : std::variant<bool, long long, double, std::string>
{
    using Base = std::variant<bool, long long, double, std::string>;
    AnalysisValue(bool value) : Base(value) {}
    AnalysisValue(std::integral auto value) : Base(static_cast<long long>(value)) {}
    AnalysisValue(std::floating_point auto value) : Base(static_cast<double>(value)) {}
    AnalysisValue(std::string value) : Base(std::move(value)) {}
    AnalysisValue(const char *value) : Base(std::string(value)) {}
};
using AnalysisProperties = std::map<std::string, AnalysisValue>;
