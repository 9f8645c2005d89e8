/*
 * Keeps a winning streak as a floor number that rises with wins and falls back to a checkpoint
 * when a level is given up. CheckInfo guards the period: it runs on loading, on regaining focus
 * and before a win is counted, and it pays what is owed before moving to a new period. Separate
 * floors for the window and the icon are stored beside the real one, so the display can differ
 * from it.
 */
#include "activities/streak_climb/ActivityStreak.h"
#include "activities/core/ActivityManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include <algorithm>

// The record has to be read before CheckInfo, which decides from the saved start and end times
// whether the period is over.
void ActivityStreak::Load()
{
    ReadRecord();
    UpdateActivityInfo();
    CheckInfo();
    EventComponent &events = GameEntry::Event();
    events.Subscribe<ReFocusEventArg>(*this, &ActivityStreak::CheckInfo);
    events.Subscribe<LevelCompleteEventArg>(*this, &ActivityStreak::OnLevelComplete);
    events.Subscribe<LevelGiveUpEventArg>(*this, &ActivityStreak::OnLevelGiveUpEventArg);
    GameEntry::DataManager().StartTimeCountDown(*this);
}

void ActivityStreak::ClampValues()
{
    ClampTime(ActivityStartTime, ActivityEndTime);
    ClampFloors(MaxStoredCount);
}

// Floors count from 1, so a top of 0 is raised to 1 to keep the range valid.
void ActivityStreak::ClampFloors(int top)
{
    for(int *floor : {&CurrentProgress, &ShowingProgress, &IconShowingProgress})
        ClampTo(*floor, 1, std::max(top, 1));
}

// ---- the run ----

void ActivityStreak::CheckInfo()
{
    const ActivityTimeInfo *period = GameEntry::ActivityManager().Current(GetActivityType());
    // A start later than the end of the current period can only come from a clock that ran ahead.
    // The saved end time is then ignored, as it could keep the old run going.
    const bool wasClockAhead = period && ActivityStartTime > period->EndTime;
    if(ActivityEndTime >= TimeComponent::Ts() && !wasClockAhead)
        return;
    // Paying comes before the change of period because StartPeriod wipes the floors and the chest
    // record.
    PayOwed(); // also while no other period is open
    if(!Activity::ActivityCanShow() || period->EndTime < TimeComponent::Ts())
        return;
    ChangePeriod(SaveKey(), ActivityStartTime, period->StartTime, period->EndTime);
    EnterPeriod();
}

void ActivityStreak::StartPeriod()
{
    CurrentProgress = ShowingProgress = HighestLevel = IconShowingProgress = 1;
    // This is the moment the player's run starts, not the start of the period. CheckInfo compares
    // it with the period's end.
    ActivityStartTime = TimeComponent::Ts();
    LevelFailedAutoPop = HasGuide = false;
    RewardStatusDic.clear();
}

// Without a current period the old end time stays. The event is fired last, so listeners find the
// new state already saved.
void ActivityStreak::EnterPeriod()
{
    if(const ActivityTimeInfo *period = GameEntry::ActivityManager().Current(GetActivityType()))
        ActivityEndTime = period->EndTime;
    UpdateActivityInfo();
    SaveToLocal();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

void ActivityStreak::InitActivity()
{
    StartPeriod();
    EnterPeriod();
}

// The win that unlocks the activity does not count.
void ActivityStreak::OnLevelComplete()
{
    // Checked first, so that a win after the end of a period is not added to the old run.
    CheckInfo();
    if(ActivityCanOpen() && !GameEntry::ActivityManager().IsAtLevelUnlocked(GetActivityType()))
        AddStreakCnt(1);
}

void ActivityStreak::OnLevelGiveUpEventArg()
{
    if(!ActivityCanOpen())
        return;
    // Compared before the reset lowers CurrentProgress. With checkpoint 5, giving up on floor 8
    // sets the flag, while on floor 5 nothing is lost and it stays as it was. ResetStreakCnt then
    // saves it.
    if(GetCheckPointLevel() < CurrentProgress)
        LevelFailedAutoPop = true;
    ResetStreakCnt();
}

void ActivityStreak::AddStreakCnt(int addCnt)
{
    // Stops at the top: with 20 floors, 19 plus 3 gives 20. HighestLevel survives later falls.
    CurrentProgress = std::min(AddUp(CurrentProgress, addCnt), std::max(GetMaxLevel(), 1));
    HighestLevel = std::max(HighestLevel, CurrentProgress);
    SaveToLocal();
}

void ActivityStreak::ResetStreakCnt()
{
    // Must come before CurrentProgress is overwritten. From a shown floor 6, a real floor 8 and
    // checkpoint 5, the shown floor becomes 8, the real floor and the icon 5.
    ShowingProgress = std::max(ShowingProgress, CurrentProgress);
    IconShowingProgress = CurrentProgress = GetCheckPointLevel();
    SaveToLocal();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

// ---- the record ----

std::vector<int> ActivityStreak::ChestFloors(bool taken) const
{
    std::vector<int> floors;
    for(const auto &[floor, status] : RewardStatusDic)
        if(status == taken)
            floors.push_back(floor);
    return floors;
}

void ActivityStreak::SetRewardStatus(int level, bool status)
{
    // Indexing an absent floor would add a chest that the record does not have.
    if(!RewardStatusDic.contains(level))
        return;
    RewardStatusDic[level] = status;
    SaveToLocal();
}

void ActivityStreak::SetHasGuide(bool value)
{
    HasGuide = value;
    SaveToLocal();
}

void ActivityStreak::SetIconShowingProgress(int iconProgress)
{
    IconShowingProgress = iconProgress;
    SaveToLocal();
}
