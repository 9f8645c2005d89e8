/*
 * Plays the duck race and the cart race against their robots, through restarts, clock changes and
 * calendar updates. RaceTest holds what both share: it starts the game at noon on the race's first
 * day and has helpers for a won and a lost round. Tests either play levels or add progress
 * directly, then move the clock so that the robots catch up, and look at the round's data, the
 * track and the coins. Lane 0 and entry 0 of the player list are the player, 1 to 4 the robots.
 */
#include "activities/races/ServerActivityModeRace.h"
#include "activities/races/ServerActivityRace.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/ModeRaceAward.h"
#include "data/tables/RaceAward.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/ServerPlayTest.h"
#include "ui/screens/home/PopupQueue.h"

using enum UISortingOrder;

static constexpr double hour = 3600;

static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
static int CoinsOf(int rewardSet) { return GameEntry::ConfigManager().rewardSetInfoDic[rewardSet].GoldCnt; }

// The duck race runs from January 13th and the cart race from January 20th, each for three days.
template <class Race, ActivityType type, int firstDay, int level> struct RaceTest : ServerPlayTest
{
    RaceTest() : ServerPlayTest({.level = level, .now = Noon(2026, 1, firstDay), .activities = {type}}) {}

    static Race &race() { return GameEntry::DataManager().Get<Race>(); }
    // A reference into the saved data, so tests can change the running round through it.
    static ActivityRaceRound &Round() { return race().Data().RaceRound; }

    // A failed assertion here leaves only this helper. The test that called it goes on.
    void Await(UISortingOrder screen)
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(screen); })) << int(screen);
        game.Pass(1);
    }
    void StartAtHome()
    {
        ASSERT_TRUE(game.Start());
        ReturnHome();
    }
    // Looks the lane up in the open track, so it can be used only while that screen is showing.
    gui::Object &InLane(int index, const char *name)
    {
        return *static_cast<gui::List &>(Part(race().kind.trackScreen, "RaceTrackList")).RowAt(index)->Find(name);
    }

    // From a won round on the open track, through the chest, to the window of the next round.
    void TakePrize(int place)
    {
        // The place counts from 1 and GetAwardId from 0. The coins are noted before the chest
        // appears, then compared when it is open and once more at home, so a second payment on the
        // way would be seen.
        const int prize = CoinsOf(race().GetAwardId(place - 1)), before = Coins();
        ASSERT_GT(prize, 0);
        Await(OpenChestUI_UIView);
        EXPECT_EQ(Coins(), before + prize);
        ReturnHome(race().kind.roundScreen);
        game.Pass(1);
        EXPECT_EQ(Coins(), before + prize);
        // Holds only after the first round of a period, whose index is 0.
        EXPECT_EQ(race().RoundIndex(), 1);
    }

    // Stays away until three robots have arrived, and sees the round lost.
    void LoseByStayingAway(double seconds)
    {
        const int coins = Coins(), round = race().RoundIndex();
        // The robots move by the clock, so starting the game later gives them their progress in
        // one go.
        ASSERT_TRUE(RestartAt(game.device.utc + seconds));
        ReturnHome(race().kind.trackScreen);
        int stepsAfterTheThird = 0;
        ASSERT_TRUE(WaitFor([&] {
            int arrived = 0;
            // The lanes exist only while the track is open, which is asked again before each
            // lookup. A ship that has arrived stands exactly at the finish, so the positions can
            // be compared without a tolerance.
            for(int index = 0; Shows(race().kind.trackScreen) && index < ActivityRaceRound::entrants; ++index)
                arrived += InLane(index, "Ship").X() == InLane(index, "FinishPointGraph").X();
            stepsAfterTheThird += arrived == 3;
            return Shows(race().kind.roundScreen);
        }));
        // Once three robots are in, the player cannot win any more, and the track must soon give
        // way to the window for the next round.
        EXPECT_LT(stepsAfterTheThird, 5);
        game.Pass(1);
        EXPECT_FALSE(Shows(race().kind.trackScreen) || race().RaceRound());
        Press(race().kind.roundScreen, "OpenRoundCom.GoBtn");
        Await(GainUI_UIView);
        ASSERT_TRUE(Restart());
        EXPECT_FALSE(race().AutoPopUp());
        // A lost round is played again: the index stays the same, and the restart neither opens
        // anything nor pays coins.
        EXPECT_EQ(race().RoundIndex(), round);
        EXPECT_EQ(Coins(), coins);
    }
};

