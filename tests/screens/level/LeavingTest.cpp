#include "activities/core/LevelHosts.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/InstanceLevel.h"
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PlayTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/GuiGameStage/UI_WinStreakTipUI.h"
#include "ui/screens/level/StreakQuestions.h"
#include <fstream>
#include <nlohmann/json.hpp>

using enum GameMode;

namespace
{
// The activities with levels of their own. They record their calls.
struct Hosts
{
    struct Calendar : StandInActivity, DailyHost
    {
        explicit Calendar(std::string &told) : told(told) {}
        // Days are remembered by day of the month alone, so the tests must keep to dates whose day
        // numbers differ.
        bool IsWatchAd(const DateTime &day) const override { return watched.contains(day.day); }
        void SetWatchAd(const DateTime &day) override { watched.insert(day.day); }
        void DailyGameVictory(const DateTime &day) override { told += Format("won {0}, ", day.day); }
        void OpenCalendar() override { told += "calendar"; }
        std::string &told;
        std::set<int> watched;
    };
    struct Cellar : StandInActivity, DungeonHost
    {
        explicit Cellar(std::string &told) : told(told) {}
        Season GetSeason() const override { return season; }
        // Index 1, which Begin opens, becomes id 2; the reports are expected to carry that 2 as
        // chal_id and inst_id.
        int GetLevelIdByIndex(int index) const override { return index + 1; }
        int GetRecoreCurentIndex() const override { return passed; }
        void PassedLevel() override
        {
            // The count goes up before it is written, so the first pass reads "passed 2". The
            // event follows, and a listener that asks for the current index already gets the new
            // one.
            told += Format("passed {0}, ", ++passed);
            GameEntry::Event().FireNow(DungeonLevelCompleteEventArg{season.costHeart});
        }
        bool OpenPlayPopUI(int index) override
        {
            // The closing "? " is a signal: JourneyTest looks for it at the end of `told` to learn
            // that another try was offered. Nothing is opened here, so the test has to answer in
            // the player's place.
            told += Format("again {0}? ", index);
            return true;
        }
        void OpenDungeonUI() override { told += "dungeon"; }
        std::string &told;
        Season season = {.dungeonName = "Barn", .lookType = 3, .isTimeOver = false};
        int passed = 1;
    };
    struct Fair : StandInActivity, InstanceHost
    {
        explicit Fair(std::string &told) : told(told) {}
        // The tickets and the activity id come back in newinstance_end as tickets_use 20 and
        // dungeon_theme "7".
        Try GetCurrentTry() const override { return {.activityId = "7", .difficulty = 1, .tickets = 20}; }
        void PassLevel() override { told += "passed, "; }
        void PopWindow() override { told += "map"; }
        std::string &told;
    };

    struct Streaks : StandInActivity, StreakTowerRole, StreakRankRole
    {
        bool LosesClimbOnLeaving() const override { return atStake; }
        bool LosesStreakOnLeaving() const override { return atStake; }
        int GetClimbLevel() const override { return climbLevel; }
        int GetWinStreakCount() const override { return winStreakCount; }
        int GetStreakRank() const override { return rank; }
        bool atStake = false;
        // Three different figures, so that a report which mixes them up fails.
        int climbLevel = 4, winStreakCount = 2, rank = 9;
    };
    struct Hunt : StandInActivity
    {
        // The type and the permission to show are what the window before a level needs to display
        // its DoubleCom part.
        ActivityType GetActivityType() const override { return ActivityType::TreasureHunting; }
        bool ActivityCanShow() const override { return true; }
    };
    struct Shop : StandInActivity, Seller
    {
        explicit Shop(LevelOffer offer) : offer(std::move(offer)) {}
        std::optional<LevelOffer> GetLevelOffer() const override { return offer; }
        LevelOffer offer;
    };

    // Stands before the three activities that hold a reference to it, so it is destroyed after
    // them.
    std::string told;
    Streaks streaks;
    Calendar calendar{told};
    Cellar cellar{told};
    Fair fair{told};
};

// Replaces the window that asks about the streaks, and keeps its data for the test.
struct StreakQuestion final : ScreenOf<GuiGameStage::UI_WinStreakTipUI>
{
    // Takes a copy, callbacks included, which a test can read and call as it likes.
    void OnOpen(const StreakLeaveUIData &given) { data = given; }
    StreakLeaveUIData data;
};

// Into a level of each mode and out again, by the buttons that the player has.
struct WaysOutTest : PlayTest, Trackable
{
    // `before` is the window whose PlayBtn starts a normal level. It also comes up after a normal
    // level is given up.
    static constexpr UISortingOrder failed = UISortingOrder::LevelFailedUIWin_UIView, before = UISortingOrder::GainUI_UIView,
                                    pause = UISortingOrder::PauseUIWin_UIView, home = UISortingOrder::MainMenu_UIView,
                                    lives = UISortingOrder::PurchaseLivesUIWin_UIView, curtain = UISortingOrder::ChangeSceneUI_UIView;

