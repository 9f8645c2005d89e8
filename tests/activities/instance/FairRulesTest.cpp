/*
 * Checks the rules of the fair mostly by calling the activity directly, with few windows involved.
 * A level goes through three steps: StartGame takes the tickets and fixes the difficulty,
 * PassLevel notes the win, and SendReward pays the chest once. A chest whose season has ended is
 * paid by SendLateReward or in the chest window after a later start. Several tests restart the
 * game on other days to see that chests, tickets and progress are carried over and nothing is paid
 * twice.
 */
#include "frame/PlayerSettingComponent.h"
#include "tests/activities/instance/FairTest.h"
#include "ui/screens/home/PopupQueue.h"

using FairRules = FairTest;

TEST_F(FairRules, EachTryHasItsPriceAndTheChestFollowsTheLastChoice)
{
    const Activity_InstanceLvlInfo &first = Fair().CurLvlInfo();
    EXPECT_EQ(Fair().StartGame(1), first.DifficultLevelID);
    EXPECT_EQ(Tickets(), 0) << "exactly the first try is a gift";
    EXPECT_FALSE(Fair().StartGame(0));
    // These are the second, third and fourth try. From the third on the price stays the same, so
    // Admission3 comes twice.
    for(const int price : {first.Admission2, first.Admission3, first.Admission3})
    {
        Fair().AddTickets(price);
        EXPECT_EQ(Fair().StartGame(0), first.NormalLevelID);
        EXPECT_EQ(Fair().GetCurrentTry().tickets, price);
    }

    const int coins = Coins();
    EXPECT_FALSE(Fair().SendReward(1));
    Fair().PassLevel();
    // The second call must change nothing, as the level has been won already.
    Fair().PassLevel();
    EXPECT_EQ(Fair().LevelPassed(), 1);
    EXPECT_FALSE(Fair().SendLateReward());
    // The first try was the hard one, but the last was normal, and that decides the chest.
    EXPECT_EQ(Fair().SendReward(1).value().reward.id, first.NormalRewardSetID);
    EXPECT_FALSE(Fair().SendReward(1));
    EXPECT_EQ(Coins() - coins, CoinsOf(1, false));
    SkipTo(Noon(2026, 1, 13));
    EXPECT_FALSE(Fair().HasLateReward());
}

TEST_F(FairRules, TheMapOpensByItselfOnlyAfterNewTicketsAndTwentyMinutes)
{
    Fair().PopWindow("");
    Fair().SetAutoPopCD();
    Fair().Data().LastAutoPopTime -= 1200;
    EXPECT_FALSE(Fair().CanAutoPop());
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::InstanceTicketsCnt, Fair().InstanceTickets(2));
    EXPECT_EQ(Fair().TakeButtonProgress().count, 3);
    EXPECT_TRUE(Fair().CanAutoPop());
    // Moves the last opening one second later, to 1199 seconds ago, just short of the twenty
    // minutes.
    ++Fair().Data().LastAutoPopTime;
    EXPECT_FALSE(Fair().CanAutoPop());
}

TEST_F(FairRules, AChestWhoseSeasonEndedWhileTheGameWasClosedIsPaidOnce)
{
    const int due = Coins() + CoinsOf(1, true);
    ASSERT_TRUE(Fair().StartGame(1));
    Fair().PassLevel();
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::InstanceTicketsCnt, 9);
    game.Pass(0.1);
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 14)));
    ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
    // The next restart comes while the chest window is still open. Its coins must count already
    // and not come again.
    game.Pass(0.1);

    ASSERT_TRUE(RestartAt(Noon(2026, 1, 25)));
    ASSERT_TRUE(WaitFor([&] { return Shows(start); }));
    EXPECT_EQ(Coins(), due);
    EXPECT_EQ(Tickets(), Fair().CurLvlInfo().Admission1 + 9) << "those that were not brought home in time";
}

TEST_F(FairRules, TicketsWonJustBeforeAFairEndsDuringALevelCountForTheNextFair)
{
    Enter(40);
    GameEntry::DataManager().RewardGetData.Set(&RewardGetData::InstanceTicketsCnt, 9);
    SkipTo(Noon(2026, 1, 10));
    EXPECT_FALSE(Fair().ActivityCanOpen());
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 25)));
    ReturnHome();
    EXPECT_EQ(Tickets(), Fair().CurLvlInfo().Admission1 + 9);
}

