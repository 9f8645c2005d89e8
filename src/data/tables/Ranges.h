#pragma once
#include <vector>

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