using DuckRace = RaceTest<ServerActivityRace, ActivityType::Race, 13, 30>;
using LockedDuckRace = RaceTest<ServerActivityRace, ActivityType::Race, 13, 20>;
using CartRace = RaceTest<ServerActivityModeRace, ActivityType::ActivityModeRace, 20, 61>;

// ---- the duck race ----

TEST_F(DuckRace, ARoundIsWonAndTheNextOneLost)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(RaceTipUI_UIView);
    game.Pass(1);
    hand.TakePicture("race-rules");
    ReturnHome();
    WinLevel();
    LoseLevel();
    ASSERT_TRUE(RestartAt(game.device.utc + 2.5 * hour));
    ReturnHome();
    // One win and one loss: both count as levels started, but only the win scores. Three more
    // points then bring the player to 4 of 5.
    EXPECT_EQ(Round().PlayerList[0].PassValue, 1);
    EXPECT_EQ(race().Data().RoundLevelStartCount, 2);
    race().UpdatePlayerProgress(3);

    race().SelectOpenUI();
    game.Pass(0.1);
    // Two positions 0.1 seconds apart show that the ship is moving right after the track has
    // opened.
    const float early = InLane(0, "Ship").X();
    game.Pass(0.1);
    EXPECT_GT(InLane(0, "Ship").X(), early) << "it sets off at once";
    game.Pass(4);
    EXPECT_FALSE(Shows(RaceTipUI_UIView) || race().CheckNeedMove());
    const float start = InLane(0, "StartPointGraph").X(), end = InLane(0, "EndPointGraph").X();
    EXPECT_FLOAT_EQ(InLane(0, "Ship").X(), start + (end - start) * 4 / 5) << "as many stars, as much of the track";
    hand.Tap(InLane(0, "BoxGroup"));
    game.Pass(0.5);
    EXPECT_NO_THROW(Part(RaceUI_UIView, "RewardBubble"));
    hand.TakePicture("race-track");
    ReturnHome();

    // The fifth point wins the round and opens the track by itself.
    WinLevel(RaceUI_UIView);
    game.Pass(1.5);
    hand.TakePicture("race-finish");
    EXPECT_EQ(InLane(0, "Ship").X(), InLane(0, "FinishPointGraph").X());
    TakePrize(1);
    hand.TakePicture("race-round");

    ASSERT_TRUE(Restart());
    WinLevel();
    EXPECT_EQ(Round().TargetValue, race().GetStarNum());
    EXPECT_EQ(Round().PlayerList[0].PassValue, 0) << "the win that starts a round does not count";
    // Two days are enough for three robots to reach the target while the period, which lasts three
    // days, is still running.
    LoseByStayingAway(48 * hour);
}

TEST_F(LockedDuckRace, ItShowsItsLevelAndStartsWithTheWinThatUnlocksIt)
{
    StartAtHome();
    race().SelectOpenUI();
    Await(RaceOpenRoundUI_UIView);
    hand.TakePicture("race-locked");
    EXPECT_TRUE(Part(RaceOpenRoundUI_UIView, "OpenRoundCom.LockBtn").OnScreen());
    ReturnHome();
    // The win that lifts the player to the unlocking level must start the round at once, without a
    // visit to the window.
    WinLevel(RaceUI_UIView);
    EXPECT_TRUE(race().RaceRound());
}

TEST_F(DuckRace, ARoundGoesOnWhenTheDevicesClockIsSetBack)
{
    StartAtHome();
    race().UpdatePlayerProgress(2);
    // The round was saved on the 13th. Starting the game on a later date must not throw it away,
    // or the player would lose it to a wrong clock.
    for(const int ahead : {16, 31}) // a day without a race, and one of the next race
    {
        ASSERT_TRUE(RestartAt(Noon(2026, 1, ahead)));
        ReturnHome();
        ASSERT_TRUE(RestartAt(Noon(2026, 1, 13)));
        EXPECT_TRUE(race().ActivityCanOpen()) << ahead;
        ASSERT_TRUE(race().RaceRound()) << ahead;
        EXPECT_EQ(race().GetPlayerInfo()->PassValue, 2) << ahead;
        ReturnHome();
    }
}