    WaysOutTest() : PlayTest({.level = 11, .services = "ads=yes store=yes"}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        game.Pass(1); // the loading screen fades
        GameEntry::Event().Subscribe<LevelGiveUpEventArg>(*this, &WaysOutTest::OnGiveUp);
    }
    // Drops the streak figures to zero as soon as the level is given up. A report that still holds
    // 4, 2 and 9 was therefore filled in earlier.
    void OnGiveUp()
    {
        ++givenUp;
        hosts.streaks.climbLevel = hosts.streaks.winStreakCount = hosts.streaks.rank = 0;
    }

    static DataManager &Data() { return GameEntry::DataManager(); }
    static int Lives() { return Data().PlayerHpData.hp; }
    // Each event is expected to cost a life, and the loop ends when none is left. Call it after
    // Begin, which fills the lives up again.
    static void UseUpLives()
    {
        while(Lives())
            GameEntry::Event().FireNow(LevelStartEventArg{daily, true});
    }
    bool IsCovered() { return Shows(curtain) || Shows(UISortingOrder::DungeonChangeSceneUI_UIView); }
    // The level may accept clicks while a curtain still hides it, so both curtains must be gone
    // too.
    bool Runs() { return Levels().CanPropClick() && !IsCovered(); }
    // The menu alone proves little: it may still be behind a curtain, or the level may not have
    // been let go yet.
    bool IsHome() { return Shows(home) && !IsCovered() && !Levels().GetLevel(); }

    // Clears what an earlier round left behind, then opens the level and waits until it can be
    // played. The clearing comes first because opening already costs a life and writes a start
    // event.
    void Begin(GameMode mode)
    {
        Data().PlayerHpData.RefillHpToFull();
        hosts.told.clear();
        givenUp = 0;
        // Called to move past the old lines, so that the next call returns what this level adds.
        Reports();
        switch(mode)
        {
        case normal:
            Levels().OpenGame(false, 0, 0, 0, 0);
            break;
        case daily:
            // Today by the game's clock, which the expectations take to be 10 January 2026: "won
            // 10" and level_date 2026-1-10.
            Levels().OpenDailyGame(TimeComponent::Now(), false);
            break;
        case dungeon:
            // Index 1 equals the `passed` that Cellar starts with, so this is the level to be
            // passed next. A test that raises `passed` turns it into an old one.
            Levels().OpenDungeonGame(1, false);
            break;
        case instance:
            Levels().OpenInstanceGame(3, 101, false);
        }
        ASSERT_TRUE(WaitFor([&] { return Runs(); }));
    }
    void Clear()
    {
        // Works by repetition: each call takes blocks away until the level declares itself over.
        // Daily levels need the argument to be true.
        while(!Levels().GetLevel()->isGameOver)
            Levels().GetLevel()->MagnetBlock(Levels().GetCurentGameMode() == daily);
    }
    void Fail(FailedType why)
    {
        // Running out of space is played out on the board, while the other reasons are handed
        // straight to the level.
        if(why == FailedType::out_of_space)
            Lose();
        else
            Levels().GetLevel()->Fail(why);
        ASSERT_TRUE(WaitFor([&] { return Shows(failed); }));
        // Time for the window to settle before a button in it is pressed.
        game.Pass(1.6);
    }
    void PressInFailed(const std::string &button) { Press(failed, "LevelFailedCom.Com_LevelFailed." + button); }
    // Goes as far as the second page of the pause window, where the player confirms or stays.
    // Nothing has been decided yet when this returns.
    void AskToLeave()
    {
        Press(UISortingOrder::GameStageUI_UIView, "PauseBtn");
        game.Pass(0.5);
        Press(pause, "PauseCom.Btn_Quit");
        game.Pass(0.7);
    }
    void ConfirmLeaving()
    {
        // In instance mode the confirming button sits in a window of its own, under the same path.
        Press(Levels().GetCurentGameMode() == instance ? UISortingOrder::ActInsPauseUIWin_UIView : pause, "PauseCom.Btn_QuitConfirm");
    }

