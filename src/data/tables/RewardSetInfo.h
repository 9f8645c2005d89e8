/*
 * Describes a row that is mostly amounts, each 0 unless the table says otherwise. A set of 50 gold
 * therefore needs only two cells: K for its id and V1 for GoldCnt. CopyInfoUtility matches these
 * columns by name, but stored tables match them by position.
 */
#pragma once
#include <vector>

// A set of rewards. Most other tables refer to their rewards by its id.
struct RewardSetInfo
{
    int id = 0;
    int GoldCnt = 0, HpCnt = 0;
    int InfiniteHpTime = 0; // all times in minutes
    int AutoClearCnt = 0, AutoClearTime = 0, ClockCnt = 0, ClockTime = 0, PreAddOneTileCnt = 0;
    int RevertCnt = 0, RefreshCnt = 0, TipCnt = 0, StopTimeCnt = 0, AddOneTileCnt = 0;
    int DoubleCollectTime = 0, NoAd = 0;
    // This is cell V16, the one list among the numbers; a single kind is written as [4].
    std::vector<int> ModelUnlock; // kinds of goods
    int commonCard = 0, rareCard = 0, legendaryCard = 0;

    static void Columns(auto &&column)
    {
        // Only this order counts, not that of the fields above. A new column after HpCnt would
        // move InfiniteHpTime from V3 to V4 and shift all later cells, so existing tables stay
        // readable only if new columns go to the end.
        column("id", &RewardSetInfo::id);
        column("GoldCnt", &RewardSetInfo::GoldCnt);
        column("HpCnt", &RewardSetInfo::HpCnt);
        column("InfiniteHpTime", &RewardSetInfo::InfiniteHpTime);
        column("AutoClearCnt", &RewardSetInfo::AutoClearCnt);
        column("AutoClearTime", &RewardSetInfo::AutoClearTime);
        column("ClockCnt", &RewardSetInfo::ClockCnt);
        column("ClockTime", &RewardSetInfo::ClockTime);
        column("PreAddOneTileCnt", &RewardSetInfo::PreAddOneTileCnt);
        column("RevertCnt", &RewardSetInfo::RevertCnt);
        column("RefreshCnt", &RewardSetInfo::RefreshCnt);
        column("TipCnt", &RewardSetInfo::TipCnt);
        column("StopTimeCnt", &RewardSetInfo::StopTimeCnt);
        column("AddOneTileCnt", &RewardSetInfo::AddOneTileCnt);
        column("DoubleCollectTime", &RewardSetInfo::DoubleCollectTime);
        column("NoAd", &RewardSetInfo::NoAd);
        column("ModelUnlock", &RewardSetInfo::ModelUnlock);
        column("commonCard", &RewardSetInfo::commonCard);
        column("rareCard", &RewardSetInfo::rareCard);
        column("legendaryCard", &RewardSetInfo::legendaryCard);
    }
};
