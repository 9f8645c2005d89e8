#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>

enum class PropType;

// Tunables for designers. Each is read from the GameConfigInfo row of its name; the values here apply when the row is missing.
class GameConfigData
{
public:
    // Levels at which props, boosters and guides begin; -1: never
    int TipLevel = 3, RetreatLevel = 5, RemapLevel = 7, FreezeLevel = 9, AddOneZoneLevel = -1;
    int AutoMagnetLevel = 12, AutoAddTimeLevel = 15, EliminateBarExtendLevel = 15;
    int ConveyorLevel = 23, LinkBlockLevel = -1, IceBlockLevel = -1, LockBoardGuideLevel = -1, BoxGuideLevel = -1;

    // Past the threshold, levels repeat from the start level
    int LevelLoopThreshold = 120, LevelLoopStartLevel = 61;

    // Prices in coins
    int TipPropCost = 50, RevertPropCost = 30, RefreshPropCost = 20, StopTimePropCost = 50, AddOneTileCost = 120;
    int GainProp1Cost = 60, GainProp3Cost = 100; // boosters: magnet, one more slot
    int LevelReborn1Cost = 60, LevelReborn2Cost = 120, LevelReborn3Cost = 180, LevelReborn4Cost = 240, LevelReborn5Cost = 300;

    // Rewards
    int GoldRewardPerDailyLevel = 5, DungeonAddCoinNum = 0, DungeonAddBattlePassNum = 0, StarChestAddTarget = 0;

    // Offers; times in seconds
    int NewPlayerBundleLastTime = 0, NewPlayerBundlePriceOff = 60, LimitGiftsIDDefault = 5;
    std::int64_t FestivalBundleLastTime = 0, FestivalBundlePopCD = 0, FestivalBundleBuyPopCD = 0;

    // For players who spent more than NoAdInPurchaseMoneyCnt, a switch of 0 turns interstitials off in that mode
    int NoAdInPurchaseMoneyCnt = 50, NoAdInterNormalSwitch = 1, NoAdInterDungeonSwitch = 1, NoAdInterDailySwitch = 1;

    int TipOutLineFuncSwitch = 0; // 1: the settings offer outlined hints

    // Read from the table, but not used by any rule at present
    int ResurrectSwitch = 0, AdRoasLevel = 200, AndroidLevelSuccess = 1, NoAdRewardGetCoinSwitch = 1, NoAdRewardOutOfSpaceSwitch = 1;
    int FreeAdFirstAdCount = 0, FreeAdSecondAdCount = 0, FreeAdFirstRewardTime = 0, FreeAdSecondRewardTime = 0,
        FreeAdSecondStageCountdownTime = 0;
    int MultiKindFailCount1 = 10, MultiKindFailCount2 = 20, MultiKindFailCount3 = 30, MultiKindSubLevel1 = 4, MultiKindSubLevel2 = 6;
    int MultiKindSubCount1 = 1, MultiKindSubCount2 = 2, MultiKindFailCount3ExtractSubCount = 1;
    int SingleKindFailCount1 = 10, SingleKindFailCount2 = 20, SingleKindFailCount3 = 40;
    int SingleKindSubCount1 = 1, SingleKindSubCount2 = 2, SingleKindSubCount3 = 3;

    void Init();           // reads the current table
    void SetGroupPrices(); // call it when the player's test groups have changed: some pay other prices

    // Whether a banner may be shown now. Set by the ad layer.
    std::function<bool()> BannerSwitch = [] { return false; };

    int GetRefreshPropCost() const { return RefreshPropCost; }
    int GetPropCost(PropType prop) const;          // in a level; boosters are not sold there and cost 0
    int GetRebornCost(int levelFailedCount) const; // failures in the current level

    // Test mode for developers: typing the access code as a new name and tapping the shop's title five times makes the game follow the
    // device's clock. OpenClientTest and OnCountTap return a toast text, or "". Without an access code the mode is unavailable.
    void AllowClientTest(std::string accessCode);
    bool IsAccessCode(const std::string &name) const { return !accessCode.empty() && name == accessCode; }
    std::string OpenClientTest();
    std::string OnCountTap();
    bool ClientTestMode() const;

