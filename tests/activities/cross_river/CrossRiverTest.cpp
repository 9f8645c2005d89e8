/*
 * Checks a timed activity in which 100 entrants cross in seven rounds, one for a level won, and
 * the survivors share a pot of coins. The first tests run a bare LiveGame: they edit tables or
 * stored records, fire events or win levels, and read the activity's state through River().
 * Successive LiveGame objects on one save path stand for restarts of the same player. The
 * RiverScreens tests drive the windows by taps instead; their route starts with Join, which leads
 * from the start window to a usable board.
 */
#include "activities/cross_river/ActivityCrossRiver.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/Activity_CrossRiverConfig.h"
#include "engine/gui/Text.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/LiveGame.h"
#include "tests/support/ServerPlayTest.h"
#include <fstream>
#include <nlohmann/json.hpp>

using enum UISortingOrder;

static ActivityCrossRiver &River() { return GameEntry::DataManager().Get<ActivityCrossRiver>(); }
static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
static int Survivors() { return int(River().PlayerNameInitialDic.size()); }

static constexpr int riverDay = 17; // of 2026
// Days count from 1 January as day 1 and may carry a fraction: 14.1 is 2.4 hours later than 14.
// Give a path in file when a later LiveGame has to find what this one saved.
static LiveGame::Start OnRiverDay(const std::string &file = "", double day = riverDay)
{
    return {.file = file, .day = day, .level = 40, .activities = {ActivityType::CrossRiver}};
}

TEST(CrossRiver, HelpAndThresholdsDecideHowManySurvive)
{
    // The help decides the share of the 100 entrants that stays: 75, 50 or 25, and with the flag
    // set just 2. A threshold of 90 lies above all of these and changes nothing. In the last case
    // the 75 exceed the thresholds 30 and 35, so the count has to come down to 31 to 35.
    const struct
    {
        LevelHelpEventArg help;
        int minThreshold, least, most;
    } cases[] = {
        {{0, false}, 90, 75, 75}, {{1, false}, 90, 50, 50}, {{4, false}, 90, 25, 25}, {{0, true}, 90, 2, 2}, {{0, false}, 30, 31, 35},
    };
    for(const auto &one : cases)
    {
        LiveGame live(OnRiverDay());
        Activity_CrossRiverConfig &config = GameEntry::ConfigManager().activity_CrossRiverConfigDic.Change()[1];
        // Both numbers of a rate pair are equal, which makes the expected count exact. The row has
        // to be in place before InitActivity begins the run.
        config = {1, 1000, {0.75f, 0.75f}, {0.5f, 0.5f}, {0.25f, 0.25f}, {0, 0}, {1}, {one.minThreshold}, {one.minThreshold + 5}};
        River().InitActivity();
        // The help has to be announced before the win, because the win settles the round and picks
        // who is eliminated.
        GameEntry::Event().FireNow(one.help);
        live.Win(1);
        EXPECT_GE(Survivors(), one.least);
        EXPECT_LE(Survivors(), one.most);
        // An entrant is in one dictionary or the other, so together they still hold all 100.
        EXPECT_EQ(Survivors() + int(River().EliminatePlayerNameInitialDic.size()), 100);
        EXPECT_TRUE(River().IsPlayerIn() && River().PlayerNameInitialDic.contains(2));
    }
}

TEST(CrossRiver, ANewTableLeavesTheRunningPotAlone)
{
    const TemporaryFolder folder;
    // The three starts share one save. The pot begins at 1500, stays there when the table falls to
    // 1000, and rises to 2000 with the table, hence the maximum below.
    for(const int table : {1500, 1000, 2000})
    {
        LiveGame live(OnRiverDay(folder / "player.db"),
                      [table](PlayerGame &game) { game.config.activity_CrossRiverConfigDic.Change()[1].GoldCnt = table; });
        River().InitActivity(); // only the first time
        EXPECT_EQ(River().TotalGoldCnt, std::max(1500, table));
    }
    LiveGame live(OnRiverDay(folder / "player.db"));
    const int inTable = GameEntry::ConfigManager().activity_CrossRiverConfigDic[1].GoldCnt;
    // The unedited table must hold less than the running pot of 2000, or the last check could not
    // tell a new pot from the old one.
    ASSERT_LT(inTable, River().TotalGoldCnt);
    // Failing ends the run but imposes a wait, so the wait is cleared before InitActivity can
    // begin another one.
    River().SettleFailRound();
    River().ResetFailedNextCanStartTime();
    River().InitActivity();
    EXPECT_EQ(River().TotalGoldCnt, inTable) << "the next run has its own pot";
}

