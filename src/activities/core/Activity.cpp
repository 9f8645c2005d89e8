/*
 * Holds the rules that activities share: when one can show or open, which are listed and in what
 * order, and how progress fills chests. Progress exists twice, as the current value and as the
 * showing value that the buttons display; SyncShowingData brings them together. For chests, Earn
 * adds to a tally, and Take empties it through AddProgress, which leaves the filled chests in
 * unopenedChests. ToNextLevel decides in the derived class what follows a full chest.
 */
#include "activities/core/Activity.h"
#include "activities/core/ActivityManager.h"
#include "data/player/Countdown.h"
#include "data/player/RewardGetData.h"
#include "frame/TimeComponent.h"
#include <algorithm>

bool Activity::ActivityCanShow() const
{
    return GameEntry::ActivityManager().Current(GetActivityType()) && IsCreateDaysReached() && CheckAssetReady();
}

// Stricter than ActivityCanShow: an activity can be visible while its level is still locked.
bool Activity::ActivityCanOpen() const { return ActivityCanShow() && GameEntry::ActivityManager().IsLevelUnlocked(GetActivityType()); }

bool Activity::IsCreateDaysReached() const { return GameEntry::ActivityManager().IsCreateDaysReached(GetActivityType()); }

ActivityFace Activity::Face() const
{
    const ActivityTimeInfo *window = GameEntry::ActivityManager().Current(GetActivityType());
    // An end time of 0 stands for no current window. The count is the showing value, which can lag
    // behind CurrentProgress after AddProgress.
    return {.endTime = window ? window->EndTime : 0, .count = ShowingProgress};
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
    // Chest ids begin at 1 and progress at 0. There is no upper limit here; callers that know the
    // table check that themselves.
    CurrentChestID = std::max(chestId, 1);
    CurrentProgress = std::max(progress, 0);
    SyncShowingData();
}

// This order breaks ties between buttons of equal rank. The server's activities follow in the order of their numbers.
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
    // A type outside the list gets the place after its end, 23. Such types tie there, and the pair
    // compares their numbers next.
    const auto place = [](ActivityType type) { return std::find(std::begin(order), std::end(order), type) - std::begin(order); };

    std::vector<ActivityType> showing;
    for(const ActivityBase *activity : All())
        if(activity->ActivityCanShow())
            showing.push_back(activity->GetActivityType());
    std::sort(showing.begin(), showing.end(),
              [&](ActivityType a, ActivityType b) { return std::pair(place(a), a) < std::pair(place(b), b); });
    ModifyCurrentActivities(showing);
    return showing;
}

void Activity::ModifyCurrentActivities(std::vector<ActivityType> &showing)
{
    if(std::count(showing.begin(), showing.end(), ActivityType::NoAdBundle))
        std::erase(showing, ActivityType::NoAd);
    // The result of Find is used without a check, so the list may hold registered types only.
    // GetCurrentActivities builds it from All().
    std::erase_if(showing, [](ActivityType type) { return ActivityBase::Find(type)->ActivityOutOfDate(); });
}

// ---- chests ----

ActivityFace ActivityProgress::Face() const
{
    ActivityFace face = Activity::Face();
    // The limit belongs to the chest being shown, as the count does. Taking the current chest
    // would pair old progress with a new target.
    face.limit = GetMaxCntByID(ShowingChestID);
    return face;
}

// Stored progress exceeds its chest only a little, when a table update has lowered the target. More is damage and would fill chests
// almost without end.
static int PlausibleProgress(const ActivityProgress &activity)
{
    // With a target of 10, a stored 500 becomes 20 and -3 becomes 0. A finished ladder or a target
    // that is not positive offers no measure, so just the general maximum applies.
    const int target = activity.ActivityComplete ? 0 : activity.GetMaxCntByID(activity.CurrentChestID);
    return std::clamp(activity.CurrentProgress, 0, target > 0 ? AddUp(target, target) : MaxStoredCount);
}

void ActivityProgress::AddProgress(int count)
{
    CurrentProgress = AddUp(PlausibleProgress(*this), count);
    // One amount can fill several chests. Progress 8 plus 15 is 23; targets of 10 and 12 leave 13
    // and then 1, with two chests filled. The target is read again after each step because
    // ToNextLevel moves the chest, and a target that is not positive ends the loop, which
    // otherwise would not finish.
    for(int target = GetMaxCntByID(CurrentChestID); !ActivityComplete && target > 0 && CurrentProgress >= target;
        target = GetMaxCntByID(CurrentChestID))
    {
        // Subtract and note the id before ToNextLevel, which changes CurrentChestID and may set
        // CurrentProgress itself at the end of a ladder.
        CurrentProgress -= target;
        unopenedChests.push_back(CurrentChestID);
        ToNextLevel();
    }
    SaveToLocal();
}

int ActivityProgress::GetLevelUpCount(int count) const
{
    // Plays the loop of AddProgress on local copies, so both have to follow the same rules.
    // ActivityComplete does not change here, so a ladder that ends can give a higher number than
    // would really be filled; the callers here just ask whether it is zero.
    int filled = 0, chest = CurrentChestID, total = AddUp(PlausibleProgress(*this), count);
    for(int target = GetMaxCntByID(chest); !ActivityComplete && target > 0 && total >= target; target = GetMaxCntByID(chest))
    {
        total -= target;
        chest = GetNextAvailID(chest);
        ++filled;
    }
    return filled;
}

void ActivityProgress::Earn(int RewardGetData::*tally, int count) const
{
    // CurrentProgress stays untouched, so what was found waits in the tally until Take.
    if(ActivityCanShow() && !ActivityComplete && !GameEntry::ActivityManager().IsAtLevelUnlocked(GetActivityType()))
        GameEntry::DataManager().RewardGetData.Add(tally, count);
}

int ActivityProgress::Take(int RewardGetData::*tally)
{
    RewardGetData &earned = GameEntry::DataManager().RewardGetData;
    const int count = earned.*tally;
    // A hidden activity leaves the tally as it is, so the amount can still be taken once it shows
    // again.
    if(!ActivityCanShow() || (count <= 0 && !GetLevelUpCount(0))) // a table update may have made the chest full
        return 0;
    // Emptied before the progress grows, so that GetLevelUpCount with this tally cannot count the
    // same amount twice in between.
    earned.Set(tally, 0);
    AddProgress(count);
    // AddProgress changes the current values alone; this makes the display catch up at once and
    // saves again.
    SyncShowingData();
    // Can be 0 although a chest was filled, when stored progress had already reached the target.
    return count;
}
