/*
 * Checks the rules of the piggy bank without its window. LiveGame plays wins and moves the
 * calendar, while the tests read the activity directly and call what the window would call, such
 * as SetPigHasShow and OnVideoWatched. The country picks the variant, with its own amounts and its
 * own behaviour at midnight.
 */
#include "activities/piggy_bank/ActivityLittlePig.h"
#include "platform/store/PlayerDataManager.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

// The tables: from level 17 on a win adds 50 coins, 700 can be bought and 1500 fit. Players in "RU" get the video variant: 15, 60 and 120.
static LiveGame::Start Player(const std::string &country = "US", int level = 20)
{
    return {.level = level, .country = country, .activities = {ActivityType::LittlePig}};
}

static ActivityLittlePig &Pig() { return GameEntry::DataManager().Get<ActivityLittlePig>(); }

TEST(PiggyBankRules, FillsToItsCapacityAndPopsUpAtFirstSightAtTheThresholdAndWhenFull)
{
    LiveGame live(Player());
    std::vector<int> poppedAt;
    for(int win = 0; win < 33; ++win)
    {
        // Looked at before each win, so the first popup comes at 0 coins. The next ones follow
        // after 14 wins (700) and 30 wins (1500), and the last three wins must add nothing.
        if(Pig().CanPopWindow())
        {
            poppedAt.push_back(Pig().CurrentProgress);
            // Does what the opened window would do. Without it the same popup would stay due.
            Pig().SetPigHasShow();
        }
        live.Win(1);
    }
    EXPECT_EQ(poppedAt, (std::vector{0, 700, 1500}));
    EXPECT_EQ(Pig().TakeButtonProgress().count, 1500);
    EXPECT_EQ(Pig().TakeButtonProgress().count, 0);
}

TEST(PiggyBankRules, CollectsNothingBeforeItsLevel)
{
    LiveGame live(Player("US", 10));
    live.Win(1);
    EXPECT_EQ(Pig().CurrentProgress, 0);
    EXPECT_FALSE(Pig().CanPopWindow());
}

TEST(PiggyBankRules, SurvivesARestartAndOnlyTheVideoVariantIsEmptiedByANewDay)
{
    struct Case
    {
        const char *country;
        int today, tomorrow;
    } cases[] = {{"US", 50, 50}, {"RU", 15, 0}};
    for(const auto &[country, today, tomorrow] : cases)
    {
        const TemporaryFolder folder;
        LiveGame::Start start = Player(country);
        start.file = folder / "player.db";
        // This game lives only for the one statement, so the next one starts from the file it has
        // left. The folder is declared first and outlives both.
        LiveGame(start).Win(1);
        LiveGame live(start);
        EXPECT_EQ(Pig().CurrentProgress, today) << country;
        live.GoTo(start.day + 1);
        EXPECT_EQ(Pig().CurrentProgress, tomorrow) << country;
    }
}

TEST(PiggyBankRules, PaysAtMidnightWhatTheVideosHaveBought)
{
    // Five wins at 15 make 75 coins. Two videos pay for them and one does not, but midnight
    // empties the bank and renews the videos in either case.
    for(const int videos : {1, 2})
    {
        LiveGame live(Player("RU"));
        PlayerDataManager store; // hears of the payment
        for(int win = 0; win < 5; ++win)
            live.Win(1);
        ASSERT_TRUE(Pig().CanClaim());
        ASSERT_EQ(Pig().VideosLeft(), 2);
        for(int watched = 0; watched < videos; ++watched)
            Pig().OnVideoWatched();
        const int coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
        live.GoTo(11);
        EXPECT_EQ(GameEntry::DataManager().PlayerGameData.GoldCnt - coins, videos == 2 ? 75 : 0);
        EXPECT_EQ(Pig().CurrentProgress, 0);
        EXPECT_EQ(Pig().VideosLeft(), 2);
    }
}

TEST(PiggyBankRules, ClampsADamagedRecord)
{
    for(const auto &[stored, coins] : {std::pair{-5, 0}, std::pair{2'000'000'000, 1500}})
    {
        // Both fields get the same damaged number. A negative one becomes 0 and one beyond the
        // capacity becomes 1500.
        const std::string record = Format(R"({"CurrentProgress":{0},"ShowingProgress":{0}})", stored);
        LiveGame live(Player(), [&](PlayerGame &game) { game.preferences.SetText("ActivityLittlePig", record); });
        Pig().PostLoginCheck();
        EXPECT_EQ(Pig().CurrentProgress, coins);
        EXPECT_EQ(Pig().Face().count, coins);
    }
}
