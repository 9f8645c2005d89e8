#pragma once
#include "frame/TimeComponent.h"
#include <algorithm>

// The count-down text until `endTime`. It stops at zero.
inline std::string TimeLeft(std::int64_t endTime)
{
    return TimeComponent::GetTimeStringLimitTime(double(std::max<std::int64_t>(endTime - TimeComponent::Ts(), 0)));
}
