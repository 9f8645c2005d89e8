#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>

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

    void Init(); // reads the current table

    // Whether a banner may be shown now. Set by the ad layer.
    std::function<bool()> BannerSwitch = [] { return false; };

    // Some test groups see other prices
    int GetRefreshPropCost() const;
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
    }

private:
    int Row(const std::string &name, int otherwise) const;

    std::unordered_map<std::string, int> gameConfigDic;
    std::string accessCode;
    int TapCount = 0;
    bool WaitForOpen = false;
};