    // The names of the events reported since the last call. `last` keeps the properties of each.
    std::string Reports()
    {
        static const std::set<std::string> ofLevels = {"level_start",    "level_end",    "daily_start",     "daily_end",
                                                       "instance_start", "instance_end", "newinstance_end", "ads_request"};
        std::ifstream file(game.data / "analytics.jsonl");
        std::string names;
        int number = 0;
        for(std::string line; std::getline(file, line);)
        {
            if(++number <= linesRead)
                continue;
            const auto event = nlohmann::json::parse(line);
            const std::string name = event["name"];
            // Stored for every event, also those that the returned string leaves out, such as
            // coin_consume. A later event of the same name replaces the earlier one, so `last`
            // holds the newest.
            const nlohmann::json &says = last[name] = event["properties"];
            // The detail is the end reason, or else the place of the ad, as in "level_end:quit".
            // An event with neither appears by its bare name.
            if(const std::string detail = says.value("end_reason", says.value("ad_positon", "")); ofLevels.contains(name))
                names += (names.empty() ? "" : " ") + name + (detail.empty() ? "" : ":" + detail);
        }
        linesRead = number;
        return names;
    }
    // Compares just the keys named in `expected`; others in the event are ignored. It looks at
    // `last`, so Reports must have run since the event was written.
    void ExpectSaid(const std::string &event, const char *expected)
    {
        const auto values = nlohmann::json::parse(expected);
        for(const auto &[key, value] : values.items())
            EXPECT_EQ(last[event][key], value) << event << ": " << key;
    }

    Hosts hosts;
    std::map<std::string, nlohmann::json> last;
    int givenUp = 0, linesRead = 0;
};

// Retry is the choice on the leaving page that starts over instead of going home.
enum class Way
{
    Win,
    GiveUp,
    Quit,
    Retry
};
// `livesLost` is counted from a full five at the end of the journey. `reports` and `told` must
// match to the letter, order included.
struct Journey
{
    GameMode mode;
    Way way;
    int livesLost, givenUp;
    const char *reports, *told;
};
// GoogleTest finds this by its name and prints the reports for a case instead of its raw bytes.
void PrintTo(const Journey &journey, std::ostream *out) { *out << journey.reports; }

struct JourneyTest : WaysOutTest, testing::WithParamInterface<Journey>
{
};
}

// Declines every offer of another try on the way, so each case ends at home.
TEST_P(JourneyTest, EndsAtHomeAndIsCountedOnce)
{
    const auto &[mode, way, livesLost, givenUpOnce, reports, told] = GetParam();
    Begin(mode);
    // Opening a level takes one of the five lives, except in instance mode. A win gives it back,
    // which is why the winning rows lose none.
    EXPECT_EQ(Lives(), mode == instance ? 5 : 4);
    switch(way)
    {
    case Way::Win:
        Clear();
        // The other modes go home by themselves after a win. A normal level stops at its success
        // window, which the test closes before it ends the game.
        if(mode != normal)
            break;
        ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::LevelSuccessUIWin_UIView); }));
        GameEntry::UIManager().CloseUI(UISortingOrder::LevelSuccessUIWin_UIView);
        Levels().CloseGame();
        break;
    case Way::GiveUp:
        Fail(FailedType::out_of_time);
        PressInFailed("btn_GiveUp");
        break;
    case Way::Quit:
        AskToLeave();
        ConfirmLeaving();
        break;
    // The table has no such row for instance mode, whose leaving page is in another window than
    // `pause`.
    case Way::Retry:
        AskToLeave();
        Press(pause, mode == dungeon ? "PauseCom.Btn_Continue" : "PauseCom.Btn_Stay");
        if(mode != daily)
            break;
        // A daily retry starts a new level at once, which takes a second life. Closing it writes
        // no end event, hence "daily_start daily_start" and two lives lost.
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Runs(); }));
        EXPECT_TRUE(Levels().Entry().entryType);
        Levels().CloseGame();
    }
    game.Pass(1);
    // A normal level that was given up or retried offers the next try in this window; closing it
    // is the refusal.
    if(Shows(before))
        Press(before, "GainUICom.CloseBtn");
    if(hosts.told.ends_with("? "))
    {
        EXPECT_FALSE(Levels().CanPropClick()) << "it has ended, although it is still seen";
        Levels().LeaveGame(true);
        Levels().LeaveGame(true); // a second tap
    }
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    game.Pass(0.2);
    EXPECT_EQ(Lives(), 5 - livesLost);
    EXPECT_EQ(givenUp, givenUpOnce);
    EXPECT_EQ(Reports(), reports);
    EXPECT_EQ(hosts.told, told);
    EXPECT_EQ(Data().LevelData.levelIndex, mode == normal && way == Way::Win ? 12 : 11);
    for(const UISortingOrder screen : {pause, failed, before, UISortingOrder::GameStageUI_UIView})
        EXPECT_FALSE(Shows(screen)) << int(screen);
}

