/*
 * Decides which activities can be shown and moves their chest progress forward. Activity objects
 * enter the shared list all when constructed, and GetCurrentActivities filters that list with
 * ActivityCanShow and sorts the result. Progress is kept twice: the Current values are the real
 * state, the Showing values are what was last synced, and SyncShowingData copies the first to the
 * second and saves. Take moves an earned tally into the chests and reports the gain as seen from
 * the state before it.
 */
#include "activities/Activity.h"
#include "activities/ActivityManager.h"
#include "data/AnalysisData.h"
#include "data/Countdown.h"
#include "data/RewardGetData.h"
#include "frame/AssetBundleManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include <algorithm>

Activity::Activity() { all.push_back(this); }
// The list holds plain pointers, so the entry must go with the object, or GetCurrentActivities
// would call a destroyed one.
Activity::~Activity() { std::erase(all, this); }

bool Activity::ActivityCanShow() const
{
    return GameEntry::ActivityManager().Current(GetActivityType()) && IsCreateDaysReached() && CheckAssetReady();
}

bool Activity::ActivityCanOpen() const { return ActivityCanShow() && GameEntry::ActivityManager().IsLevelUnlocked(GetActivityType()); }

bool Activity::IsCreateDaysReached() const
{
    // Zero or less means no waiting time. The comparison is strict: with 3 days, the activity
    // appears once more than three full days have passed since GetCreateTime.
    const std::int64_t days = GameEntry::ActivityManager().GetActivityCreateDays(GetActivityType());
    return days <= 0 || days * TimeComponent::day < TimeComponent::Ts() - GameEntry::DataManager().AnalysisData.GetCreateTime();
}

// Bundles may still be on their way from the server.
bool Activity::CheckAssetReady() const
{
    if(IsAssetReady)
        return true;
    const std::vector<ResBundleEnum> needed = NeedAssetList();
    IsAssetReady = std::all_of(needed.begin(), needed.end(), [](ResBundleEnum bundle) { return GameEntry::Resource().HasBundle(bundle); });
    // IsAssetReady is already set here, so a listener that asks ActivityCanShow again is answered
    // by the first check and does not fire the event a second time. An activity that needs no
    // bundles is ready without an event.
    if(IsAssetReady && !needed.empty())
        GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    return IsAssetReady;
}

bool Activity::ManualFinish() { return GameEntry::ActivityManager().ManualFinishActivity(GetActivityType()); }

void Activity::SyncShowingData()
{
    ShowingChestID = CurrentChestID;
    ShowingProgress = CurrentProgress;
    SaveToLocal();
}

void Activity::SetCurrentProgress(int chestId, int progress)
{
    // Lower values are raised to chest 1 and progress 0. Progress above the chest's target stays
    // as it is until AddProgress next runs its loop.
    CurrentChestID = std::max(chestId, 1);
    CurrentProgress = std::max(progress, 0);
    SyncShowingData();
}

// In this order they take their places on the home screen when their ranks are equal.
std::vector<ActivityType> Activity::GetCurrentActivities()
{
    using enum ActivityType;
    static constexpr ActivityType order[] = {ActivityCollect,
                                             LevelChect,
                                             StarChest,
                                             LittlePig,
                                             NoAdBundle,
                                             SignIn,
                                             NoAd,
                                             NewPlayerBundle,
                                             LimitedGifts,
                                             DailyChallenge,
                                             DayOfWeek,
                                             EndlessTreasure,
                                             ActivityStreakClimb,
                                             ActivitySurprise,
                                             StreakRank,
                                             ActivityFestival,
                                             ActivityWatchAds,
                                             ActivityPreroundBuff,
                                             TreasureHunting,
                                             NewTreasure,
                                             ActivityBreakIce,
                                             CrossRiver,
                                             ActivityTurnTable};
    // A type missing from order gets place 23, behind the listed ones, and such types sort by
    // their enum value. The result therefore does not depend on the order in which activities were
    // constructed.
    const auto place = [](ActivityType type) { return std::find(std::begin(order), std::end(order), type) - std::begin(order); };

    std::vector<ActivityType> showing;
    for(const Activity *activity : all)
        if(activity->ActivityCanShow())
            showing.push_back(activity->GetActivityType());
    std::sort(showing.begin(), showing.end(),
              [&](ActivityType a, ActivityType b) { return std::pair(place(a), a) < std::pair(place(b), b); });
    // The bundle takes the place of the single offer, so the two are not shown together.
    if(std::count(showing.begin(), showing.end(), NoAdBundle))
        std::erase(showing, NoAd);
    return showing;
}

// ---- chests ----

void ActivityProgress::AddProgress(int count)
{
    CurrentProgress = AddUp(CurrentProgress, count);
    // What exceeds a chest carries over. With targets 10 and 20, progress 8 plus 25 gives 33,
    // which leaves 23 for the second chest and 3 for the third. The target is read again each time
    // because ToNextLevel may change the chest; a target of 0 or less ends the loop.
    for(int target = GetMaxCntByID(CurrentChestID); !ActivityComplete && target > 0 && CurrentProgress >= target;
        target = GetMaxCntByID(CurrentChestID))
    {
        CurrentProgress -= target;
        ToNextLevel();
    }
    SaveToLocal();
}

int ActivityProgress::GetLevelUpCount(int count) const
{
    // Plays the loop of AddProgress on local copies, so it must be asked before AddProgress
    // changes the chest and progress.
    int filled = 0, chest = CurrentChestID, total = AddUp(CurrentProgress, count);
    for(int target = GetMaxCntByID(chest); !ActivityComplete && target > 0 && total >= target; target = GetMaxCntByID(chest))
    {
        total -= target;
        chest = GetNextAvailID(chest);
        ++filled;
    }
    return filled;
}

ChestGain ActivityProgress::Take(int RewardGetData::*tally)
{
    RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    const int count = earned.*tally;
    // A tally earned while the activity cannot be shown is left untouched and can be taken later.
    if(count <= 0 || !ActivityCanShow())
        return {};
    const ChestGain gain{count, CurrentChestID, GetLevelUpCount(count)};
    earned.Set(tally, 0);
    AddProgress(count);
    SyncShowingData();
    return gain;
}