TEST_F(DuckRace, RobotsMoveOnTheirOwnClocksAndThePlayerWinsATie)
{
    // Two numbers for each robot, equal so that chance plays no part. After 1300 seconds the first
    // robot has 1 point (1300 / 1000), the second 3 (1300 / 400) and the others none. The player's
    // single point ties with the first robot and ranks ahead of it.
    GameEntry::ConfigManager().raceAwardDic.Change()[1].RobotIntervalSeconds = {1000, 1000, 400, 400, 2000, 2000, 9000, 9000};
    StartAtHome();
    race().UpdatePlayerProgress(1);
    SkipTo(double(Round().StartTime) + 1300);
    EXPECT_EQ(Round().Standings(), (std::vector{2, 0, 1, 3, 4}));
    EXPECT_EQ(Round().PlayerList[2].PassValue, 3);
    EXPECT_EQ(race().Face().rank, 2);
    EXPECT_EQ(race().Face().rankChange, ActivityFace::UpdateType::Down);

    Skip(20 * hour);
    // After 72,000 seconds even the slowest robot has had time for five points, at 45,000, but
    // only three places are given. They are listed by lane here, although the second robot is the
    // fastest.
    EXPECT_EQ(Round().CompleteIndexSortList, (std::vector{1, 2, 3}));
    // Enough points for the target, but they come after the third arrival and cannot turn the loss
    // around.
    race().UpdatePlayerProgress(9);
    EXPECT_TRUE(Round().IsLost());
    EXPECT_TRUE(race().NeedReturnToMainMenu());
}

TEST_F(DuckRace, ALostRoundThatIsClosedEarlyIsSettledAndOpensNothingLater)
{
    StartAtHome();
    Skip(48 * hour);
    ReturnHome();
    race().SelectOpenUI();
    Await(RaceUI_UIView);
    // Closes the track while its ships are still on their way. The round must be settled all the
    // same, and no window may open over the home screen later.
    Press(RaceUI_UIView, "CloseBtn");
    EXPECT_FALSE(WaitFor([&] { return Shows(RaceOpenRoundUI_UIView); }, 8));
    EXPECT_FALSE(race().RaceRound());
}

TEST_F(DuckRace, APrizeIsPaidOnceWhenThePeriodEndsUnderTheTrack)
{
    StartAtHome();
    // Worked out before the win, because settling the round changes which award is current.
    const int expected = Coins() + CoinsOf(race().GetAwardId(0));
    race().UpdatePlayerProgress(5);
    race().SelectOpenUI();
    // 72 hours from noon on the first day lie beyond the end of the period, with the track still
    // open.
    Skip(72 * hour);
    EXPECT_TRUE(WaitFor([&] { return !Shows(RaceUI_UIView); }));
    EXPECT_FALSE(race().ActivityCanShow());
    EXPECT_EQ(Coins(), expected);
    ASSERT_TRUE(Restart());
    ReturnHome();
    EXPECT_EQ(Coins(), expected);

    // A new period starts again with the first round, although one was won in the last.
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 31)));
    ReturnHome(RaceUI_UIView);
    EXPECT_EQ(race().RoundIndex(), 0);
}

TEST_F(DuckRace, APrizeThatWasWonBeforeAKillIsPaidInALaterPeriod)
{
    StartAtHome();
    const int expected = Coins() + CoinsOf(race().GetAwardId(0));
    race().UpdatePlayerProgress(5);
    // Lets the game save the win before it is cut off.
    game.Pass(0.1);
    // The first start pays the outstanding prize and the second, a day later, must not pay it
    // again. That is why both compare with the same sum.
    for(const double start : {Noon(2026, 1, 31), Noon(2026, 2, 1)})
    {
        RelaunchAt(start);
        PopupQueue::skippedSteps.insert(PopupOrder::ReturningPlayer); // its gift would change the coins
        StartAtHome();
        EXPECT_EQ(Coins(), expected);
        ASSERT_TRUE(race().RaceRound());
        // Neither number can be negative, so a sum of 0 means that both are 0: the new period
        // takes nothing over.
        EXPECT_EQ(race().GetPlayerInfo()->PassValue + race().RoundIndex(), 0);
    }
}

