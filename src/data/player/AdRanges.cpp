/*
 * Parses the bounds at each call. A list of more than two entries matches everyone, just as an
 * empty one does.
 */
#include "data/player/AdRanges.h"
#include "engine/base/Text.h"

bool IsInpurOpen(float paid, const std::vector<std::string> &range)
{
    const auto number = [&](int i) { return float(ToNumber(range[i])); };
    // {"5"} admits 0 to 5 inclusive.
    if(range.size() == 1)
        return number(0) == -1 || paid <= number(0);
    // {"5", "10"} admits 5 but not 10.
    return range.size() != 2 || (number(0) <= paid && paid < number(1));
}

bool IsRegistTimeOpen(float hours, const std::vector<std::string> &range)
{
    return range.empty() || range.size() > 2 ||
           (hours >= float(ToNumber(range[0])) && (range.size() < 2 || hours < float(ToNumber(range[1]))));
}