TEST_F(FairRules, AFairThatAWrongDateHasEndedGoesOnAndPaysItsChestOnce)
{
    Fair().AddTickets(20);
    for(int level = 1; level <= 2; ++level)
    {
        ASSERT_TRUE(Fair().StartGame(0));
        Fair().PassLevel();
    }
    ASSERT_TRUE(Fair().SendReward(1));
    const int due = Coins() + CoinsOf(2, false), tickets = Tickets();
    game.Pass(0.1);
    RelaunchAt(Noon(2026, 1, 27));
    PopupQueue::skippedSteps.insert(PopupOrder::ReturningPlayer); // its gift would change the coins
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(WaitFor([&] { return Shows(chest); }));
    EXPECT_EQ(Fair().LevelPassed(), 0);
    game.Pass(0.1);

    // Setting the clock back brings the first fair back with its two levels and its tickets. Chest
    // 2 was paid as a late one in the meantime, so neither way may pay it again.
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 9)));
    ASSERT_TRUE(WaitFor([&] { return Fair().ActivityCanOpen(); }));
    EXPECT_EQ(std::pair(Fair().LevelPassed(), Tickets()), std::pair(2, tickets));
    EXPECT_FALSE(Fair().SendReward(2) || Fair().HasLateReward());
    EXPECT_EQ(Coins(), due);
}

TEST_F(FairRules, ChestsWaitOverSeasonsAndHoldWhatWasWon)
{
    const int coins = Coins();
    int due = coins;
    // From a version whose reward sets had other numbers, and which kept one chest only.
    SaveText({"InstanceUnpaidChest"}, R"({"seasonId":"29-1","finishTime":1,"level":12,"rewardId":9999,"isHard":true})");
    // The old chest is valued by its level 12 and its difficulty, not by the stored id 9999.
    due += CoinsOf(12, true);
    for(const double day : {Noon(2026, 1, 9), Noon(2026, 1, 27), Noon(2026, 2, 24)})
    {
        RelaunchAt(day);
        // Keeps the chests from being paid at the start, so that they pile up over the three
        // fairs.
        PopupQueue::skippedSteps.insert(PopupOrder::InstanceChest);
        ASSERT_TRUE(game.Start());
        game.Pass(0.2);
        ASSERT_TRUE(Fair().StartGame(1));
        due += CoinsOf(1, true);
        Fair().PassLevel();
        game.Pass(0.1);
    }
    EXPECT_EQ(Coins(), coins);
    int chests = 0;
    while(Fair().SendLateReward())
        ++chests;
    // The old chest and those of the first two fairs. The fourth belongs to the fair still
    // running, so SendReward pays it.
    EXPECT_EQ(chests, 3);
    EXPECT_TRUE(Fair().SendReward(1));
    EXPECT_EQ(Coins(), due);
}

TEST_F(FairRules, ADamagedRecordIsBroughtBackOntoTheMap)
{
    auto &season = Fair().Data();
    season.levelPassed = 99;
    season.currentLevel = season.currentShowingLevel = season.TicketsCount = -5;
    Fair().SaveToLocal();
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    game.Pass(0.2);
    // Levels end at 12, so 99 passed becomes 12, and the current level is raised from -5 to match.
    // The shown level goes no lower than 1 and the tickets no lower than 0.
    EXPECT_EQ(std::tuple(Fair().LevelPassed(), Fair().CurrentLevel(), Fair().CurrentShowingLevel(), Tickets()), std::tuple(12, 12, 1, 0));
}

TEST_F(FairRules, ALegacyRecordMovesOnceAndSurvivesTheOpening)
{
    // Leaves the old record as the only one to start from.
    GameEntry::PlayerSettingComponent().DeleteSetting(PlayerSettingEnum::ServerActivityInstance);
    SaveText(PlayerSettingEnum::ActivityInstance, R"({"activityID":3,"ActivityEndTime":1,"levelPassed":2,"currentLevel":3,"TicketsCount":17,
        "HasGuide":true,"TryTimesByLevel":{"3":1},"TryDifficultyByLevel":null,"currentShowingLevel":3,"HasAutoPopStartWindow":true,
        "UIStateInfoDic":{"1":{"CloudOpened":true,"DecoShowed":true,"RewardSended":true}}})");
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    ASSERT_TRUE(WaitFor([] { return Fair().ActivityCanOpen(); }));
    EXPECT_EQ(std::tuple(Fair().CurrentLevel(), Tickets(), Fair().GetTryTimes(3), Fair().HasGuide()), std::tuple(3, 17, 1, true));
    EXPECT_FALSE(Fair().SendReward(1));

    Fair().AddTickets(-7);
    game.Pass(0.1);
    ASSERT_TRUE(Restart());
    game.Pass(0.2);
    // 17 less 7. Taking over the old record a second time would bring back the 17.
    EXPECT_EQ(Tickets(), 10);
}