TEST_F(DuckRace, ItGoesOnAfterAnUpdateThatMovesItToTheWeekend)
{
    StartAtHome();
    race().UpdatePlayerProgress(2);
    const std::string id = race().Data().id;
    const std::int64_t end = race().GetActivityEndTime();
    game.Pass(0.1);
    // Moves the race from the 13th to the 17th in the calendar. On the 14th the new calendar has
    // no race, so the running one can only go on by its own saved id and end time.
    ChangeCalendar({{"2026,1,13,0\",72", "2026,1,17,0\",72"}});
    ASSERT_TRUE(RestartAt(Noon(2026, 1, 14)));
    ReturnHome();
    EXPECT_EQ(race().Data().id, id);
    EXPECT_NEAR(double(race().GetActivityEndTime()), double(end), 2);
    EXPECT_EQ(race().GetPlayerInfo()->PassValue, 2);
    // 2 + 3 points complete the round. The rank is read before the restart, which settles the
    // round and replaces it.
    race().UpdatePlayerProgress(3);
    const int expected = Coins() + CoinsOf(race().GetAwardId(race().GetPlayerInfo()->Rank - 1));

    ASSERT_TRUE(RestartAt(Noon(2026, 1, 17)));
    EXPECT_EQ(Coins(), expected);
    EXPECT_NE(race().Data().id, id);
    EXPECT_TRUE(race().ActivityCanOpen()) << "the next one";
}

TEST_F(DuckRace, ALevelWonAfterThePeriodsEndScoresNothing)
{
    StartAtHome();
    race().UpdatePlayerProgress(4);
    // The level is entered within the period and cleared after it. Its point would have been the
    // fifth, so counting it would win a race that is over.
    player.EnterNextLevel();
    SkipTo(Noon(2026, 1, 16));
    EXPECT_FALSE(Shows(RaceUI_UIView) || Shows(RaceOpenRoundUI_UIView));
    ClearLevel();
    ReturnHome();
    EXPECT_FALSE(race().ActivityCanShow());
    EXPECT_EQ(race().GetPlayerInfo()->PassValue, 4);
}

TEST_F(DuckRace, TheLastRoundLeadsBackToTheFirst)
{
    StartAtHome();
    // Index 3 is the last round, after which the count returns to 0.
    race().Data().RoundIndex = 3;
    race().UpdatePlayerProgress(5);
    race().SettleSuccessRound();
    EXPECT_FALSE(race().RaceRound());
    EXPECT_EQ(race().RoundIndex(), 0);
}

TEST_F(DuckRace, AnOldSaveIsTakenOver)
{
    // Must be written before the start, when the old text is read. Its round number is kept, and
    // the text is emptied so that it is not taken over a second time.
    SaveText(PlayerSettingEnum::ActivityRace, R"({"RoundIndex":2,"RaceRound":null})");
    StartAtHome();
    EXPECT_TRUE(race().ActivityCanOpen());
    EXPECT_EQ(race().RoundIndex(), 2);
    EXPECT_EQ(ReadText(PlayerSettingEnum::ActivityRace), "");
}

TEST_F(DuckRace, AnIncompleteTableHidesIt)
{
    // A row needs two numbers for each of the four robots. The damaged row belongs to a later
    // round, yet the race hides from the start and cannot break down halfway.
    GameEntry::ConfigManager().raceAwardDic.Change()[2].RobotIntervalSeconds = {1, 2};
    StartAtHome();
    EXPECT_FALSE(race().ActivityCanShow());
}

