/*
 * Runs a one-day ladder of chests that starts again after midnight or when the table's flag
 * changes. A finished level puts its goods into a tally in RewardGetData; Take later moves them
 * into AddProgress, which fills chests and calls ToNextLevel for each full one. CheckInfo watches
 * the clock: it runs on load, on refocus and from the countdown, and hands a change of day to
 * ChangePeriod. Goods still in the tally have to be paid before Restart, because InitActivity sets
 * the ladder back to chest 1.
 */
#include "activities/chests/ActivityCollect.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/Clamp.h"
#include "data/player/Countdown.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>
#include <limits>

static const RegisterActivity<ActivityCollect> activity(LoadOrder::Collect);

static const Activity_CollectInfo *Row(int id) { return GameEntry::ConfigManager().activity_CollectInfoDic->Find(id); }
static int TableFlag() { return Row(1) ? Row(1)->OverwriteFlag : 0; }

void ActivityCollect::Load()
{
    // The ids have to run from 1 without gaps. Rows 1, 2 and 4 give a size of 3, so ids 1 to 3 are
    // tried and 3 is reported. The lower bound of 1 makes an empty table report row 1.
    for(int id = 1; id <= std::max(int(AllCollectInfoDic().Size()), 1); ++id)
        if(!Row(id))
            Log::Error("Activity_CollectInfo: row {0} is missing", id); // the day's chests end before it
    if(ReadJson(PlayerSettingEnum::ActivityCollect, *this))
        OnDataReLoad();
    else
        InitActivity();
    CheckInfo();
    GameEntry::Event().Subscribe<ReFocusEventArg>(*this, &ActivityCollect::CheckInfo);
    GameEntry::Event().Subscribe(*this, &ActivityCollect::OnLevelComplete);
    GameEntry::DataManager().StartTimeCountDown(*this);
}

void ActivityCollect::ClampValues()
{
    ClampTime(ActivityStartTime, ActivityEndTime);
    ClampCount(CurrentProgress, TotalGold, TotalReward, CurTotalLevelCompleteCnt);
    if(const int chests = int(AllCollectInfoDic().Size())) // a table without rows sets nobody back
        ClampTo(CurrentChestID, 1, chests);
    ShowingChestID = CurrentChestID;                                            // no animation goes on after a restart
    // With 8 collected and a target lowered to 5, the display starts at 5 while CurrentProgress
    // keeps its 8.
    ShowingProgress = std::min(CurrentProgress, GetMaxCntByID(CurrentChestID)); // a table update may have lowered the target
}

// ---- days ----

