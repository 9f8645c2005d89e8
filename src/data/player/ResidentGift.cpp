/*
 * Chooses the purchase offered after a failed level and remembers it in the player settings.
 * FindRow selects a table row by money spent, time since account creation and level; Get then
 * returns the stored offer while it is still valid or draws a new one from the row. Bought ends
 * the offer, after which Get returns an empty gift.
 */
#include "data/player/ResidentGift.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/tables/Ranges.h"
#include "data/tables/ResidentGiftInfo.h"
#include "engine/base/Random.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include <algorithm>

using namespace PlayerSettingEnum;

// The first row that fits all three ranges wins, so overlapping rows depend on the table's order.
// The pointer refers to an entry of the table itself, and is null if no row fits.
static const ResidentGiftInfo *FindRow()
{
    const DataManager &data = GameEntry::DataManager();
    for(const auto &[id, row] : *GameEntry::ConfigManager().ResidentGiftInfoDic)
        if(IsAboveAndAtMost(data.InPurchaseData.GetInPurchaseMoneyCnt_RemoveAD(), row.inPurchaseRange) &&
           IsAboveAndAtMost(double(TimeComponent::Ts() - data.AnalysisData.GetCreateTime()), row.installationTime) &&
           IsAboveAndAtMost(data.LevelData.levelIndex, row.levelRange))
            return &row;
    return nullptr;
}

ResidentGift ResidentGift::Get(Random &random, const std::vector<int> &offeredElsewhere)
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const int chosen = settings.ReadSetting(LevelFailedResidentGiftId);
    const std::int64_t now = TimeComponent::Ts(), drawnAt = settings.ReadSetting(LevelFailedResidentGiftTime);
    const ResidentGiftInfo *row = FindRow();
    if(!row || (chosen > 0 && HasPassed(row->duration, drawnAt, now))) // replaces the stored offer
        row = GameEntry::ConfigManager().ResidentGiftInfoDic->Find(chosen);
    if(!row || GameEntry::DataManager().InPurchaseData.isBuyResident)
        return {};

    const auto isElsewhere = [&](int id) {
        return std::find(offeredElsewhere.begin(), offeredElsewhere.end(), id) != offeredElsewhere.end();
    };
    const int current = settings.ReadSetting(LevelFailedResidentGiftProgress);
    // The end is counted from the time of the draw, so asking again does not extend the offer:
    // drawn at 1000 with a duration of 600, it ends at 1600 each time.
    if(chosen == row->id && !HasPassed(row->duration, drawnAt, now) && !isElsewhere(current))
        return {current, drawnAt + row->duration};

    std::vector<int> candidates = row->inpurchaseId;
    std::erase_if(candidates, isElsewhere);
    // Leaves before anything is stored, so the earlier offer's settings stay as they were.
    if(candidates.empty())
        return {};
    const int drawn = random.Pick(candidates);
    // Row, purchase and time belong together: the next call compares all three to decide whether
    // this offer still holds.
    settings.SaveSetting(LevelFailedResidentGiftId, row->id);
    settings.SaveSetting(LevelFailedResidentGiftProgress, drawn);
    settings.SaveSetting(LevelFailedResidentGiftTime, TimeComponent::Ts());
    return {drawn, TimeComponent::Ts() + row->duration};
}

void ResidentGift::Bought()
{
    GameEntry::DataManager().InPurchaseData.isBuyResident = true;
    GameEntry::PlayerSettingComponent().SaveSetting(LevelFailedResidentGiftId, -1);
}
