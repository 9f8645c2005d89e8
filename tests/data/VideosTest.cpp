/*
 * Checks when the player is offered videos for rewards and what follows from watching them. The
 * tests prepare records, tables and the device before the game loads, move the time with
 * CorrectTime or Sleep, and then ask for a video or watch one. Whether one is offered depends on
 * the rows of a table, on the number watched that local day and on the pause since the last.
 */
#include "data/tables/EncryptUtils.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardADController.h"
#include "tests/data/PlayerGame.h"
#include <gtest/gtest.h>

using enum RewardADType;

// The parts are year, month, day and hour, so "2026,3,29,1" is the moment when summer time begins.
static std::int64_t At(const char *utc) { return TimeComponent::CfgStrToTimeStamp(utc); }

// In this zone summer time begins on March 29th 2026 at one o'clock UTC.
static void LiveInBerlin(PlayerGame &game)
{
    game.device.zoneOffset = 3600;
    game.device.summerBegins = 1'774'746'000;
    game.device.summerEnds = 1'792'890'000;
}

TEST(Videos, AreOfferedToWhomARowLetsIn)
{
    // One player meets all rows: level 10, campaign sunny, region DE, 4.99 spent. A pair includes
    // its lower end but not its upper, so for level 10 [10,20] is open and [5,10] is not. V2 names
    // the campaigns let in and V3 those kept out, and V3 beats V2.
    const struct
    {
        const char *row;
        bool open;
    } cases[] = {
        {R"("V6":[10,20])", true},
        {R"("V6":[11,20])", false},
        {R"("V6":[5,10])", false},
        {R"("V6":[10])", true},
        {R"("V6":[1,2,3])", true},
        {R"("V7":["-1"])", true},
        {R"("V7":["4.99"])", true},
        {R"("V7":["4"])", false},
        {R"("V7":["4.99","20"])", true},
        {R"("V7":["0","4.99"])", false},
        {R"("V8":["24"])", true},
        {R"("V8":["49"])", false},
        {R"("V8":["0","48"])", false},
        {R"("V9":1)", false},
        {R"("V9":2)", true},
        {R"("V3":["cloudy"])", true},
        {R"("V3":["sunny"],"V2":["sunny"])", false},
        {R"("V2":["cloudy"])", false},
        {R"("V4":["DE","FR"])", true},
        {R"("V5":["DE"])", false},
    };
    for(const auto &[row, open] : cases)
    {
        // The row is copied because the inner callback stays in the game's config after this
        // function has returned.
        PlayerGame game("", [row = row](PlayerGame &game) {
            game.preferences.SetText("AnalysisData", R"({"Campaign":"sunny","RegisterTs":1749827200})");
            game.preferences.SetText("RegionData", R"({"CurRegionCode":"DE"})");
            game.preferences.SetText("LevelData", R"({"levelIndex":10})");
            game.preferences.SetText("InPurchaseData", R"({"InPurchaseMoneyCnt":4.99})");
            game.config.files.updated = [row](const std::string &name) {
                // The update holds just this row, so it alone decides about FreeCoinReceive.
                return name == "RewardADController(ASS)_Json"
                           ? std::optional(EncryptUtils::AESEncrypt(Format(R"({"data":[{"K":1,"V1":4,{0}}]})", row)))
                           : std::nullopt;
            };
        });
        EXPECT_EQ(game.data.RewardAdInfo.GetRewardAdControllerData(FreeCoinReceive) != nullptr, open) << row;
    }
}

TEST(Videos, AreCountedByTheDayOfThePlayersClock)
{
    PlayerGame game("", [](PlayerGame &game) {
        LiveInBerlin(game);
        game.device.utc = 1'774'710'000; // March 28th, 16 o'clock
        game.preferences.SetText("LevelData", R"({"levelIndex":30})");
    });
    auto &videos = game.data.RewardAdInfo;
    const auto &counts = game.data.RewardAdConfigData;
    const int daily = counts.GetDailyMaxWatchCount(FreeCoinReceive);
    ASSERT_GT(daily, 1);
    const auto watchAll = [&] {
        int watched = 0;
        for(; videos.RewardAdCanShow(FreeCoinReceive); ++watched)
            videos.WatchRewardAd(FreeCoinReceive);
        return watched;
    };
    // The remarks give local time. Midnight is at 23 o'clock UTC in winter and at 22 in summer. A
    // new day brings the full count, and the cases build on each other, so a 0 means that the
    // day's videos were already watched.
    const struct
    {
        const char *utc;
        int watched;
    } cases[] = {
        {"2026,3,28,22", daily}, // 23:00
        {"2026,3,28,23", daily}, // midnight
        {"2026,3,29,0", 0},      // 1:00
        {"2026,3,29,1", 0},      // 3:00, the hour before did not exist
        {"2026,3,29,21", 0},     // 23:00
        {"2026,3,29,22", daily}, // midnight
        {"2026,3,29,23", 0},     // 1:00, when the last offset of winter would still say midnight
        {"2026,3,29,22", 0},     // the clock was corrected
    };
    for(const auto &[utc, watched] : cases)
    {
        game.clock.CorrectTime(At(utc));
        EXPECT_EQ(watchAll(), watched) << utc;
        EXPECT_EQ(counts.FreeLeftCount(FreeCoinReceive), 0);
    }
}

TEST(Videos, KeepTheirPausesOverMidnight)
{
    PlayerGame game("", [](PlayerGame &game) { game.preferences.SetText("LevelData", R"({"levelIndex":30})"); });
    auto &videos = game.data.RewardAdInfo;
    const RewardADController *row = videos.GetRewardAdControllerData(ShopCoin);
    ASSERT_TRUE(row && row->AdCD > 0);
    // Ten seconds before midnight UTC, so the next 60 seconds lead into a new day while the pause
    // still runs.
    game.clock.CorrectTime(At("2026,5,5,0") - 10);
    videos.WatchRewardAd(ShopCoin);
    game.Sleep(60);
    EXPECT_FALSE(videos.RewardAdCanShow(ShopCoin));
    // AdCD counts minutes, and Sleep takes seconds.
    game.Sleep(row->AdCD * 60);
    EXPECT_TRUE(videos.RewardAdCanShow(ShopCoin));
}

TEST(Videos, WatchedInsteadOfBuyingThePiggyBankRefreshItsWindow)
{
    struct Window : Trackable
    {
        int refreshed = 0;
        void Refresh() { ++refreshed; }
    } window;
    PlayerGame game;
    game.events.Subscribe<LittlePigRewardAdSuccessEventArg>(window, &Window::Refresh);
    int piggyBanks = 0;
    for(const auto &[id, good] : *game.config.inPurchaseConfigDic)
    {
        piggyBanks += InPurchaseType(good.type) == InPurchaseType::pig;
        // Each good is reported as watched, but only those of type pig may refresh the window.
        game.data.AdData.OnWatchRewardAd(id);
    }
    game.Frame();
    // Without this check, a table with no piggy bank would pass with 0 refreshes.
    EXPECT_GT(piggyBanks, 0);
    EXPECT_EQ(window.refreshed, piggyBanks);
}