TEST(RaceRound, ADamagedRecordIsRepairedOrDropped)
{
    ActivityRaceRound round;
    // In the finish list 9 is no entrant, 2 stands twice, and 1 has not reached the target of 5.
    // What remains is lane 2 in front, with its rank 40 corrected to 1, and the others in the
    // order of their lanes. The player's 70 points do not make a win.
    Json::Read(R"({"TargetValue":5,"CompleteIndexSortList":[9,2,2,1],"IncompleteIndexSortList":[-1],
                   "PlayerList":[{"PassValue":70},{"PassValue":-4},{"PassValue":8,"Rank":40},{},{"UIPassValue":3}]})",
               round);
    EXPECT_EQ(round.Standings(), (std::vector{2, 0, 1, 3, 4}));
    EXPECT_EQ(round.PlayerList[2].Rank, 1);
    EXPECT_FALSE(round.IsWon());

    // A round with two entrants instead of five cannot be repaired, so it is dropped and leaves an
    // empty list.
    Json::Read(R"({"PlayerList":[{},{}]})", round);
    EXPECT_TRUE(round.PlayerList.empty());
}

// ---- the cart race ----

TEST_F(CartRace, ARoundIsWonAndTheNextOneLost)
{
    ASSERT_TRUE(game.Start());
    ReturnHome(ModeRaceTipUI_UIView);
    game.Pass(1);
    hand.TakePicture("model-race-rules");
    ReturnHome();
    const std::string good = race().GetTargetModeNames().at(0);
    // This good is not in the race's series and scores nothing. Each of the 24 groups after it
    // brings 3 points, 72 together, which is one group short of the round's 75.
    race().AddModeRaceProgress("tomato_sauce");
    for(int group = 0; group < 24; ++group)
        race().AddModeRaceProgress(good);
    ASSERT_TRUE(RestartAt(game.device.utc + 6 * hour));
    ReturnHome();
    EXPECT_EQ(Round().PlayerList[0].PassValue, 72);

    GameEntry::ConfigManager().modeRaceAwardDic.Change()[1].StarNum = 200; // an update changes no running round
    race().SelectOpenUI();
    game.Pass(5);
    // This is the target, still 75 although the table now says 200.
    EXPECT_EQ(static_cast<gui::Text &>(Part(ModeRaceUI_UIView, "StarNumText")).GetText(), "75");
    hand.TakePicture("model-race-track");
    Press(ModeRaceUI_UIView, "ModeShowBtn");
    Await(ModeRaceCollectSeriousUI_UIView);
    hand.TakePicture("model-race-series");
    auto &goods = static_cast<gui::List &>(Part(ModeRaceCollectSeriousUI_UIView, "PiggyBankCom.ItemList"));
    EXPECT_EQ(goods.RowAt(0)->Find<gui::Text>("NumText")->GetText(), "72");
    EXPECT_EQ(goods.RowAt(1)->Find<gui::Text>("NumText")->GetText(), "0");
    Press(ModeRaceCollectSeriousUI_UIView, "PiggyBankCom.Btn_Cancel");
    game.Pass(1);
    Press(ModeRaceUI_UIView, "PlayBtn");
    Await(GainUI_UIView);
    ReturnHome();

    // Makes sure that the next level deals goods of the series, so that clearing it brings the
    // missing 3 points.
    GameEntry::ConfigManager().modeRaceAwardDic.Change()[1].TargetModesPobability = 1;
    WinLevelByTouch(ModeRaceUI_UIView);
    TakePrize(1);
    hand.TakePicture("model-race-round");

    ASSERT_TRUE(Restart());
    // After a restart no new round is running, so no series is chosen either until the next win
    // starts one.
    EXPECT_FALSE(race().GetRaceSeries());
    WinLevel();
    EXPECT_EQ(Round().TargetValue, race().GetStarNum());
    // Puts three robots 5 points before the target, so that one day is enough for them to arrive.
    // The change must be saved, because staying away begins with a restart that reads the save.
    for(int robot = 1; robot <= 3; ++robot)
        Round().PlayerList[robot].PassValue = Round().TargetValue - 5;
    race().SaveToLocal();
    LoseByStayingAway(24 * hour);
}

