#pragma once
#include "data/player/PlayerRecord.h"
#include <cstdint>
#include <map>

struct RewardADConfig;
struct RewardADController;

// The placements that offer a reward for watching a video.
enum class RewardADType
{
    ADWelfare = 1,
    BattlePassGetReward = 2,
    FreeNoAd = 3,
    FreeCoinReceive = 4,
    UnlockBoard = 5,
    OpenDaily = 6,
    GetProp = 7,
    LittlePig = 8,
    BattlePassPurchase = 9,
    EndlessTreasure = 10,
    OutOfSpace = 11,
    Bomb = 12,
    OutOfTime = 13,
    GetMoreStars = 14,
    MagicBuff = 15,
    BattlePassGetRewardGuide = 16,
    WatchAdsActivity = 17,
    ShopCoin = 18,
    TurnTableActivity = 19
};

// Decides whether a placement may offer a video now, from the first matching RewardADController row and today's counters.
class RewardAdInfo
{
public:
    std::int64_t LastAdTimeStamp = 0; // the daily counters belong to this timestamp's day
    std::map<RewardADType, int> TodayWatchCntDic, TodayShowCntDic;
    std::map<RewardADType, std::int64_t> LastAdTimeDic, LastShowTimeDic;

    void SaveToLocal() const;

    static bool IsInTable(RewardADType type);                               // for some players at least
    const RewardADController *GetRewardAdControllerData(RewardADType type); // null: no offer
    bool RewardAdCanShow(RewardADType type);
    void WatchRewardAd(RewardADType type);  // the video was watched to the end
    void ShowRewardAdUI(RewardADType type); // the offer was shown

    void ClampValues();
    static void Members(auto &&member)
    {
        member("LastAdTimeStamp", &RewardAdInfo::LastAdTimeStamp);
        member("TodayWatchCntDic", &RewardAdInfo::TodayWatchCntDic);
        member("LastAdTimeDic", &RewardAdInfo::LastAdTimeDic);
        member("TodayShowCntDic", &RewardAdInfo::TodayShowCntDic);
        member("LastShowTimeDic", &RewardAdInfo::LastShowTimeDic);
    }

private:
    void CheckCrossDay();
};

// Parameters of the placements: the row of the player's controller if there is one, otherwise the default row.
class RewardAdConfigData
{
public:
    const RewardADConfig *Find(RewardADType type, const char *name) const;
    int Value(RewardADType type, const char *name) const; // 0 when there is none

    int GetDailyMaxWatchCount(RewardADType type) const;
    int GetWatchedCount(RewardADType type) const;
    int FreeLeftCount(RewardADType type) const;

    int FreeCoinRewardCount() const { return Value(RewardADType::FreeCoinReceive, "FreeCoinRewardCount"); }
    int ShopCoinCnt() const { return Value(RewardADType::ShopCoin, "ShopCoinCnt"); }
    std::vector<int> WatchActivityCoinCount() const;  // of the three steps
    std::vector<int> WatchActivityWatchCount() const; // reserved: videos up to each step

    int LittlePigMax() const { return Value(RewardADType::LittlePig, "LittlePigMax"); }
    int LittlePigEnablePurchaseCnt() const { return Value(RewardADType::LittlePig, "LittlePigEnablePurchaseCnt"); }
    int LittlePigAddAmountPerGame() const { return Value(RewardADType::LittlePig, "LittlePigAddAmountPerGame"); }

    // Pre-round boosters: rewards and cool-downs
    int PreAutoClearTime() const { return Value(RewardADType::MagicBuff, "PreAutoClearTime"); }
    int PreAddOneTileTime() const { return Value(RewardADType::MagicBuff, "PreAddOneTileTime"); }
    int PreWatchAutoClearTimeCD() const { return Value(RewardADType::MagicBuff, "PreWatchAutoClearTimeCD"); }
    int PreAddOneTileTimeCD() const { return Value(RewardADType::MagicBuff, "PreAddOneTileTimeCD"); }
    int PreBuffPopCD() const { return Value(RewardADType::MagicBuff, "PreBuffPopCD"); }
};