// The same lack of time is reported as out_of_time in normal mode and as out_of_space in the
// others. Dungeon and instance levels report a second end, quit, when the player then gives up.
// The instance rows begin with the end because `ofLevels` lists no start event for that mode.
static const Journey journeys[] = {
    {normal, Way::Win, 0, 0, "level_start level_end:success", ""},
    {normal, Way::GiveUp, 1, 1, "level_start level_end:out_of_time", ""},
    {normal, Way::Quit, 1, 1, "level_start level_end:quit", ""},
    {normal, Way::Retry, 1, 1, "level_start level_end:retry", ""},
    {daily, Way::Win, 0, 0, "daily_start daily_end:success", "won 10, calendar"},
    {daily, Way::GiveUp, 1, 0, "daily_start daily_end:out_of_space", "calendar"},
    {daily, Way::Quit, 1, 0, "daily_start daily_end:quit", "calendar"},
    {daily, Way::Retry, 2, 0, "daily_start daily_start", "calendar"},
    {dungeon, Way::Win, 0, 0, "instance_start instance_end:success", "passed 2, dungeon"},
    {dungeon, Way::GiveUp, 1, 0, "instance_start instance_end:out_of_space instance_end:quit", "again 1? dungeon"},
    {dungeon, Way::Quit, 1, 0, "instance_start instance_end:quit", "dungeon"},
    {dungeon, Way::Retry, 1, 0, "instance_start instance_end:quit", "again 1? dungeon"},
    {instance, Way::Win, 0, 0, "newinstance_end:success", "passed, map"},
    {instance, Way::GiveUp, 0, 0, "newinstance_end:out_of_space newinstance_end:quit", "map"},
    {instance, Way::Quit, 0, 0, "newinstance_end:quit", "map"},
};
INSTANTIATE_TEST_SUITE_P(Modes, JourneyTest, testing::ValuesIn(journeys));

// One level per mode fails four times and is bought back each time, then is left by the pause
// window. The level must survive all four with its counters intact.
TEST_F(WaysOutTest, EveryFailureGoesOnInEveryMode)
{
    const struct
    {
        FailedType type;
        const char *button, *reason;
        int price;
    } failures[] = {{FailedType::out_of_time, "Btn_Pay", "超时复活", 100},
                    {FailedType::out_of_space, "Btn_Pay", "超格复活", 150},
                    {FailedType::BombExplode, "UndoBtn", "炸弹复活", Data().GameConfigData.RevertPropCost},
                    {FailedType::lock_shelf, "Btn_Pay", "破碎木板复活", 200}};
    PlayerGameData &wallet = Data().PlayerGameData;
    // The fixed prices make 450 a mode and 1800 for the four, which leaves 800 a mode for
    // RevertPropCost.
    wallet.AddGold(5000);
    // With no reverts in stock, the bomb's UndoBtn has to be paid in coins.
    wallet.RevertCnt = 0;
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeBombRevived, true);
    for(const auto &[mode, suffix] : {std::pair(normal, ""), {daily, ""}, {dungeon, "-副本"}, {instance, "-大副本"}})
    {
        Begin(mode);
        for(const auto &[type, button, reason, price] : failures)
        {
            SCOPED_TRACE(std::string(reason) + suffix);
            const int coins = wallet.GoldCnt;
            Fail(type);
            if(type == FailedType::out_of_time)
                hand.TakePicture(Format("failed-mode-{0}", mode));
            if(type == FailedType::BombExplode && mode == dungeon)
                hand.TakePicture("failed-bomb-video");
            PressInFailed(button);
            ASSERT_TRUE(WaitFor([&] { return Runs() && !Shows(failed); }));
            game.Pass(1.5);
            // Called for its effect on `last`, where coin_consume is looked up below.
            Reports();
            EXPECT_EQ(coins - wallet.GoldCnt, price);
            EXPECT_EQ(last["coin_consume"]["change_reason"], std::string(reason) + suffix);
        }
        // Buying a level back costs coins but no further life, and the activities hear nothing
        // because the level has not ended.
        EXPECT_EQ(Lives(), mode == instance ? 5 : 4);
        EXPECT_EQ(hosts.told, "");
        AskToLeave();
        hand.TakePicture(Format("leave-mode-{0}", mode));
        ConfirmLeaving();
        ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
        // Brings the end event into `last`; after the final mode no Begin follows that would do
        // so.
        Reports();
    }
    // The four revivals appear as 3 for time and 1 for space. The streak figures are those from
    // before OnGiveUp set them to zero, so the report must be filled in before the event is
    // handled.
    ExpectSaid("level_end", R"({"level_type":"1","if_pass":false,"add_time_num":3,"add_space_num":1,"streakclimb_level":4,
                                "streakrank_level":2,"streakrank_rank":9,"table_level":"LevelInfo1","pass_star":0})");
    ExpectSaid("daily_start", R"({"level_date":"2026-1-10","level_type":"2","if_restart":false,"if_superlive":false})");
    ExpectSaid("daily_end", R"({"level_date":"2026-1-10","level_type":"2","add_time_num":3,"add_space_num":1})");
    // lives_start is 4 because the life for this level was taken from the full five before the
    // report.
    ExpectSaid("instance_start", R"({"chal_id":2,"inst_id":2,"if_passed":false,"lives_start":4,"inst_theme":"Barn"})");
    ExpectSaid("instance_end", R"({"chal_id":2,"inst_id":2,"map_index":38,"use_frozen":0,"if_prop":true})");
    // Taken from the table, so a change of the level's time there does not break the test.
    EXPECT_EQ(last["instance_end"]["limit_duration"], GameEntry::ConfigManager().InstanceLevelDic[302].gameTime);
    ExpectSaid("newinstance_end", R"({"dungeon_level":3,"dungeon_type":"困难","tickets_use":20,"dungeon_theme":"7","use_onemore1":0})");
}