TEST_F(CartRace, ALossCanBeSeenEvenIfTheThirdRivalHadOneStepLeft)
{
    StartAtHome();
    race().UpdatePlayerProgress(race().GetTargetModeIds().at(0));
    // Three robots have finished, but on the track the third still stands one step behind, as the
    // next statement sets it. The player must see that step before the window of the next round
    // covers the track.
    for(int robot = 1; robot <= 3; ++robot)
        Round().PlayerList[robot].PassValue = Round().PlayerList[robot].UIPassValue = Round().TargetValue;
    --Round().PlayerList[3].UIPassValue;
    Round().CompleteIndexSortList = {1, 2, 3};
    Round().IncompleteIndexSortList = {0, 4};
    // Opening the track settles the round and removes it, so a copy is kept for the second look
    // below.
    const ActivityRaceRound lost = Round();
    race().SelectOpenUI();
    game.Pass(0.9);
    EXPECT_TRUE(Shows(ModeRaceUI_UIView) && !Shows(ModeRaceOpenRoundUI_UIView));
    game.Pass(0.3);
    EXPECT_TRUE(Shows(ModeRaceOpenRoundUI_UIView));

    ReturnHome();
    Round() = lost;
    race().SelectOpenUI();
    game.Pass(0.3);
    Press(ModeRaceUI_UIView, "ModeShowBtn");
    Await(ModeRaceCollectSeriousUI_UIView);
    auto &goods = static_cast<gui::List &>(Part(ModeRaceCollectSeriousUI_UIView, "PiggyBankCom.ItemList"));
    EXPECT_EQ(goods.RowAt(0)->Find<gui::Text>("NumText")->GetText(), "3") << "although the race has settled the round";
}

TEST_F(CartRace, RobotsJumpOncePerWholeStretchAndOnlyThreePlacesCount)
{
    ModeRaceAward &row = GameEntry::ConfigManager().modeRaceAwardDic.Change()[1];
    // Each jump is worth exactly 2 points, so the sum of the points gives the number of jumps. The
    // table must be changed before the round starts.
    row.RobotAddMin = row.RobotAddMax = 2;
    StartAtHome();
    // 205 seconds are still less than one stretch. A stretch that has not ended counts for
    // nothing.
    SkipTo(double(Round().StartTime) + 205);
    race().UpdateRoundData();
    EXPECT_EQ(Round().RobotActionCount, 0);

    SkipTo(double(Round().StartTime) + hour);
    race().UpdateRoundData();
    EXPECT_GE(Round().RobotActionCount, 9);
    EXPECT_LE(Round().RobotActionCount, 17);
    int points = 0;
    std::vector<int> ranks;
    for(const int index : Round().Standings())
    {
        points += Round().PlayerList[index].PassValue;
        ranks.push_back(Round().PlayerList[index].Rank);
    }
    EXPECT_EQ(points, 2 * Round().RobotActionCount);
    EXPECT_EQ(Round().PlayerList[0].PassValue, 0);
    // Places after the third get rank 0, whether that entrant has points or not.
    EXPECT_EQ(ranks, (std::vector{1, 2, 3, 0, 0}));
}

TEST_F(CartRace, MainLevelsDealItsSeriesFirstWithTheRoundsProbability)
{
    StartAtHome();
    // The number of deals, out of eight, that hold a good of the series.
    const auto dealsWithTheSeries = [&](float probability) {
        GameEntry::ConfigManager().modeRaceAwardDic.Change()[1].TargetModesPobability = probability;
        int deals = 0;
        for(int deal = 0; deal < 8; ++deal)
        {
            // Each level that is opened needs a life, and eight in a row would use them up.
            GameEntry::DataManager().PlayerHpData.hp = 5;
            Levels().Open({});
            game.Pass(1);
            // Props can be used only when the goods have been dealt, so the board is read after
            // that.
            EXPECT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
            deals += std::ranges::any_of(Levels().GetLevel()->board.modeNames,
                                         [](const auto &kind) { return race().GetTargetModeIdByModeName(kind.second) >= 0; });
        }
        return deals;
    };
    EXPECT_EQ(dealsWithTheSeries(1), 8);
    // Even at 0 a deal may hold such goods by chance, so the test only asks that not all eight do.
    EXPECT_LT(dealsWithTheSeries(0), 8);
}