void ActivityCollect::InitActivity()
{
    GameEntry::Event().Fire(ActivityEndEventArg{GetActivityType()});
    ActivityStartTime = TimeComponent::Ts();
    ActivityEndTime = TimeComponent::GetTimeStampOfNextDay();
    TotalGold = TotalReward = CurTotalLevelCompleteCnt = 0;
    ActivityComplete = false;
    OverwriteFlag = TableFlag();
    // This call also saves the record, so the other stored fields need their new values before it.
    SetCurrentProgress(1, 0);
    GameEntry::Event().Fire(ActivityInitEventArg{GetActivityType()});
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

// What was found in time counts, although nobody has carried it home. Its chests open at the next return there.
void ActivityCollect::PayOwed()
{
    // The number of waiting chests is compared because Take's return value is not enough: it gives
    // 0 both when nothing happened and when stored progress alone filled a chest.
    const std::size_t waiting = unopenedChests.size();
    Take(&RewardGetData::CollectActivityCnt);
    if(unopenedChests.size() > waiting)
        RefreshCounters();
}

void ActivityCollect::Restart()
{
    const DateTime end = TimeComponent::GetUniversalDateTime(ActivityEndTime);
    const auto two = [](int number) { return (number < 10 ? "0" : "") + ToText(number); };
    // The totals of the ending day are reported first, since InitActivity sets them to zero.
    AnalysisHelper::TraceEventWithData("act_goldskin", {{"gold_reward", TotalReward},
                                                        {"gold_amount", TotalGold},
                                                        {"gold_pass", CurTotalLevelCompleteCnt},
                                                        {"gold_end", Format("{0}/{1}/{2} {3}:{4}:{5}", two(end.day), two(end.month),
                                                                            end.year, two(end.hour), two(end.minute), two(end.second))}});
    InitActivity();
}

void ActivityCollect::OnDataReLoad()
{
    // Without row 1 TableFlag gives 0, which says nothing about a new table, so the running day is
    // kept.
    if(!Row(1) || OverwriteFlag == TableFlag())
        return;
    PayOwed();
    Restart();
}

void ActivityCollect::CheckInfo()
{
    const std::int64_t midnight = TimeComponent::GetTimeStampOfNextDay();
    // An end beyond the next midnight, as left by a clock that was ahead, is pulled back to it. A
    // start at or after that midnight also counts as a wrong day below.
    ActivityEndTime = std::min(ActivityEndTime, midnight);
    if(!IsOver() && ActivityStartTime < midnight)
        return;
    const DateTime now = TimeComponent::Now();
    const std::int64_t lastMidnight = TimeComponent::GetDateStamp({.year = now.year, .month = now.month, .day = now.day});
    ChangePeriod(PlayerSettingEnum::ActivityCollect, ActivityStartTime, lastMidnight, midnight - 1);
    ActivityEndTime = midnight; // the same day goes on for who has travelled to the west
    SaveToLocal();
}

bool ActivityCollect::IsOver() const { return ActivityEndTime < TimeComponent::Ts(); }

void ActivityCollect::StartPeriod()
{
    // If the day is not over, progress and totals stay. Moving the start to now puts it before
    // midnight again, so CheckInfo stops asking for a new period.
    if(IsOver())
        Restart();
    else // a day that was started while the clock was ahead goes on as today
        ActivityStartTime = TimeComponent::Ts();
}

void ActivityCollect::TimeCountDown()
{
    // The base check is called by name because this class's own version also wants a table row for
    // the chest being shown. The day has to turn even without that row.
    if(Activity::ActivityCanShow())
        CheckInfo();
}

void ActivityCollect::OnLevelComplete(const LevelCompleteEventArg &level)
{
    Earn(&RewardGetData::CollectActivityCnt, level.gameWinData.goldCollect);
    // Levels go on being counted after the last chest is full, while Earn stops adding goods then.
    if(ActivityCanShow())
        ++CurTotalLevelCompleteCnt;
    SaveToLocal();
}

// ---- chests ----

void ActivityCollect::AddProgress(int count)
{
    if(ActivityComplete || !ActivityCanShow())
        return;
    // Added before the base call, which saves the record at its end.
    TotalGold = AddUp(TotalGold, count);
    ActivityProgress::AddProgress(count);
}

void ActivityCollect::ToNextLevel()
{
    GameEntry::DataManager().AddRewardSet(GetRewardIDByID(CurrentChestID), "收集活动");
    ++TotalReward;
    if(Row(CurrentChestID + 1))
        ++CurrentChestID;
    else // it stays full
    {
        // The base has already subtracted the target. If 13 goods meet a last target of 10, 3 are
        // left here; progress is set back to 10 and the surplus is dropped. ActivityComplete then
        // ends the loop in the base.
        CurrentProgress = GetMaxCntByID(CurrentChestID);
        ActivityComplete = true;
    }
}

int ActivityCollect::GetMaxCntByID(int id) const
{
    const Activity_CollectInfo *row = Row(id);
    // A missing row gives the largest int, so ClampValues does not cut the shown progress to zero
    // for it.
    return row ? row->CollectCnt : std::numeric_limits<int>::max();
}

int ActivityCollect::GetRewardIDByID(int id) const
{
    const Activity_CollectInfo *row = Row(id);
    return row ? row->RewardSetID : -1;
}

int ActivityCollect::GetNextAvailID(int id) const { return Row(id + 1) ? id + 1 : GameConfig::StarChestLoopStartID; }
const Activity_CollectInfo *ActivityCollect::GetCurrentShowingInfo() const { return Row(ShowingChestID); }
const Activity_CollectInfo *ActivityCollect::GetInfoByChestId(int chestId) const
{
    return Row(chestId) ? Row(chestId) : GetCurrentShowingInfo();
}
const OrderedMap<int, Activity_CollectInfo> &ActivityCollect::AllCollectInfoDic() const
{
    return *GameEntry::ConfigManager().activity_CollectInfoDic;
}
RewardType ActivityCollect::GetRewardType(const Activity_CollectInfo &chest) { return RewardGetData::GetRewardType(chest.RewardSetID); }