// A second failure that arrives while the window is closing must bring it up again, with working
// buttons, and not be swallowed.
TEST_F(WaysOutTest, AHelpThatDoesNotHelpAsksAgain)
{
    Data().PlayerGameData.AddGold(1000);
    Begin(normal);
    Fail(FailedType::out_of_time);
    PressInFailed("Btn_Pay");
    game.Pass(0.05);
    Levels().GetLevel()->Fail(FailedType::lock_shelf); // while the window is still on its way out
    game.Pass(3);
    ASSERT_TRUE(Shows(failed));
    PressInFailed("btn_GiveUp");
    EXPECT_TRUE(WaitFor([&] { return Shows(before) && !Shows(failed); }));
}

TEST_F(WaysOutTest, AWinTellsOfItsMilestonesOnce)
{
    for(const auto &[level, milestone, share] : {std::tuple(9, "levelpass_009", true), {10, "level_10", false}, {11, "", false}})
    {
        Data().LevelData.SetLevelIndex(level);
        Begin(normal);
        // Comes after Begin, so that events of the level before cannot pass for this one's.
        last.clear();
        Clear();
        ASSERT_TRUE(WaitFor([&] {
            Reports();
            return last.contains("level_end");
        }));
        EXPECT_EQ(last["level_end"]["level_id"], ToText(level));
        EXPECT_EQ(last.contains("passlv_75per"), share) << level;
        EXPECT_EQ(last.contains("levelpass_010"), level == 10);
        // An empty name stands for no milestone: level 11 must not produce a levelpass_011.
        EXPECT_TRUE(*milestone ? last.contains(milestone) : !last.contains("levelpass_011")) << level;
        GameEntry::UIManager().ClearAll();
    }
}

TEST_F(WaysOutTest, ADayThatHasPassedCostsOneVideo)
{
    const auto open = [&](int day) {
        Data().PlayerHpData.RefillHpToFull();
        EXPECT_TRUE(Levels().OpenDailyGame({.year = 2026, .month = 1, .day = day}, false));
        // The level opened before may still be running at this moment, and waiting for Runs alone
        // could be satisfied by it. The curtain shows that the change has begun.
        EXPECT_TRUE(WaitFor([&] { return Shows(curtain); }));
        EXPECT_TRUE(WaitFor([&] { return Runs(); }));
        return Reports();
    };
    EXPECT_EQ(open(10), "daily_start");
    EXPECT_EQ(open(9), "ads_request:开启每日 daily_start");
    // The video for day 9 was noted in Calendar::watched by the call before, so none is asked for
    // now.
    EXPECT_EQ(open(9), "daily_start");
    Data().PlayerGameData.SetDailyNoAd(true);
    // Day 8 has never been watched, so it is the setting that spares the video here.
    EXPECT_EQ(open(8), "daily_start");
}

TEST_F(WaysOutTest, AnAdFollowsALevelWhereItsActivityAllowsIt)
{
    Data().LevelData.SetLevelIndex(30);
    for(const auto &[mode, showAD, placement] : {std::tuple(normal, true, "结算"),
                                                 {daily, true, "每日结算"},
                                                 {dungeon, true, "副本结算"},
                                                 {dungeon, false, ""},
                                                 {instance, true, "大副本结算"}})
    {
        // Affects the dungeon alone; its second row turns the ad off and expects no request at
        // all.
        hosts.cellar.season.showAD = showAD;
        game.device.Pass(2 * TimeComponent::day);
        Begin(mode);
        Reports();
        Levels().LeaveGame(false);
        ASSERT_TRUE(WaitFor([&] { return IsHome(); }, 60));
        game.device.Pass(TimeComponent::hour);
        // Asks for the ad once more by hand, an hour after coming home. The whole round may still
        // show no more than one request.
        Levels().StartLevelInterstitialAd();
        EXPECT_EQ(Reports(), *placement ? std::string("ads_request:") + placement : "") << "and no second one";
    }
}