TEST(CrossRiver, MidnightDropsAnUnfinishedRunAndPaysAFinishedOneOnce)
{
    // Six wins leave the run one round short and it earns nothing. Nine wins stop counting at
    // round 7, and the share falls due.
    for(const int wins : {6, 9})
    {
        const TemporaryFolder folder;
        int expected = 0;
        {
            LiveGame live(OnRiverDay(folder / "player.db"));
            River().InitActivity();
            for(int win = 0; win < wins; ++win)
                live.Win(1);
            EXPECT_EQ(River().RoundIndex, std::min(wins, 7));
            // The share is not in Coins() yet at this point, so it is added by hand, with the same
            // whole-number division that drops a remainder.
            expected = Coins() + (wins > 6 ? River().TotalGoldCnt / Survivors() : 0);
        }
        // The second start on the same save would show a share that is paid twice.
        for(int start = 0; start < 2; ++start)
        {
            LiveGame nextDay(OnRiverDay(folder / "player.db", riverDay + 1));
            EXPECT_FALSE(River().IsOpened || River().IsNeedShowEliminate);
            EXPECT_EQ(Coins(), expected) << wins;
        }
    }
}

TEST(CrossRiver, ARunGoesOnAfterAnUpdateThatMovesItToAnotherDay)
{
    const TemporaryFolder folder;
    // This is 14 January. The first start puts the activity on that day in the table; the second
    // comes 2.4 hours later with the table unedited, so the run can go on only from its saved
    // record.
    constexpr double wednesday = riverDay - 3;
    for(const bool updated : {false, true})
    {
        LiveGame live(OnRiverDay(folder / "player.db", wednesday + updated * 0.1), [=](PlayerGame &game) {
            if(!updated)
                game.config.activityOpenInfoDic.Change()[20260114].CrossRiver = "2026,1,14,0/2026,1,15,0";
        });
        EXPECT_EQ(River().RoundIndex, updated * 2);
        River().InitActivity(); // only the first time
        live.Win(1);
        live.Win(1);
        EXPECT_EQ(River().RoundIndex, updated ? 4 : 2);
        live.game.Pass(1.1);
    }
}

TEST(CrossRiver, ADamagedRecordLeavesNoRunThatCannotEnd)
{
    LiveGame live(OnRiverDay(), [](PlayerGame &game) {
        // The round lies far beyond the seventh, and the end time, read as Unix seconds, is in
        // 2096. Taken at face value, such a run would neither be won nor time out.
        game.preferences.SetText("ActivityCrossRiver",
                                 R"({"IsOpened":true,"RoundIndex":99,"ShownRoundIndex":200,"CurrentRoundEndTime":4000000000})");
    });
    EXPECT_TRUE(River().CanStart());
}

TEST(CrossRiver, TimesFarInTheFutureBlockItOnlyForToday)
{
    LiveGame live(OnRiverDay(), [](PlayerGame &game) {
        game.preferences.SetText("ActivityCrossRiver", R"({"SuccessNextCanStartTime":4000000000,"LastAutoPopTime":4000000000})");
    });
    live.GoTo(riverDay + 7);
    EXPECT_TRUE(River().AutoPopUp());
}

struct RiverScreens : ServerPlayTest
{
    RiverScreens() : ServerPlayTest({.level = 40, .now = Noon(2026, 1, riverDay), .activities = {ActivityType::CrossRiver}}) {}

    std::string Words(UISortingOrder screen, const std::string &path) { return static_cast<gui::Text &>(Part(screen, path)).GetText(); }
    // A failed ASSERT_TRUE returns from this helper only, and the calling test carries on. The
    // extra 0.8 seconds give the window time to settle before it is tapped.
    void Await(UISortingOrder screen)
    {
        ASSERT_TRUE(WaitFor([&] { return Shows(screen); }));
        game.Pass(0.8);
    }
    // The avatars that have arrived at this round's place and have not fallen.
    int Arrived(UISortingOrder board, int round)
    {
        const auto &avatars = static_cast<gui::Component &>(Part(board, "Avatars"));
        // The rafts are numbered like the rounds, so round 2 looks at Com_Raft2.
        const Vec2 place = Part(board, Format("Com_Raft{0}", round)).Center();
        int arrived = 0;
        for(int i = 0; i < avatars.ChildCount(); ++i)
        {
            const auto &avatar = static_cast<gui::Component &>(avatars.ChildAt(i));
            // The comparison adds 1 or 0. An avatar counts when its centre is less than 200 units
            // from the raft's and its body is more than half opaque, which leaves out those that
            // have faded in a fall.
            arrived += (avatar.Center() - place).Length() < 200 && avatar.Find("Body")->Alpha() > 0.5f;
        }
        return arrived;
    }
    void TapAnywhere() { hand.Tap({540, 900}); }

