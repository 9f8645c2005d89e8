#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>
#include <utility>

// Saturating addition. A negative `more` is ignored.
inline int AddUp(int count, int more)
{
    return int(std::min<std::int64_t>(std::int64_t(count) + std::max(more, 0), std::numeric_limits<int>::max()));
}

// Whether `seconds` have passed since `then`. A time in the future was noted while the clock was ahead, and also counts as passed.
inline bool HasPassed(std::int64_t seconds, std::int64_t then, std::int64_t now) { return then > now || now - then >= seconds; }

// Whether the clock was ahead by more than a day when something began. Waiting for its end could take weeks.
inline bool BeganInFuture(std::int64_t begin, std::int64_t now) { return begin - now > 86'400; }

// Advances a timed buff that is stored as seconds left and an end timestamp. The timestamp accounts for time while the game was closed; the
// seconds left prevent a clock correction from extending the buff. `missed` is what it still had left when its end had suddenly passed: if
// only the clock was ahead, the buff goes on.
inline void CountDown(std::int64_t &left, std::int64_t &end, std::int64_t &missed, std::int64_t now)
{
    if(left <= 0 && end > now)
        left = std::exchange(missed, 0);
    else if(left > 0 && end <= now)
        missed = left;
    left = std::clamp<std::int64_t>(end - now, 0, std::max<std::int64_t>(left, 0));
    if(left > 0)
        end = now + left;
}