TEST_F(WaysOutTest, ADungeonLevelThatWasPassedBringsNothingAndOneThatIsOverAsksNothing)
{
    // Five are passed already, so winning index 1 again must not call PassedLevel. Without the
    // event that it fires the life stays spent: 4 at the end, against 5 after a first win.
    hosts.cellar.passed = 5;
    Begin(dungeon);
    Clear();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::DungeonChangeSceneUI_UIView); }));
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    EXPECT_EQ(hosts.told, "dungeon");
    EXPECT_EQ(Lives(), 4);

    hosts.cellar.season.costHeart = false;
    Begin(dungeon);
    // Set while the level is running, so it opens in a live season and fails in a finished one.
    // Then no other try is offered, and with costHeart off no life was taken.
    hosts.cellar.season.isTimeOver = true;
    Fail(FailedType::out_of_time);
    PressInFailed("btn_GiveUp");
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    EXPECT_EQ(hosts.told, "dungeon");
    EXPECT_EQ(Lives(), 5);
}

// The co_return makes this a coroutine, so it can serve as the curtain's closeAction.
static Task<> OpenInstanceLevel()
{
    GameEntry::GameController().OpenInstanceGame(3, 101, false);
    co_return;
}

TEST_F(WaysOutTest, AnInstanceLevelOpensBehindItsCallersCurtain)
{
    ChangeSceneUIPram pram;
    pram.IsActIns = true;
    pram.closeAction = OpenInstanceLevel;
    GameEntry::UIManager().OpenUI(curtain, pram);
    // Runs also requires the curtain to be gone, so the level must lift one that it did not open
    // itself.
    ASSERT_TRUE(WaitFor([&] { return Runs(); }));
    EXPECT_EQ(Levels().GetCurentGameMode(), instance);
    EXPECT_FALSE(Shows(home));
}

TEST_F(WaysOutTest, ALevelThatIsNotThereCostsNothing)
{
    Begin(normal);
    // 2027 is not a leap year, so this date does not exist. The call refuses it and leaves the
    // running level alone.
    EXPECT_FALSE(Levels().OpenDailyGame({.year = 2027, .month = 2, .day = 29}, false));
    EXPECT_TRUE(Runs());
    // Here the running level is left first, so the player lands at home. The one life lost and the
    // one give-up belong to that normal level.
    Levels().OpenDungeonGame(9999, false);
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    EXPECT_FALSE(Shows(UISortingOrder::GameStageUI_UIView));
    EXPECT_EQ(Lives(), 4);
    EXPECT_EQ(givenUp, 1) << "the one before it";
}

TEST_F(WaysOutTest, ARetryWaitsForALife)
{
    Data().PlayerGameData.AddGold(1000);
    for(const GameMode mode : {daily, normal})
    {
        Begin(mode);
        // Must follow Begin, which needs a life to open the level and refills them all.
        UseUpLives();
        AskToLeave();
        Press(pause, "PauseCom.Btn_Stay");
        game.Pass(1);
        if(mode == normal)
            Press(before, "GainUICom.PlayBtn");
        game.Pass(1);
        EXPECT_FALSE(Runs());
        Press(lives, "PurchaseLivesCom.Btn_Refill");
        game.Pass(1.5);
        // The window from which the retry was asked is still there under the shop for lives, and
        // the player presses its button again: `before` in normal mode, `pause` in daily.
        EXPECT_EQ(bool(Shows(before)), mode == normal);
        mode == normal ? Press(before, "GainUICom.PlayBtn") : Press(pause, "PauseCom.Btn_Stay");
        game.Pass(1);
        ASSERT_TRUE(WaitFor([&] { return Runs(); }));
        EXPECT_EQ(Levels().GetCurentGameMode(), mode);
        // The refill gives five and the new try takes one.
        EXPECT_EQ(Lives(), 4);
        EXPECT_EQ(givenUp, mode == normal);
    }
}

TEST_F(WaysOutTest, TheFailureWindowDoesNotPromiseThatAStreakIsSafe)
{
    hosts.streaks.atStake = true;
    // With endless lives no heart is at risk, so the streak is what the window has to name.
    Data().PlayerHpData.AddInfiniteTime(3600);
    Begin(normal);
    Fail(FailedType::out_of_time);
    const auto &losses = static_cast<gui::Component &>(Part(failed, "LevelFailedCom.Com_LevelFailed.Com_FailedUIInfo"));
    EXPECT_EQ(losses.FindController("loseRes")->PageName(), "streak");
}

