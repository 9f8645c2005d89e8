#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>

// The numbers that designers turn: each is the row of its name in the table GameConfigInfo, or what stands here when there is none.
class GameConfigData
{
public:
    // Levels at which props, boosters and guides begin; -1: never
    int TipLevel = 3, RetreatLevel = 5, RemapLevel = 7, FreezeLevel = 9, AddOneZoneLevel = -1;
    int AutoMagnetLevel = 12, AutoAddTimeLevel = 15, EliminateBarExtendLevel = 15;
    int ConveyorLevel = 23, LinkBlockLevel = -1, IceBlockLevel = -1, LockBoardGuideLevel = -1, BoxGuideLevel = -1;

    // After the last level the levels from the start level on come round again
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

    // Interstitials for players who paid more than this: 0 is none in levels of this kind
    int NoAdInPurchaseMoneyCnt = 50, NoAdInterNormalSwitch = 1, NoAdInterDungeonSwitch = 1, NoAdInterDailySwitch = 1;

    int TipOutLineFuncSwitch = 0; // 1: players may choose that hints are outlined

    void Init(); // from the table that holds now

    // Whether a banner may be shown now. The ad layer supplies the answer.
    std::function<bool()> BannerSwitch = [] { return false; };

    // Some test groups see other prices
    int GetRefreshPropCost() const;
    int GetRebornCost(int levelFailedCount) const; // of the level that is being played

    // Developers: the access code, typed as a new name, and five taps on the shop's title make the game live by the device's clock.
    // Each gives the words to show, if any. Without a code, as players have it, there is no such mode.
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
