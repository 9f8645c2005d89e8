#pragma once
#include "data/PlayerRecord.h"
#include "engine/base/Weak.h"

struct ActivityEndEventArg;
struct LevelCompleteEventArg;

// What a won level means to the activities. These answers are those of a game without any; the activities give their own.
class LevelGains
{
public:
    virtual ~LevelGains() = default;

    // What it adds to each
    virtual bool CollectsGoods() const { return false; } // the golden goods count
    virtual bool FillsStarChest() const { return false; }
    virtual bool FillsLevelChest() const { return false; }
    virtual int BattlePassProgress(int /*levelHard*/) const { return 0; }
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }
    virtual bool DungeonFillsBattlePass() const { return false; }

    // Something waits on the home screen, with these stars and levels not yet counted there.
    virtual bool NeedReturnToMainMenu(int /*stars*/, int /*levels*/) const { return false; }
};

// What won levels have earned and the home screen has not yet handed out.
class RewardGetData : public Trackable
{
public:
    int CoinGet = 0;
    int CollectActivityCnt = 0; // golden goods
    int StarChestCnt = 0, LevelChestCnt = 0;
    int BattlePassCnt = 0;
    int flowerCnt = 0; // kept for the server
    int InstanceTicketsCnt = 0;

    const LevelGains *gains; // never null

    RewardGetData();
    void SubscribeEvents();
    void SaveToLocal() const;
    std::string DataToString() const { return Json::Write(*this); }
    void SyncToLocal(const std::string &serverString);

    void Set(int RewardGetData::*count, int value); // once it is handed out
    void AddStarChestCnt(int count) { Set(&RewardGetData::StarChestCnt, StarChestCnt + count); }

    bool NeedReturnToMainMenu() const;
    bool ReachActivityUnlockLevel() const; // something new opens on the player's level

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
    void OnLevelComplete(const LevelCompleteEventArg &level);
    void OnDungeonLevelComplete();
    void OnActivityEnd(const ActivityEndEventArg &end);
};
