#pragma once
#include "engine/base/Contains.h"
#include <string>

// Ranges in table cells: one number is a lower bound, two are both bounds. An empty range contains nothing; where a table means "everybody"
// by it, the caller tests that first.

template <class Bound> bool IsAtLeastAndBelow(double value, const std::vector<Bound> &range)
{
    return !range.empty() && value >= double(range[0]) && (range.size() < 2 || value < double(range[1]));
}

template <class Bound> bool IsAboveAndAtMost(double value, const std::vector<Bound> &range)
{
    return !range.empty() && value > double(range[0]) && (range.size() < 2 || value <= double(range[1]));
}

// Lists of countries or campaigns: if `close` names any, it alone decides. Otherwise `open` does, and two empty lists admit everyone.
inline bool IsAdmitted(const std::string &who, const std::vector<std::string> &close, const std::vector<std::string> &open)
{
    return close.empty() ? open.empty() || Contains(open, who) : !Contains(close, who);
}