TEST_F(WaysOutTest, NothingIsLostUntilTheQuestionAboutTheStreaksIsAnswered)
{
    const Screen<StreakQuestion> standIn(UISortingOrder::StreakLeaveUI_UIView); // replaces the real screen
    // Needs the question to be on screen. The answers are copied before the window closes, since
    // its data goes with it, and can then be called late or twice.
    const auto asked = [] {
        const StreakLeaveUIData answers = GameEntry::UIManager().GetShowingUI<StreakQuestion>()->data;
        GameEntry::UIManager().CloseUI(UISortingOrder::StreakLeaveUI_UIView);
        return answers;
    };
    hosts.streaks.atStake = true;
    Data().PlayerGameData.AddGold(1000);
    const int coins = Data().PlayerGameData.GoldCnt;
    Begin(normal);
    Fail(FailedType::out_of_time);
    PressInFailed("btn_GiveUp");
    ASSERT_FALSE(Shows(failed));
    const StreakLeaveUIData afterFailure = asked();
    afterFailure.PlayOnCallback();
    afterFailure.PlayOnCallback(); // a second tap
    game.Pass(1);
    afterFailure.GiveUpCallback(); // too late
    EXPECT_TRUE(Runs());
    // The first answer counts: two taps on playing on cost 100 once, and giving up afterwards has
    // no effect.
    EXPECT_EQ(Data().PlayerGameData.GoldCnt, coins - 100);

    AskToLeave();
    Press(pause, "PauseCom.Btn_QuitConfirm");
    ASSERT_FALSE(Shows(pause));
    // Closing the question without calling an answer means staying, so the level goes on and
    // nothing is given up.
    asked(); // and stays
    EXPECT_TRUE(Runs());
    EXPECT_EQ(givenUp, 0);

    Press(UISortingOrder::GameStageUI_UIView, "PauseBtn");
    game.Pass(0.5);
    EXPECT_EQ(Part(pause, "PauseCom.Btn_Quit").Alpha(), 1) << "the first page is whole again";
    Press(pause, "PauseCom.Btn_Quit");
    game.Pass(0.5);
    // Staying on this page means starting over, which also ends the climb, so the same question
    // appears.
    Press(pause, "PauseCom.Btn_Stay");
    asked().LeaveCallback();
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    EXPECT_EQ(givenUp, 1);
}

TEST_F(WaysOutTest, ALevelGivenUpWhileItsCountersSlideInNeverStarts)
{
    // Opened directly, because Begin would wait until the level runs and miss the moment this test
    // is about.
    Levels().OpenGame(false, 0, 0, 0, 0);
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GameStageUI_UIView); }));
    ASSERT_FALSE(Runs());
    Levels().GiveUp();
    EXPECT_FALSE(WaitFor([&] { return Runs(); }, 3));
}

TEST_F(WaysOutTest, OffersOfActivitiesComeAndGoBesideALostLevel)
{
    Begin(normal);
    const std::int64_t now = TimeComponent::Ts();
    // Made in another order than shown: the cards come as pig, starter, gift, at rows 0, 1 and 2.
    // All exist before the level fails, since the window is filled then.
    const Hosts::Shop gift({.kind = FailedBoxType::Time, .title = "Gift", .purchaseId = 101, .discount = 30, .endTime = now + 9000});
    const Hosts::Shop pig({.kind = FailedBoxType::Pig, .title = "Piggy bank", .purchaseId = 21, .discount = 40, .coins = 1250});
    const Hosts::Shop starter(
        {.kind = FailedBoxType::NewPlayer, .title = "Starter", .purchaseId = 24, .discount = 60, .endTime = now + 60});
    Fail(FailedType::out_of_time);
    auto &cards = dynamic_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_BoxList"));
    auto &dots = dynamic_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_Bottom"));
    ASSERT_EQ(cards.Count(), 3);
    hand.TakePicture("offer-pig");
    // Read as a whole, because Reports would hide a repeated event: `last` keeps one of each name.
    std::ifstream file(game.data / "analytics.jsonl");
    const std::string reports{std::istreambuf_iterator<char>(file), {}}, first = "失败结算小猪";
    ASSERT_NE(reports.find(first), std::string::npos);
    EXPECT_EQ(reports.find(first), reports.rfind(first)) << "an offer is reported once";

    hand.Tap(*dots.RowAt(2));
    game.Pass(1);
    hand.TakePicture("offer-gift");
    hand.Tap(*cards.RowAt(2)->Find("Buy_Btn"));
    // Gives a check that finds the card afresh at each poll. The starter ends 60 seconds after
    // `now`, within the 70 allowed below; the pig has no end time and stays for sale.
    const auto isOver = [&](int card) { return [&cards, card] { return !cards.RowAt(card)->Find("Buy_Btn")->Touchable(); }; };
    EXPECT_TRUE(WaitFor(isOver(2))) << "one gift is enough";
    EXPECT_TRUE(WaitFor(isOver(1), 70)) << "the starter's has run out";
    game.Pass(1);
    EXPECT_FALSE(isOver(0)());
    EXPECT_NEAR(cards.RowAt(2)->Center().x, cards.Center().x, 1) << "the card under the finger stays";
}

