#pragma once
#include <cstdint>
#include <type_traits>

// Helpers for a record's ClampValues(); see Json.h.

// Works for numbers and enumerations. If the range is empty, min wins.
template <class T> void ClampTo(T &value, std::type_identity_t<T> min, std::type_identity_t<T> max)
{
    if(value > max)
        value = max;
    if(value < min)
        value = min;
}

// Far more than a player can earn, and small enough that sums of counters do not overflow.
inline constexpr int MaxStoredCount = 100'000'000;

// Keeps counters between 0 and MaxStoredCount.
template <class... T> void ClampCount(T &...counts) { (ClampTo(counts, 0, MaxStoredCount), ...); }

// Keeps timestamps and durations in seconds between 0 and the year 2200.
template <class... T> void ClampTime(T &...seconds) { (ClampTo<std::int64_t>(seconds, 0, 7'258'118'400), ...); }