    // From the start window through the matching and the guide to the board's play button.
    void Join(UISortingOrder start, UISortingOrder matching, UISortingOrder board, UISortingOrder rules)
    {
        const std::string set = board == JumpOverCaveUI_UIView ? "river" : "river-water";
        Await(start);
        hand.TakePicture(set + "-start");
        Press(start, "UICom.Btn_Start");
        Await(matching);
        TapAnywhere();
        EXPECT_FALSE(Shows(board)) << "not before all entrants are there";
        // The early tap above must do nothing. After these seconds the counter is full, and the
        // same tap opens the board.
        game.Pass(2.5);
        EXPECT_EQ(Words(matching, "Com_Match.Txt_PlayerNumber"), "100/100");
        hand.TakePicture(set + "-match");
        TapAnywhere();
        Await(board);
        // One tap moves the guide on by one step, and the third brings up the rules. IsUIOpened
        // has to hold all the while.
        for(int step = 1; step <= 3; ++step)
        {
            EXPECT_TRUE(River().IsUIOpened);
            hand.TakePicture(Format("{0}-guide-{1}", set, step));
            TapAnywhere();
        }
        Await(rules);
        hand.TakePicture(set + "-rules");
        TapAnywhere();
        game.Pass(0.5);
        EXPECT_TRUE(Part(board, "Btn_Play").OnScreen());
    }
    void JoinInTheCave()
    {
        ASSERT_TRUE(game.Start());
        Join(JumpOverCaveStartUI_UIView, JumpOverCaveStartTipUI_UIView, JumpOverCaveUI_UIView, JumpOverCaveTipUI_UIView);
    }
};

TEST_F(RiverScreens, SevenWinsCrossTheRiverAndTheShareIsPaidBeforeTheLastJump)
{
    JoinInTheCave();
    Press(JumpOverCaveUI_UIView, "Com_Raft2");
    EXPECT_TRUE(Part(JumpOverCaveUI_UIView, "Com_GuideTip").OnScreen());
    hand.TakePicture("river-board");
    ReturnHome();
    for(int round = 1; round < 7; ++round)
    {
        WinLevel(JumpOverCaveUI_UIView);
        EXPECT_EQ(River().ShownRoundIndex, round);
        // The condition on round limits the pictures to the second round: four of them, 0.95
        // seconds apart, follow the jump.
        for(int picture = 0; round == 2 && picture < 4; ++picture)
        {
            game.Pass(0.95);
            hand.TakePicture(Format("river-round-{0}", picture));
        }
        if(round == 2)
        {
            // The board draws fewer avatars than there are entrants: at most 11 less the round, so
            // 9 here, or all survivors if they are fewer.
            EXPECT_EQ(Arrived(JumpOverCaveUI_UIView, round), std::min(11 - round, Survivors())) << "only the eliminated fall";
        }
        EXPECT_TRUE(WaitFor([&] { return !Shows(JumpOverCaveUI_UIView); }));
        ReturnHome();
    }
    WinLevel(JumpOverCaveUI_UIView);
    // Read while the last jump is still to be shown, so the later comparison proves that the
    // result window adds nothing.
    const int paid = Coins();
    EXPECT_FALSE(River().ActivityCanShow()) << "settled already";
    Await(JumpOverCaveEndTipUI_UIView);
    game.Pass(2);
    hand.TakePicture("river-result");
    // sizeof counts the closing zero, so it is 25 for these 24 characters and also skips the space
    // before the number. The player is not among the others, hence the 1 added below: a pot of
    // 1500 shared with 2 others shows x500.
    const int others = int(ToInteger(Words(JumpOverCaveEndTipUI_UIView, "Txt_Tip").substr(sizeof "You share the prize with")));
    EXPECT_EQ(Words(JumpOverCaveEndTipUI_UIView, "Com_Reward.Txt_GoldCnt"), Format("x{0}", River().TotalGoldCnt / (others + 1)));
    TapAnywhere();
    EXPECT_EQ(Coins(), paid);
    EXPECT_TRUE(WaitFor([&] { return !River().IsUIOpened; }));
}

