/*
 * Picks the season that a tower run belongs to, keeps its chest floors, pays the chests and opens
 * the windows. UpdateActivityInfo comes first: it fills levelActivityInfoDic and rebuilds
 * RewardStatusDic on the same floors, and the checkpoint, the list of due chests and the season's
 * texts rest on its result. CurrentProgress then decides which chests are due, and OpenChestReward
 * marks a paid one as taken. CheckNeedReturnToMenu reports lost floors or due chests, and
 * PopWindow answers it by opening the window and clearing the sign of lost floors.
 */
#include "activities/streak_climb/ActivityStreakClimb.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/Activity_StreakClimbMInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>

static const RegisterActivity<ActivityStreakClimb> activity(LoadOrder::StreakClimb);

// ---- the season ----

// A run keeps its season after it has ended, so that its last chests can be paid. Otherwise today's calendar cell selects the season.
static const Activity_StreakClimbMInfo *FindSeason(std::int64_t runEnd)
{
    ConfigManager &config = GameEntry::ConfigManager();
    const ActivityOpenInfo *today = config.FindActivityOpenInfo(TimeComponent::UTCNow());
    const Activity_StreakClimbMInfo *ofToday = nullptr;
    for(const auto &[id, season] : *config.activity_StreakClimbMainInfo)
    {
        const auto times = Split(season.OpenInfo, '/');
        // The second half of OpenInfo is the season's end, so a run is recognised by its stored
        // end time. A match returns at once, even if today's season was met earlier in the loop.
        if(times.size() == 2 && TimeComponent::CfgStrToTimeStamp(times[1]) == runEnd)
            return &season;
        if(!ofToday && today && season.OpenInfo == today->ActivityStreakClimb)
            ofToday = &season;
    }
    return ofToday;
}

void ActivityStreakClimb::UpdateActivityInfo()
{
    // An end time of 0 means that there is no run. Both ids then become 0 and no floors are
    // loaded.
    const Activity_StreakClimbMInfo *season = ActivityEndTime ? FindSeason(ActivityEndTime) : nullptr;
    infoID = season ? season->id : 0;
    activityID = season ? season->activityID : 0;
    levelActivityInfoDic.clear();
    for(const auto &[id, chest] : *GameEntry::ConfigManager().activity_StreakClimbInfo)
        if(season && chest.activityID == activityID && chest.Level >= 1)
        {
            levelActivityInfoDic[chest.Level] = chest;
            // The floor stays in the map without its reward set and can still serve as a
            // checkpoint. Its chest is not listed as due until the set can be found.
            if(!GameEntry::ConfigManager().rewardSetInfoDic->Find(chest.RewardSetID))
                Log::Error("Activity_StreakClimbInfo: row {0}: there is no reward set {1}", chest.id, chest.RewardSetID);
        }
    // An ended run, or none at all, may lack floors without an error.
    if(levelActivityInfoDic.empty() && ActivityEndTime >= TimeComponent::Ts())
        Log::Error("Activity_StreakClimbMInfo: the running tower has no season or no floors");

    // Rebuilds the flags on the season's floors. With saved flags for 3 and 6 and chests on 3 and
    // 5, floor 3 keeps its flag, 5 starts as not taken and 6 is dropped.
    std::map<int, bool> saved = std::exchange(RewardStatusDic, {});
    for(const auto &[floor, chest] : levelActivityInfoDic)
        RewardStatusDic[floor] = saved[floor];
    // GetMaxLevel reads RewardStatusDic, so the clamp has to follow the rebuild.
    ClampFloors(GetMaxLevel());
    const std::vector<int> taken = GetListOfRewardClaimedLevel();
    // HighestLevel is not saved but derived here. A player who fell to floor 4 after taking the
    // chest on 9 gets 9 again.
    HighestLevel = std::max(CurrentProgress, taken.empty() ? 1 : taken.back());
}

const Activity_StreakClimbMInfo *ActivityStreakClimb::Season() const
{
    return GameEntry::ConfigManager().activity_StreakClimbMainInfo->Find(infoID);
}

int ActivityStreakClimb::GetSkinType() const { return Season() ? Season()->SkinType : 0; }
std::string ActivityStreakClimb::GetSubTitleText() const { return Season() ? Season()->subTitleText : ""; }
std::string ActivityStreakClimb::GetDescText() const { return Season() ? Season()->DescText : ""; }

