/*
 * Checks how a player's group and updated tables decide on variants, prices, rewards, unlock
 * levels and festivals. With stands in for an update: it returns a function for the constructor of
 * PlayerGame that answers requests for tables with encrypted texts, and can also prepare saved
 * preferences. Tests then change the region, the group number or the coins and look at which rows
 * the game uses. Row numbers and expected values belong together, so a table and its checks have
 * to be changed at once.
 */
#include "data/config/FestivalManager.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/GameConfigInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "tests/data/PlayerGame.h"
#include <gtest/gtest.h>

using Tables = std::map<std::string, std::string>;

// A start with tables as an update would bring them.
static std::function<void(PlayerGame &)> With(Tables tables, const std::function<void(PlayerGame &)> &more = nullptr)
{
    // Everything is captured by copy, since the function, and the hook it installs, are used after
    // With has returned.
    return [=](PlayerGame &game) {
        game.config.files.updated = [tables](const std::string &name) {
            // An empty optional means that there is no update for this name. A table that is found
            // is encrypted first, the form in which the reader takes updated copies.
            const auto table = tables.find(name);
            return table == tables.end() ? std::nullopt : std::optional(EncryptUtils::AESEncrypt(table->second));
        };
        if(more)
            more(game);
    };
}

TEST(Groups, ChooseAVariant)
{
    PlayerGame game;
    ClassifyData &groups = game.data.ClassifyData;
    // Bit 0 of N1 belongs to n1, bit 2 to n3. The names are read as binary digits, the first one
    // highest, where a set bit counts 0 and a clear one 1. With N1 = 4 and n1, n3 the digits are 1
    // and 0, so index 2 gives 8. An unknown name such as "N1" counts as clear even when all bits
    // are set, and an index beyond the list gives 1.
    const struct
    {
        int n1;
        std::vector<std::string> names;
        std::vector<int> indexs;
        int variant;
    } cases[] = {
        {0, {"n1"}, {7, 8}, 8},
        {1, {"n1"}, {7, 8}, 7},
        {1 << 30, {"n31"}, {7, 8}, 7},
        {5, {"n1", "n3"}, {6, 7, 8, 9}, 6},
        {1, {"n1", "n3"}, {6, 7, 8, 9}, 7},
        {4, {"n1", "n3"}, {6, 7, 8, 9}, 8},
        {0, {"n1", "n3"}, {6, 7, 8, 9}, 9},
        {2, {"n2"}, {7, 8}, 7},
        {-1, {"N1"}, {7, 8}, 8},
        {0, {"n1", "n3"}, {6, 7}, 1},
        {0, {}, {}, 1},
    };
    for(const auto &[n1, names, indexs, variant] : cases)
    {
        groups.N1 = n1;
        EXPECT_EQ(groups.GetClassifyIndex(names, indexs), variant) << n1;
    }
    game.data.RegionData.CurRegionCode = "RU";
    groups.N1 = 2;
    // Bit 1 is set, so n2 would give 7 elsewhere; in this region it is treated as clear.
    EXPECT_EQ(groups.GetClassifyIndex({"n2"}, {7, 8}), 8) << "props are not sold in packs where ads pay";
    groups.N1 = 5;
    // 5 is written as the values of its bits, with a 0 for the clear one in the middle.
    EXPECT_EQ(groups.GetNLogStr(), "1+0+4");
}

// The first row sets no conditions and is what remains when no other fits. In the third, a pair
// such as [3,1] goes with the name n1: for a player with N1 = 1 the first number counts, and 3
// leads to LevelInfo3.
static const char *const adGroups = R"({"data":[
    {"K":1,"V9":1},
    {"K":2,"V1":"sunny","V3":[5],"V9":2},
    {"K":3,"V1":"sunny","V2":[0,7],"V5":["RU"],"V7":[50,150],"V9":3,"V10":[3,1],"V11":["n1"],"V12":[0,0],"V13":[2,1],"V14":["n1"],
     "V15":[2,1],"V16":["n1"],"V17":[1,1],"V18":["n1"],"V19":[1,1],"V20":["n1"],"V21":[2,1],"V22":["n1"]}]})";