    static void Members(auto &&member)
    {
        member("TipLevel", &GameConfigData::TipLevel);
        member("RetreatLevel", &GameConfigData::RetreatLevel);
        member("RemapLevel", &GameConfigData::RemapLevel);
        member("FreezeLevel", &GameConfigData::FreezeLevel);
        member("AutoMagnetLevel", &GameConfigData::AutoMagnetLevel);
        member("AutoAddTimeLevel", &GameConfigData::AutoAddTimeLevel);
        member("EliminateBarExtendLevel", &GameConfigData::EliminateBarExtendLevel);
        member("ConveyorLevel", &GameConfigData::ConveyorLevel);
        member("GoldRewardPerDailyLevel", &GameConfigData::GoldRewardPerDailyLevel);
        member("NewPlayerBundleLastTime", &GameConfigData::NewPlayerBundleLastTime);
        member("DungeonAddCoinNum", &GameConfigData::DungeonAddCoinNum);
        member("DungeonAddBattlePassNum", &GameConfigData::DungeonAddBattlePassNum);
        member("IceBlockLevel", &GameConfigData::IceBlockLevel);
        member("LinkBlockLevel", &GameConfigData::LinkBlockLevel);
        member("AddOneZoneLevel", &GameConfigData::AddOneZoneLevel);
        member("LockBoardGuideLevel", &GameConfigData::LockBoardGuideLevel);
        member("BoxGuideLevel", &GameConfigData::BoxGuideLevel);
        member("TipPropCost", &GameConfigData::TipPropCost);
        member("RevertPropCost", &GameConfigData::RevertPropCost);
        member("RefreshPropCost", &GameConfigData::RefreshPropCost);
        member("AddOneTileCost", &GameConfigData::AddOneTileCost);
        member("LevelReborn1Cost", &GameConfigData::LevelReborn1Cost);
        member("LevelReborn2Cost", &GameConfigData::LevelReborn2Cost);
        member("LevelReborn3Cost", &GameConfigData::LevelReborn3Cost);
        member("LevelReborn4Cost", &GameConfigData::LevelReborn4Cost);
        member("LevelReborn5Cost", &GameConfigData::LevelReborn5Cost);
        member("LimitGiftsIDDefault", &GameConfigData::LimitGiftsIDDefault);
        member("NewPlayerBundlePriceOff", &GameConfigData::NewPlayerBundlePriceOff);
        member("NoAdInPurchaseMoneyCnt", &GameConfigData::NoAdInPurchaseMoneyCnt);
        member("NoAdInterNormalSwitch", &GameConfigData::NoAdInterNormalSwitch);
        member("NoAdInterDungeonSwitch", &GameConfigData::NoAdInterDungeonSwitch);
        member("NoAdInterDailySwitch", &GameConfigData::NoAdInterDailySwitch);
        member("StarChestAddTarget", &GameConfigData::StarChestAddTarget);
        member("LevelLoopThreshold", &GameConfigData::LevelLoopThreshold);
        member("LevelLoopStartLevel", &GameConfigData::LevelLoopStartLevel);
        member("FestivalBundleLastTime", &GameConfigData::FestivalBundleLastTime);
        member("FestivalBundlePopCD", &GameConfigData::FestivalBundlePopCD);
        member("FestivalBundleBuyPopCD", &GameConfigData::FestivalBundleBuyPopCD);
        member("TipOutLineFuncSwitch", &GameConfigData::TipOutLineFuncSwitch);
        member("GainProp1Cost", &GameConfigData::GainProp1Cost);
        member("GainProp3Cost", &GameConfigData::GainProp3Cost);
        member("ResurrectSwitch", &GameConfigData::ResurrectSwitch);
        member("AdRoasLevel", &GameConfigData::AdRoasLevel);
        member("AndroidLevelSuccess", &GameConfigData::AndroidLevelSuccess);
        member("NoAdRewardGetCoinSwitch", &GameConfigData::NoAdRewardGetCoinSwitch);
        member("NoAdRewardOutOfSpaceSwitch", &GameConfigData::NoAdRewardOutOfSpaceSwitch);
        member("FreeAdFirstAdCount", &GameConfigData::FreeAdFirstAdCount);
        member("FreeAdSecondAdCount", &GameConfigData::FreeAdSecondAdCount);
        member("FreeAdFirstRewardTime", &GameConfigData::FreeAdFirstRewardTime);
        member("FreeAdSecondRewardTime", &GameConfigData::FreeAdSecondRewardTime);
        member("FreeAdSecondStageCountdownTime", &GameConfigData::FreeAdSecondStageCountdownTime);
        member("MultiKindFailCount1", &GameConfigData::MultiKindFailCount1);
        member("MultiKindFailCount2", &GameConfigData::MultiKindFailCount2);
        member("MultiKindFailCount3", &GameConfigData::MultiKindFailCount3);
        member("MultiKindSubLevel1", &GameConfigData::MultiKindSubLevel1);
        member("MultiKindSubLevel2", &GameConfigData::MultiKindSubLevel2);
        member("MultiKindSubCount1", &GameConfigData::MultiKindSubCount1);
        member("MultiKindSubCount2", &GameConfigData::MultiKindSubCount2);
        member("MultiKindFailCount3ExtractSubCount", &GameConfigData::MultiKindFailCount3ExtractSubCount);
        member("SingleKindFailCount1", &GameConfigData::SingleKindFailCount1);
        member("SingleKindFailCount2", &GameConfigData::SingleKindFailCount2);
        member("SingleKindFailCount3", &GameConfigData::SingleKindFailCount3);
        member("SingleKindSubCount1", &GameConfigData::SingleKindSubCount1);
        member("SingleKindSubCount2", &GameConfigData::SingleKindSubCount2);
        member("SingleKindSubCount3", &GameConfigData::SingleKindSubCount3);
    }

private:
    int Row(const std::string &name, int otherwise) const;

    std::unordered_map<std::string, int> gameConfigDic;
    std::string accessCode;
    int TapCount = 0;
    bool WaitForOpen = false;
};