// The top floor is no checkpoint.
int ActivityStreakClimb::GetCheckPointLevel() const
{
    // Finds the first chest floor above the player; the one before it is the checkpoint. With
    // chests on 3, 6 and 10, floors 6 and 7 give 6, floor 2 gives 1 because nothing lies below,
    // and floor 10 gives 1 because nothing lies above.
    const auto above = levelActivityInfoDic.upper_bound(CurrentProgress);
    if(!Season() || Season()->HasCheckPoint != 1 || above == levelActivityInfoDic.begin() || above == levelActivityInfoDic.end())
        return 1;
    return std::prev(above)->first;
}

// ---- chests ----

static const RewardSetInfo *RewardsOf(const Activity_StreakClimbInfo &chest)
{
    return GameEntry::ConfigManager().rewardSetInfoDic->Find(chest.RewardSetID);
}

const Activity_StreakClimbInfo *ActivityStreakClimb::GetStreakClimbInfoByLevel(int level) const
{
    const auto chest = levelActivityInfoDic.find(level);
    return chest == levelActivityInfoDic.end() ? nullptr : &chest->second;
}

std::vector<Activity_StreakClimbInfo> ActivityStreakClimb::GetActivityInfoWithRewardNeedRecieve() const
{
    std::vector<Activity_StreakClimbInfo> due;
    // The at() relies on both maps having the same floors, which UpdateActivityInfo ensures. A
    // chest whose reward set is unknown is left out, so it does not make CheckNeedReturnToMenu
    // true.
    for(const int floor : GetListOfRewardNotClaimedLevel())
        if(const Activity_StreakClimbInfo &chest = levelActivityInfoDic.at(floor); floor <= CurrentProgress && RewardsOf(chest))
            due.push_back(chest);
    return due;
}

bool ActivityStreakClimb::OpenChestReward(const Activity_StreakClimbInfo &chest)
{
    const auto taken = RewardStatusDic.find(chest.Level);
    if(taken == RewardStatusDic.end() || taken->second)
        return false;
    const std::string reason = Format("连胜爬塔奖励第{0}级", chest.Level);
    // Pays first and marks afterwards, so that a failed payment leaves the chest to be opened
    // later.
    if(!GameEntry::DataManager().AddRewardSet(chest.RewardSetID, reason, int(GetActivityType())))
        return false; // the chest stays until the table has them
    SetRewardStatus(chest.Level, true);
    return true;
}

void ActivityStreakClimb::PayReachedChests()
{
    const std::vector<Activity_StreakClimbInfo> due = GetActivityInfoWithRewardNeedRecieve();
    if(due.empty())
        return;
    for(const Activity_StreakClimbInfo &chest : due)
        OpenChestReward(chest);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    RefreshCounters();
}

// ---- the home screen and levels ----

bool ActivityStreakClimb::CheckNeedReturnToMenu() const
{
    return ActivityCanOpen() && (LevelFailedAutoPop || !GetActivityInfoWithRewardNeedRecieve().empty());
}

ButtonProgress ActivityStreakClimb::TakeButtonProgress()
{
    // On floor 5 with 3 on the button, this returns 2 and moves the button to 5, so a second call
    // returns nothing. After a fall the difference is negative and the button is left alone.
    const int climbed = CurrentProgress - IconShowingProgress;
    if(!ActivityCanOpen() || climbed <= 0)
        return {};
    SetIconShowingProgress(CurrentProgress);
    return {.count = climbed};
}

bool ActivityStreakClimb::SelectOpenUI()
{
    PopWindow();
    return true;
}

void ActivityStreakClimb::PopWindow()
{
    using enum UISortingOrder;
    // The flag stays set until SetUIPoping clears it, for example through StopTowerPoping.
    isUIPoping = GameEntry::UIManager().OpenUI(ActivityCanOpen() ? StreakClimbUI_UIView : PreviewStreakClimbUI_UIView);
    LevelFailedAutoPop = false;
    SaveToLocal();
}

void ActivityStreakClimb::FailPopWindow()
{
    if(CheckNeedReturnToMenu())
        PopWindow();
}

bool ActivityStreakClimb::IsUIPoping() const
{
    const UIManager &ui = GameEntry::UIManager();
    // The windows are asked as well, because the flag may be cleared while one of them is still
    // showing.
    return isUIPoping || ui.GetShowingUI(UISortingOrder::OpenChestUI_UIView) || ui.GetShowingUI(UISortingOrder::StreakClimbUI_UIView);
}

std::optional<StreakClimbFloor> ActivityStreakClimb::GetReachedFloor() const
{
    if(!ActivityCanOpen() || !HasGuide)
        return {};
    return StreakClimbFloor{CurrentProgress, GetSkinType()};
}
