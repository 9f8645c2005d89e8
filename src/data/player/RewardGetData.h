#pragma once
#include "data/player/PlayerRecord.h"
#include "data/player/RewardType.h"
#include "engine/base/Weak.h"

struct ActivityEndEventArg;

// Rewards earned in levels that the home screen has not applied yet. Each activity adds its own when it hears of the won level.
class RewardGetData : public Trackable
{
public:
    int CoinGet = 0;
    int CollectActivityCnt = 0; // golden goods
    int StarChestCnt = 0, LevelChestCnt = 0;
    int BattlePassCnt = 0;
    int flowerCnt = 0; // kept for the server
    int InstanceTicketsCnt = 0;

    void SubscribeEvents();
    void SaveToLocal() const;
    std::string DataToString() const { return Json::Write(*this); }
    void SyncToLocal(const std::string &serverString);

    void Set(int RewardGetData::*count, int value); // negative values become 0
    void Add(int RewardGetData::*count, int more);
    void AddStarChestCnt(int count) { Add(&RewardGetData::StarChestCnt, count); }

    static RewardCounts GetRewards(int RewardSetID); // empty if there is no such set

    // The only kind of reward in the set. GoldCnt if the set holds several kinds or none, or does not exist.
    static RewardType GetRewardType(int RewardSetID);

    bool NeedReturnToMainMenu() const;
    bool ReachActivityUnlockLevel() const; // true if something unlocks at the player's level

    void ClampValues();
    static void Members(auto &&member)
    {
        member("CoinGet", &RewardGetData::CoinGet);
        member("CollectActivityCnt", &RewardGetData::CollectActivityCnt);
        member("StarChestCnt", &RewardGetData::StarChestCnt);
        member("LevelChestCnt", &RewardGetData::LevelChestCnt);
        member("BattlePassCnt", &RewardGetData::BattlePassCnt);
        member("flowerCnt", &RewardGetData::flowerCnt);
        member("InstanceTicketsCnt", &RewardGetData::InstanceTicketsCnt);
    }

private:
    void OnLevelComplete();
    void OnDungeonLevelComplete();
    void OnActivityEnd(const ActivityEndEventArg &end);
};