TEST_F(RiverScreens, KillsBeforeAndDuringTheJumpsLoseNoRoundAndTheShareIsPaidOnce)
{
    JoinInTheCave();
    ReturnHome();
    int coinsBefore = 0, share = 0;
    for(int round = 1; round <= 7; ++round)
    {
        player.EnterNextLevel();
        ClearLevel();
        ASSERT_TRUE(WaitFor([&] { return River().RoundIndex == round; }));
        // Survivors and share are noted before the kills, since after the seventh round the
        // entrants are gone and the pot can no longer be divided.
        const int survivors = Survivors();
        game.Pass(0.1);
        coinsBefore = Coins();
        share = River().TotalGoldCnt / survivors;

        ASSERT_TRUE(Restart()); // before the board has shown the round
        ReturnHome(JumpOverCaveUI_UIView);
        // The win is saved but not shown yet, so the board still starts from the previous round.
        EXPECT_EQ(Words(JumpOverCaveUI_UIView, "Txt_LevelsNumber"), Format("{0}/7", round - 1));
        game.Pass(0.8);

        ASSERT_TRUE(Restart()); // in the middle of the jump
        // A jump that was cut off counts as shown and is not played again. The survivors stay the
        // same, except after round 7, where the run is over and cleared.
        EXPECT_FALSE(River().UpdateRoundPopUp());
        EXPECT_EQ(Survivors(), round < 7 ? survivors : 0);
        ReturnHome();
    }
    EXPECT_GE(Coins(), coinsBefore + share); // the last win may fill a chest as well
    int payments = 0;
    // The coin total gives only a lower bound, so the exact amount and the number of payments come
    // from the event log, which holds one JSON object per line.
    std::ifstream events(saveFolder / "analytics.jsonl");
    for(std::string line; std::getline(events, line);)
        if(line.find("coin_get") != line.npos && line.find("过河活动") != line.npos)
        {
            ++payments;
            EXPECT_EQ(nlohmann::json::parse(line)["properties"]["change_amount"].get<int>(), share);
        }
    EXPECT_EQ(payments, 1);
    EXPECT_FALSE(River().ActivityCanShow());
}

TEST_F(RiverScreens, AKillInsideALevelIsAFallAndTheWaitOutlastsARestart)
{
    JoinInTheCave();
    ReturnHome();
    player.EnterNextLevel();
    ASSERT_TRUE(Restart());
    Await(JumpOverCaveUI_UIView);
    Press(JumpOverCaveUI_UIView, "Btn_Tip");
    // The run has ended with the fall, so the button leads to the start window and not to the
    // rules.
    Await(JumpOverCaveStartUI_UIView);
    EXPECT_FALSE(Shows(JumpOverCaveTipUI_UIView));

    ASSERT_TRUE(Restart());
    EXPECT_FALSE(River().IsOpened || River().CanStart());
    ASSERT_TRUE(RestartAt(game.device.utc + 1800));
    EXPECT_TRUE(River().CanStart());
}

TEST_F(RiverScreens, GivingUpEndsTheRunAndTheNextOneWaitsHalfAnHour)
{
    JoinInTheCave();
    ReturnHome();
    LoseLevel(JumpOverCaveUI_UIView);
    Await(JumpOverCaveStartUI_UIView);
    hand.TakePicture("river-waiting");
    EXPECT_FALSE(Part(JumpOverCaveStartUI_UIView, "UICom.Btn_Start").OnScreen());
    // The device clock jumps half an hour; the game time after it lets the open window notice and
    // bring its button back.
    game.device.Pass(1800);
    game.Pass(2.5);
    Press(JumpOverCaveStartUI_UIView, "UICom.Btn_Start");
    Await(JumpOverCaveStartTipUI_UIView);
    EXPECT_EQ(River().OpenedCount, 2);

    // The test began at noon, so a whole day crosses midnight while the matching window is open.
    game.device.Pass(86400);
    EXPECT_TRUE(WaitFor([&] { return !Shows(JumpOverCaveStartTipUI_UIView) && !River().IsOpened; })) << "midnight ends the run";
}

TEST_F(RiverScreens, TheWaterSetPlaysTheSameRun)
{
    ASSERT_TRUE(game.Start());
    ReturnHome();
    UIManager &screens = GameEntry::UIManager();
    screens.OpenUI(CrossRiverStartUI_UIView);
    Join(CrossRiverStartUI_UIView, CrossRiverStartTipUI_UIView, CrossRiverUI_UIView, CrossRiverTipUI_UIView);
    hand.TakePicture("river-water");
    // The level is completed while the board is closed, so opening it again plays the first jump.
    screens.CloseUI(CrossRiverUI_UIView);
    GameEntry::Event().FireNow(LevelCompleteEventArg{});
    screens.OpenUI(CrossRiverUI_UIView);
    game.Pass(5);
    EXPECT_EQ(Arrived(CrossRiverUI_UIView, 1), std::min(10, Survivors())) << "only the eliminated sink";
    screens.CloseUI(CrossRiverUI_UIView);
    // Six more completions make seven with the one above, and the board then leads to the result.
    for(int round = 1; round < 7; ++round)
        GameEntry::Event().FireNow(LevelCompleteEventArg{});
    screens.OpenUI(CrossRiverUI_UIView);
    Await(CrossRiverEndTipUI_UIView);
    TapAnywhere();
    EXPECT_TRUE(WaitFor([&] { return !River().IsUIOpened; }));
}
