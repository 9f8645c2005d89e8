#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

// Counts of the player's never run over, and what comes from outside never takes away.
inline int AddUp(int count, int more)
{
    return int(std::min<std::int64_t>(std::int64_t(count) + std::max(more, 0), std::numeric_limits<int>::max()));
}

// Time that the player owns, as seconds left and as the second at which it ends. The end counts while the game is closed; the seconds left
// keep a corrected clock from adding any.
inline void CountDown(std::int64_t &left, std::int64_t &end, std::int64_t now)
{
    left = std::clamp<std::int64_t>(end - now, 0, std::max<std::int64_t>(left, 0));
    if(left > 0)
        end = now + left;
}
