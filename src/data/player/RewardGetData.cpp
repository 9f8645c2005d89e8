#include "data/player/RewardGetData.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/ports/ActivityAnswers.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "platform/analytics/AnalysisHelper.h"

void RewardGetData::SubscribeEvents()
{
    GameEntry::Event().Subscribe(*this, &RewardGetData::OnLevelComplete);
    GameEntry::Event().Subscribe<DungeonLevelCompleteEventArg>(*this, &RewardGetData::OnDungeonLevelComplete);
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
    if(serverString.empty())
        return;
    Json::Read(serverString, *this);
    SaveToLocal();
}

void RewardGetData::Set(int RewardGetData::*count, int value)
{
    this->*count = std::max(value, 0);
    SaveToLocal();
}

void RewardGetData::OnLevelComplete(const LevelCompleteEventArg &level)
{
    const GameWinData &win = level.gameWinData;
    const ActivityAnswers &activities = *GameEntry::DataManager().activities;
    CoinGet = AddUp(CoinGet, GameConfig::GoldRewardPerLevel);
    if(activities.CollectsGoods())
        CollectActivityCnt = AddUp(CollectActivityCnt, win.goldCollect);
    if(activities.FillsStarChest())
        StarChestCnt = AddUp(StarChestCnt, win.starCount);
    if(activities.FillsLevelChest())
        LevelChestCnt = AddUp(LevelChestCnt, 1);
    BattlePassCnt = AddUp(BattlePassCnt, activities.BattlePassProgress(win.levelHard));
    InstanceTicketsCnt = AddUp(InstanceTicketsCnt, activities.InstanceTickets(win.levelHard));
    SaveToLocal();
}

void RewardGetData::OnDungeonLevelComplete()
{
    const DataManager &data = GameEntry::DataManager();
    const int coins = data.GameConfigData.DungeonAddCoinNum;
    CoinGet = AddUp(CoinGet, coins);
    if(data.activities->DungeonFillsBattlePass())
        BattlePassCnt = AddUp(BattlePassCnt, data.GameConfigData.DungeonAddBattlePassNum);
    SaveToLocal();
    if(coins > 0)
        AnalysisHelper::TraceEventWithData(
            "coin_get", {{"change_reason", "副本通关"}, {"change_amount", coins}, {"amount_after", data.PlayerGameData.GoldCnt}});
}

// Tickets of the street fair wait for the next one.
void RewardGetData::OnActivityEnd(const ActivityEndEventArg &end)
{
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
    const bool needed =
        GameEntry::DataManager().activities->NeedReturnToMainMenu(StarChestCnt, LevelChestCnt) || ReachActivityUnlockLevel();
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
    return level == GameConfig::TeamOpenLevel;
}

RewardCounts RewardGetData::GetRewards(int RewardSetID)
{
    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(RewardSetID);
    return set ? GetRewardTypeCnt(*set) : RewardCounts();
}

RewardType RewardGetData::GetRewardType(int RewardSetID)
{
    const RewardCounts rewards = GetRewards(RewardSetID);
    return rewards.size() == 1 ? rewards[0].first : RewardType::GoldCnt;
}