TEST_F(WaysOutTest, BoostersAreBoughtChosenAndPaidWhenTheLevelStarts)
{
    PlayerGameData &wallet = Data().PlayerGameData;
    // Sets the level before the window is opened anew, as its boosters depend on it.
    const auto open = [&](int level) {
        Data().LevelData.SetLevelIndex(level);
        GameEntry::UIManager().CloseUI(before);
        GameEntry::UIManager().OpenUI(before);
        game.Pass(1);
    };
    // Starts the level from the window and returns the states of the magnet and of the extra tile,
    // in that order.
    const auto play = [&] {
        Press(before, "GainUICom.PlayBtn");
        game.Pass(1);
        EXPECT_TRUE(WaitFor([&] { return Runs(); }));
        // The streak of 3 put in the settings must not reach the level.
        EXPECT_EQ(Levels().Entry().winStreakCount, 0);
        return std::pair(Levels().Entry().magnetPropState, Levels().Entry().expandEliminateBarPropState);
    };
    wallet.AutoClearCnt = wallet.PreAddOneTileCnt = 2;
    wallet.AddDoubleBuffTime(600);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::WinStreakCount, 3); // as in old saves
    open(13);
    hand.TakePicture("before-locked");
    EXPECT_FALSE(Part(before, "GainUICom.DoubleCom").Visible()) << "nobody digs for treasures";
    Press(before, "GainUICom.TipBtn");
    game.Pass(1);
    hand.Tap(Part(UISortingOrder::WinStreakTipUI_UIView, "WinStreakTipCom"));
    game.Pass(1);
    Press(before, "GainUICom.MagnetSelector");
    Press(before, "GainUICom.TimeSelector"); // still locked
    // The magnet was chosen and counts; the tap on the locked selector changed nothing. The stock
    // falls from 2 to 1 when the level starts, not when the booster is chosen.
    EXPECT_EQ(play(), std::pair(1, 0));
    EXPECT_EQ(wallet.AutoClearCnt, 1);

    AskToLeave();
    Press(pause, "PauseCom.Btn_Stay");
    game.Pass(1);
    EXPECT_EQ(play(), std::pair(1, 0)) << "the choice holds for the next try";
    EXPECT_EQ(wallet.AutoClearCnt, 0);

    const Hosts::Hunt hunt;
    wallet.AddClockTime(600);
    open(20);
    hand.TakePicture("before-prize");
    EXPECT_TRUE(Part(before, "GainUICom.DoubleCom").Visible());
    // The two tries above used up the magnets, so choosing one leads to the shop.
    Press(before, "GainUICom.MagnetSelector");
    ASSERT_TRUE(Shows(UISortingOrder::PurchasePropUIWin_UIView));
    GameEntry::UIManager().CloseUI(UISortingOrder::PurchasePropUIWin_UIView);
    // The shop was closed without buying. The test hands over the props and sends the events that
    // make the window count them and select the magnet.
    wallet.AddProp(PropType::PreMagnet, 3);
    GameEntry::Event().FireNow(UpdateGainCountdownEventArg{});
    GameEntry::Event().FireNow(UpdateGainSelectEventArg{PropType::PreMagnet});
    Press(before, "GainUICom.TimeSelector"); // a free one cannot be left behind
    // State 1 is a booster taken from stock, state 2 one that is free for a time. That is why
    // PreAddOneTileCnt remains at 2.
    EXPECT_EQ(play(), std::pair(1, 2));
    EXPECT_EQ(wallet.PreAddOneTileCnt, 2);
    EXPECT_TRUE(Levels().GetDisposableLevelRewardInfo(0, true));
    Fail(FailedType::out_of_time);
    hand.TakePicture("failed-prize");
    PressInFailed("btn_GiveUp");
    game.Pass(1);
    play();
    EXPECT_FALSE(Levels().GetDisposableLevelRewardInfo(0, true)) << "only the first try has one";
}

TEST_F(WaysOutTest, AWonDailyLevelIsReportedAfterItsCelebration)
{
    Begin(daily);
    Clear();
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::GameWinEffUI_UIView); }, 60));
    // This reads the start event, so the call at home returns only what was written after the
    // celebration began.
    EXPECT_EQ(Reports(), "daily_start");
    ASSERT_TRUE(WaitFor([&] { return IsHome(); }));
    EXPECT_EQ(Reports(), "daily_end:success");
}
