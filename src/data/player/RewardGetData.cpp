/*
 * Turns level and activity events into saved tallies, and tells whether the player has something
 * to see on the home screen. The handlers change a tally through Set, directly or by way of Add,
 * so a change is never left unsaved. Text from the server replaces values in place and is saved at
 * once. Events are booked only after SubscribeEvents has run.
 */
#include "data/player/RewardGetData.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

void RewardGetData::SubscribeEvents()
{
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &RewardGetData::OnLevelComplete);
    GameEntry::Event().Subscribe<DungeonLevelCompleteEventArg>(*this, &RewardGetData::OnDungeonLevelComplete);
    // The event type follows from the handler's parameter. The two handlers above take none, so
    // their events are named explicitly.
    GameEntry::Event().Subscribe(*this, &RewardGetData::OnActivityEnd);
}

void RewardGetData::SaveToLocal() const { SaveJson(PlayerSettingEnum::RewardGetData, *this); }

void RewardGetData::ClampValues()
{
    // The home screen opens the chests one by one, so their tallies must stay near what levels can really earn.
    ClampTo(StarChestCnt, 0, 100'000);
    ClampTo(LevelChestCnt, 0, 1'000);
    ClampTo(CollectActivityCnt, 0, 100'000);
    ClampTo(BattlePassCnt, 0, 100'000);
    ClampCount(CoinGet, flowerCnt, InstanceTicketsCnt);
}

void RewardGetData::SyncToLocal(const std::string &serverString)
{
    // An empty answer keeps the local tallies and does not rewrite the save.
    if(serverString.empty())
        return;
    Json::Read(serverString, *this);
    SaveToLocal();
}

// The pointer to member selects the tally, so the lower bound and the save are written once for
// all of them. Setting CoinGet to -5 stores 0.
void RewardGetData::Set(int RewardGetData::*count, int value)
{
    this->*count = std::max(value, 0);
    SaveToLocal();
}

void RewardGetData::Add(int RewardGetData::*count, int more) { Set(count, AddUp(this->*count, more)); }

void RewardGetData::OnLevelComplete() { Add(&RewardGetData::CoinGet, GameConfig::GoldRewardPerLevel); }

void RewardGetData::OnDungeonLevelComplete()
{
    const DataManager &data = GameEntry::DataManager();
    const int coins = data.GameConfigData.DungeonAddCoinNum;
    Add(&RewardGetData::CoinGet, coins);
    // A dungeon that is configured to give no coins sends no analytics event.
    if(coins > 0)
        AnalysisHelper::TraceEventWithData(
            "coin_get", {{"change_reason", "副本通关"}, {"change_amount", coins}, {"amount_after", data.PlayerGameData.GoldCnt}});
}

// Tickets of the street fair wait for the next one.
void RewardGetData::OnActivityEnd(const ActivityEndEventArg &end)
{
    // What was collected for these two but not yet applied is dropped with the activity.
    switch(end.ActivityType)
    {
    case ActivityType::BattlePass:
        return Set(&RewardGetData::BattlePassCnt, 0);
    case ActivityType::ActivityCollect:
        return Set(&RewardGetData::CollectActivityCnt, 0);
    default:
        return;
    }
}

bool RewardGetData::NeedReturnToMainMenu() const
{
    const DataManager &data = GameEntry::DataManager();
    // One reason is enough, and the checks stop at the first that holds. The result is kept in a
    // variable so that it can be logged.
    const bool needed =
        std::any_of(data.Parts().begin(), data.Parts().end(), [](const auto &part) { return part->NeedReturnToMainMenu(); }) ||
        data.LevelData.IsDisposableLevelNeedReward() || ReachActivityUnlockLevel();
    Log::Debug("返回主菜单 {0}", needed ? "True" : "False");
    return needed;
}

bool RewardGetData::ReachActivityUnlockLevel() const
{
    using enum ActivityType;
    const int level = GameEntry::DataManager().LevelData.levelIndex;
    for(const ActivityType type : {SignIn, DailyChallenge, ActivityTeamShopping, BattlePass, ActivityDungeon, StreakRank,
                                   ActivityStreakClimb, Race, ActivityModeRace, ActivityInstance})
        if(level == GameEntry::ConfigManager().GetActivityUnlockLevel(type))
            return true;
    // Teams take their level from a constant instead of the unlock table.
    return level == GameConfig::TeamOpenLevel;
}

RewardCounts RewardGetData::GetRewards(int RewardSetID)
{
    // The table must be loaded before this is called, since it is dereferenced directly.
    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(RewardSetID);
    return set ? GetRewardTypeCnt(*set) : RewardCounts();
}

RewardType RewardGetData::GetRewardType(int RewardSetID)
{
    const RewardCounts rewards = GetRewards(RewardSetID);
    return rewards.size() == 1 ? rewards[0].first : RewardType::GoldCnt;
}