TEST(Groups, BringTheirTables)
{
    const Tables tables = {
        {"ADGroup(ASS)_Json", adGroups},
        {"LevelInfo3(ASS)_Json", R"({"data":[{"K":1,"V1":77}]})"},
        {"RewardSetInfo2(ASS)_Json", R"({"data":[{"K":5,"V1":222},{"K":6,"V1":666}]})"},
        {"RewardSetInfoRU_Json", R"({"data":[{"K":5,"V1":999},{"K":7,"V1":777}]})"},
        {"GameConfigInfo2(ASS)_Json", R"({"data":[{"K":1,"V1":"TipPropCost","V2":11},{"K":2,"V1":"LevelLoopThreshold","V2":3}]})"}};
    // Saved data has to be in the preferences before the game starts, so it is handed to With and
    // not set afterwards.
    const auto member = [](PlayerGame &game) {
        game.preferences.SetText("ClassifyData", R"({"N1":1})");
        game.preferences.SetText("AnalysisData", R"({"Campaign":"sunny"})");
        game.preferences.SetText("RegionData", R"({"CurRegionCode":"DE"})");
    };
    PlayerGame game("", With(tables, member));
    // Held as a reference on purpose. The change of group further down must neither free nor
    // overwrite a row that somebody still uses.
    const LevelInfo &kept = game.config.levelInfoDic[1];
    EXPECT_EQ(kept.mapDataIndex, 77);
    EXPECT_EQ(game.config.rewardSetInfoDic[5].GoldCnt, 222);
    EXPECT_EQ(game.data.GameConfigData.TipPropCost, 11);

    game.data.RegionData.CurRegionCode = "RU";
    // Row 5 goes from 222 to 999 with the table of the region. Row 7 stands in that table alone
    // and must not be taken over.
    game.config.ReplaceRewardInfoRegion();
    EXPECT_EQ(game.config.rewardSetInfoDic[5].GoldCnt, 999);
    EXPECT_FALSE(game.config.rewardSetInfoDic->Contains(7)) << "adds none";

    game.wallet.AddGold(50);
    game.Win();
    // The group is looked at again after the win; this player no longer fits the third row and
    // falls back to the first.
    game.Frame();
    EXPECT_EQ(game.settings.ReadSetting(PlayerSettingEnum::ADGroupId), 1) << "150 coins are too many for the group";
    EXPECT_EQ(kept.mapDataIndex, 77) << "whoever held a row still has it";

    // Without saved data no special group applies, so this game shows the usual values to compare
    // with.
    PlayerGame stranger("", With(tables));
    EXPECT_EQ(game.data.GameConfigData.RevertPropCost, stranger.data.GameConfigData.RevertPropCost) << "a missing row is no reason to stop";
    EXPECT_EQ(stranger.config.levelInfoDic[1].mapDataIndex, 1);
}

TEST(Groups, PayTheirOwnPrices)
{
    PlayerGame game;
    GameConfigData &config = game.data.GameConfigData;
    // Takes the price from the table itself, so the test goes on working when prices change. A
    // field that is not found gives 0.
    const auto price = [&](std::string_view field) {
        for(const auto &[id, row] : *game.config.gameConfigInfoDic)
            if(row.FieldName == field)
                return row.LevelNum;
        return 0;
    };
    const int shuffle = price("RefreshPropCost"), revival = price("LevelReborn2Cost");
    const int otherShuffle = price("RefreshPropCostTest"), otherRevival = price("LevelReborn2CostTest");
    // If the two prices were equal, the cases below could not tell which one was taken.
    ASSERT_TRUE(shuffle != otherShuffle && revival != otherRevival);
    // 4 is the bit of n3 and changes the shuffle price alone, 8 is the next bit and changes the
    // second revival alone. The last case goes back to 0 to see that the usual prices return.
    const struct
    {
        int n1, shuffle, secondRevival;
    } cases[] = {{0, shuffle, revival}, {4, otherShuffle, revival}, {8, shuffle, otherRevival}, {0, shuffle, revival}};
    for(const auto &one : cases)
    {
        game.data.ClassifyData.SetN1(one.n1);
        EXPECT_EQ(config.GetRefreshPropCost(), one.shuffle) << one.n1;
        EXPECT_EQ(config.GetRebornCost(2), one.secondRevival) << one.n1;
    }
    EXPECT_EQ(config.GetRebornCost(0), config.LevelReborn5Cost);
}

