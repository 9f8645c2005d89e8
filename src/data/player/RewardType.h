#pragma once
#include <utility>
#include <vector>

struct RewardSetInfo;

// The kinds of rewards. Times are in minutes. Saved data and the server use these numbers.
enum class RewardType
{
    None = 0,
    GoldCnt = 1,
    HpCnt = 2,
    InfiniteHpTime = 3,
    AutoClearCnt = 4, // boosters: magnet
    AutoClearTime = 5,
    ClockCnt = 6,
    ClockTime = 7, // one more slot
    RevertCnt = 8,
    RefreshCnt = 9,
    TipCnt = 10,
    StopTimeCnt = 11,
    DoubleCollectTime = 12,
    NoAd = 13,
    AddOneTile = 14,
    PreAddOneTile = 15,
    Model = 16,
    commonCard = 17,
    rareCard = 18,
    legendaryCard = 19
};

// Reward kinds with their amounts, in display order.
using RewardCounts = std::vector<std::pair<RewardType, int>>;

RewardCounts GetRewardTypeCnt(const RewardSetInfo &rewardSetInfo); // all but the models