// A later table can lower the level that unlocks an activity, but never raise it. Its button stays, too.
TEST(Groups, UnlockLevelsOnlyFall)
{
    // Format must fill in {0} and {1} and leave the other braces of the JSON as they are. The last
    // row names an activity that does not exist: it has to be logged without spoiling the rows
    // before it.
    const auto unlock = [](int race, int signIn) {
        return Tables{{"ActivityUnlockInfo(ASS)_Json",
                       Format(R"({"data":[{"K":8,"V1":"Race","V2":{0},"V3":{0}},{"K":9,"V1":"SignIn","V2":{1}},{"K":1,"V1":"Unheard"}]})",
                              race, signIn)}};
    };
    // Carries the saved unlock levels from one game to the next, so the cases depend on their
    // order. Race goes 10, stays 10 when the table says 15, then falls to 9; SignIn goes 6, 5 and
    // stays 5 at 20.
    std::string saved;
    const struct
    {
        int race, signIn, raceThen, signInThen;
    } cases[] = {{10, 6, 10, 6}, {15, 5, 10, 5}, {9, 20, 9, 5}};
    for(const auto &[race, signIn, raceThen, signInThen] : cases)
    {
        PlayerGame game("",
                        With(unlock(race, signIn), [&](PlayerGame &game) { game.preferences.SetText("ActivityLevelUnlockInfos", saved); }));
        const Log::Watch log;
        game.config.ReplaceActivityUnlockInfo();
        EXPECT_EQ(game.config.GetActivityUnlockLevel(ActivityType::Race), raceThen);
        EXPECT_EQ(game.config.activityUnlockInfoDic[8].LevelPreview, raceThen);
        EXPECT_EQ(game.config.GetActivityUnlockLevel(ActivityType::SignIn), signInThen);
        EXPECT_NE(log.text.find("no activity is called Unheard"), std::string::npos);
        EXPECT_EQ(game.settings.ReadSetting(PlayerSettingEnum::UnlockInfoType), 1);
        saved = game.preferences.GetText("ActivityLevelUnlockInfos");
    }
}

TEST(Festival, IsOnFromItsFirstHourToItsLast)
{
    PlayerGame game;
    FestivalManager festivals;
    // The date lies within a festival, but before InitFestivalManager there are none to find.
    EXPECT_EQ(festivals.GetFestivalInfoByModeType(ModeType::MainMenuBG, TimeComponent::CfgStrToTimeStamp("2026,1,1,0")), nullptr);
    festivals.InitFestivalManager();
    const auto day = [&](const char *text) {
        const FestivalInfo *festival = festivals.GetFestivalInfoByModeType(ModeType::MainMenuBG, TimeComponent::CfgStrToTimeStamp(text));
        return festival ? festival->id : 0;
    };
    EXPECT_EQ(day("2025,12,18,23"), 0);
    EXPECT_EQ(day("2025,12,19,0"), 1);
    // The end is exact to the hour: midnight on 5 January still belongs to the festival, one
    // o'clock does not.
    EXPECT_EQ(day("2026,1,5,0"), 1);
    EXPECT_EQ(day("2026,1,5,1"), 0);
}
