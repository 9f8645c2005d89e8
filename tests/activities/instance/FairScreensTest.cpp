/*
 * Plays a ticketed map event through its windows and checks what the player sees, pays and earns.
 * The helpers wait for a window, press its parts and read the analytics file, and the tests
 * compare the screen with the activity's own data. The usual path is start window, map, level
 * window, level, chest and back to the map, so Choose needs the map to be showing and StartLevel
 * needs the level window that Choose leaves open. Clock jumps carry a running game past the end of
 * a season.
 */
#include "data/tables/InstanceLevel.h"
#include "engine/gui/List.h"
#include "engine/gui/Text.h"
#include "game/play/Level.h"
#include "tests/activities/instance/FairTest.h"
#include "tools/play/HomeCheats.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include <fstream>
#include <nlohmann/json.hpp>

namespace
{
struct FairScreens : FairTest
{
    using FairTest::FairTest;

    // Waits until the screen shows and takes taps.
    void Await(UISortingOrder screen, const std::string &picture = "")
    {
        // Throws instead of using an assertion, because a fatal assertion would return only from
        // this helper and the test would go on pressing parts of a window that is not there.
        if(!WaitFor([&] { return Shows(screen) && !Shows(ChangeSceneUI_UIView) && !gui::InputLock::Held(); }, 60))
            throw std::runtime_error(Format("Screen {0} did not appear: {1}", int(screen), hand.TakePicture("standstill")));
        game.Pass(0.6);
        if(!picture.empty())
            hand.TakePicture("instance-" + picture);
    }
    // Stops after 60 taps, or 60 x 0.4 = 24 of game time, without reporting it, so callers follow
    // it with an Await or an assertion. If the screen is already gone, nothing is tapped.
    void TapThrough(UISortingOrder screen, StopAt stopAt = {})
    {
        for(int taps = 0; taps < 60 && Shows(screen) && !(stopAt && Shows(*stopAt)); ++taps)
        {
            hand.Tap({540, 1500});
            game.Pass(0.4);
        }
    }
    std::string PlayText() { return static_cast<gui::Text &>(Part(map, "Btn_Play.Text_TicketsCount")).GetText(); }
    // Later matches overwrite earlier ones, so the newest report wins. If the event was never
    // reported the result is null and its fields equal no expected text. Each line has to be a
    // complete JSON document, since parse throws otherwise.
    nlohmann::json LastReport(const std::string &event)
    {
        nlohmann::json properties;
        std::ifstream file(saveFolder / "analytics.jsonl");
        for(std::string line; std::getline(file, line);)
            if(const auto report = nlohmann::json::parse(line); report["name"] == event)
                properties = report["properties"];
        return properties;
    }

    void OpenMapWithoutGuide()
    {
        // Marks the guide as done before the start button is pressed; otherwise the rules screen
        // and the guide would come between the start window and the map.
        Fair().SetHasGuide(true);
        Await(start);
        Press(start, "ActInsStartUI.Btn_Start");
        Await(map);
    }
    // Needs enough tickets for the current level: with too few, Btn_Play opens the tickets window
    // instead and the wait for the level window throws.
    void Choose(bool hard)
    {
        Press(map, "Btn_Play");
        Await(choice);
        Press(choice, hard ? "Com.Btn_Hard" : "Com.Btn_Normal");
    }
    void StartLevel()
    {
        // Two presses in a row must still count as a single start: the newcomer test finds one try
        // afterwards, not two.
        Press(choice, "Com.Btn_Start");
        Press(choice, "Com.Btn_Start");
        ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && !Shows(ChangeSceneUI_UIView); }));
    }
    void AskToLeave()
    {
        Press(GameStageUI_UIView, "PauseBtn");
        Await(PauseUIWin_UIView);
        Press(PauseUIWin_UIView, "PauseCom.Btn_Quit");
        Await(leave, "leave");
    }
};

struct NewToTheFair : FairScreens
{
    NewToTheFair() : FairScreens(30) {}
};
}

TEST_F(NewToTheFair, SeesThePreviewIsGuidedLeavesALevelAndEarnsTickets)
{
    Fair().SelectOpenUI();
    Await(start, "preview");
    Press(start, "ActInsStartUI.Btn_Close");
    WinLevel(start);
    EXPECT_EQ(Tickets(), 4) << "the unlocking win earns nothing";
    EXPECT_EQ(Fair().GetTicketsAtStake(0), 1) << "but the next one will";
    Await(start, "start");
    Press(start, "ActInsStartUI.Btn_Start");
    Await(rules, "rules");
    TapThrough(rules);
    hand.TakePicture("instance-clouds");
    Await(map, "guide");
    EXPECT_EQ(LastReport("newinstance_in")["dungeon_reason"], "弹窗进入");
    EXPECT_FALSE(Part(map, "Btn_Test").OnScreen());
    Press(map, "Btn_Play");
    Await(choice, "level-guide");
    Press(choice, "Com.Btn_Hard");
    Await(choice, "level");
    ASSERT_NO_FATAL_FAILURE(StartLevel());
    EXPECT_EQ(Levels().Entry().row, Fair().CurLvlInfo().DifficultLevelID);
    EXPECT_EQ(Fair().GetTryTimes(1), 1);

    AskToLeave();
    hand.Tap({540, 1700});
    game.Pass(0.5);
    Press(leave, "PauseCom.Btn_Stay");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick() && !Shows(leave); }));
    AskToLeave();
    Press(leave, "PauseCom.Btn_QuitConfirm");
    Await(map);
    // Leaving returns no tickets: the 4 held went at the start of the level, and a second attempt
    // costs 5.
    EXPECT_EQ(PlayText(), "0/5");
    EXPECT_EQ(LastReport("newinstance_end")["dungeon_theme"], LastReport("newinstance_start")["dungeon_theme"]);

    // Four tickets are one short of 5, so Btn_Play leads to the tickets window. The win that
    // follows earns the one at stake, 4 + 1 = 5, and the button reads 5/5.
    Fair().AddTickets(4);
    Skip(1300);
    Press(map, "Btn_Play");
    Await(tickets, "tickets");
    Press(tickets, "Com.Btn_GoToLevel");
    Await(GainUI_UIView);
    WinLevel(map);
    Await(map);
    EXPECT_EQ(PlayText(), "5/5");
    EXPECT_EQ(LastReport("newinstance_in")["dungeon_reason"], "自动进入");
}

TEST_F(FairScreens, APlayerFinishesTheMapAndTheNextSeasonStartsClean)
{
    Fair().AddTickets(200);
    OpenMapWithoutGuide();
    int due = Coins();
    for(int level = 1; level <= 12; ++level)
    {
        const bool hard = level % 2 == 0;
        due += CoinsOf(level, hard);
        Choose(hard);
        ASSERT_NO_FATAL_FAILURE(StartLevel());
        if(level == 1)
            Win();
        else
            ClearLevel();
        for(int frame = 0; level == 2 && frame < 3; ++frame)
        {
            WaitFor([&] { return Fair().GetUIState(level).DecoShowed; }, 60);
            game.Pass(0.45);
            hand.TakePicture(Format("instance-decorating-{0}", frame));
        }
        Await(chest);
        if(level == 3) // its chest holds a card pack
        {
            TapThrough(chest, CardDrewUI_UIView);
            ASSERT_TRUE(Shows(CardDrewUI_UIView));
        }
        TapThrough(chest);
        if(level == 2)
        {
            ASSERT_TRUE(WaitFor([&] { return Fair().CurrentShowingLevel() > level; }));
            game.Pass(0.15);
            EXPECT_TRUE(Fair().GetUIState(level + 1).CloudOpened) << "the clouds part while the map moves";
            game.Pass(0.35);
            hand.TakePicture("instance-parting");
            // Samples the moving map three times, 0.4 apart. Offsets of 900, 800 and 705 would
            // pass: the first step is over 50, and steps of 100 and 95 differ by less than 20.
            float offsets[3];
            for(float &offset : offsets)
            {
                game.Pass(0.4);
                offset = static_cast<gui::List &>(Part(map, "GList_Cloud")).Offset().y;
            }
            EXPECT_LT(offsets[1], offsets[0] - 50);
            EXPECT_NEAR(offsets[0] - offsets[1], offsets[1] - offsets[2], 20) << "the map moves at an even speed";
        }
        if(level == 3)
        {
            Await(survey);
            for(const char *star : {"StarCom1.Star5", "StarCom1.Star2", "StarCom2.Star4"})
                Press(survey, std::string("ActInsFeedbackUI.") + star);
            Press(survey, "ActInsFeedbackUI.InputCom1.InputText");
            // Types 203 characters. The 200th, é, takes two bytes in UTF-8, so a limit of 200
            // counted in bytes would cut it in half.
            hand.Type(std::string(199, 'a') + "éxyz");
            Await(survey, "survey");
            Press(survey, "ActInsFeedbackUI.PlayBtn");
            Await(thanks, "thanks");
            Press(thanks, "ActInsThanksUI.PlayBtn");
        }
        if(level == 12)
        {
            Await(end, "end");
            Press(end, "ActInsEndUI.Btn_Done");
        }
        Await(map, level == 2 ? "map" : level == 12 ? "complete" : "");
        ASSERT_EQ(Coins(), due) << level;
        // Rows run against the level order: after level 2 is won the current level is 3 and its
        // row is 12 - 3 = 9, which should be centred at 960.
        if(level > 1 && level < 10) // the others lie near an end of the map
            EXPECT_NEAR(static_cast<gui::List &>(Part(map, "GList_Cloud")).RowAt(12 - Fair().CurrentLevel())->Center().y, 960, 1) << level;
    }
    nlohmann::json answers = LastReport("newinstance_rute");
    EXPECT_EQ(nlohmann::json::array({answers["score_like"], answers["score_hard"], answers["if_submit"]}).dump(), "[2,4,true]");
    EXPECT_EQ(answers["change_to"], std::string(199, 'a') + "é") << "remarks end after 200 characters";
    EXPECT_EQ(PlayText(), "-/-");
    EXPECT_EQ(Fair().InstanceTickets(0), 0);
    EXPECT_FALSE(Fair().Face().ready);
    Press(map, "Btn_Home");
    // The leading :: is needed because FairTest brings in an enumerator that is also called
    // MainMenu_UIView and would hide the class.
    const HomePage &homePage = GameEntry::UIManager().GetShowingUI<::MainMenu_UIView>()->Middle();
    EXPECT_EQ(homePage.page.m_Main.m_Play.PageName(), "rests") << "already while the map fades away";
    ReturnHome();

    ASSERT_TRUE(RestartAt(Noon(2026, 1, 27)));
    ReturnHome(start);
    EXPECT_EQ(std::tuple(Fair().CurGroupID(), Fair().LevelPassed(), Tickets(), Fair().HasGuide()), std::tuple(2, 0, 4, false));
    EXPECT_TRUE(Fair().Data().UIStateInfoDic.empty());
    EXPECT_FALSE(Fair().HasLateReward());
    Await(start);
    EXPECT_FALSE(Part(start, "ActInsStartUI.Btn_Close").OnScreen()) << "only the preview has an X";
    Press(start, "ActInsStartUI.Btn_Start");
    Await(rules);
    EXPECT_FALSE(Part(map, "Btn_Home").OnScreen()) << "each season explains its map anew";
    ReturnHome(); // through both guides
}

TEST_F(FairScreens, ALevelWonAfterTheNextSeasonBeganPaysItsOwnChestOnly)
{
    OpenMapWithoutGuide();
    // Worked out before the clock jumps, because CoinsOf looks up level 1 through the fair, which
    // moves on to another map with the next season.
    const int due = Coins() + CoinsOf(1, true);
    Choose(true);
    ASSERT_NO_FATAL_FAILURE(StartLevel());
    SkipTo(Noon(2026, 1, 27));
    ASSERT_TRUE(WaitFor([&] { return Fair().CurGroupID() == 2; }));
    ClearLevel();
    ReturnHome(start);
    EXPECT_EQ(Coins(), due);
    EXPECT_EQ(Fair().LevelPassed(), 0);
}

TEST_F(FairScreens, DraggingMovesAllLayersTogether)
{
    OpenMapWithoutGuide();
    const auto top = [&](const char *list) { return static_cast<gui::List &>(Part(map, list)).Content().Y(); };
    const float before = top("GList_Cloud");
    for(const float distance : {-700.f, 700.f}) // beyond the lower end, then up the map
    {
        hand.Drag({540, 900}, {540, 900 + distance});
        for(const char *list : {"GList_Main", "GList_Road", "GList_Grass"})
            EXPECT_EQ(top(list), top("GList_Cloud")) << list;
        game.Pass(1);
    }
    EXPECT_GT(top("GList_Cloud"), before + 500);
}

TEST_F(FairScreens, ASeasonThatEndsUnderTheLevelWindowTakesNoTickets)
{
    OpenMapWithoutGuide();
    Choose(false);
    // The first season ends on January 12th, so the level window now belongs to a fair that is
    // over. Pressing start has to close it without a charge.
    SkipTo(Noon(2026, 1, 13));
    Press(choice, "Com.Btn_Start");
    ASSERT_TRUE(WaitFor([&] { return !Shows(choice); }));
    Await(map);
    EXPECT_EQ(Tickets(), 4);
    Press(map, "Btn_Play");
    EXPECT_TRUE(WaitFor([&] { return !Shows(map) && !gui::InputLock::Held(); }));
}

TEST_F(FairScreens, ALevelThatCannotBeBuiltCostsNoTickets)
{
    OpenMapWithoutGuide();
    // The table is handed out as const, hence the cast. The index has to be spoiled before the
    // level is started, and the map itself still opens normally.
    const_cast<InstanceLevel &>(GameEntry::ConfigManager().InstanceLevelDic[Fair().CurLvlInfo().NormalLevelID]).mapDataIndex = 99999;
    Choose(false);
    // Pressed directly because StartLevel would wait for a playable level that never comes.
    Press(choice, "Com.Btn_Start");
    ASSERT_TRUE(WaitFor([&] { return !Shows(choice); }));
    Await(map);
    EXPECT_EQ(PlayText(), "4/4");
    EXPECT_EQ(std::tuple(Tickets(), Fair().GetTryTimes(1)), std::tuple(4, 0));
}

TEST_F(FairScreens, ADeveloperPassesALevelWithAButton)
{
    const HomeCheats cheats(game.app);
    OpenMapWithoutGuide();
    Press(map, "Btn_Test");
    Await(chest);
    EXPECT_EQ(Fair().CurrentLevel(), 2);
}

TEST_F(FairScreens, TheFairsOwnFailureWindowShowsTheTicketsContinuesAndGivesUp)
{
    OpenMapWithoutGuide();
    Skip(90'000); // the standing gift is offered from the second day
    Choose(false);
    ASSERT_NO_FATAL_FAILURE(StartLevel());
    GameEntry::DataManager().AddProp(RewardCounts{{RewardType::GoldCnt, 5000}}, "test");
    // The level brings up the general failure window, which is closed and replaced by the fair's
    // own with the same failure type. A paid continue makes the level playable again, so it can
    // fail a second time.
    const auto failAndPress = [&](FailedType failure, const std::string &button) {
        Levels().GetLevel()->Fail(failure);
        Await(LevelFailedUIWin_UIView);
        GameEntry::UIManager().CloseUI(LevelFailedUIWin_UIView);
        GameEntry::UIManager().OpenUI(ActInsLevelFailedUIWin_UIView, failure);
        game.Pass(2);
        Await(ActInsLevelFailedUIWin_UIView, "failed");
        EXPECT_EQ(Part(ActInsLevelFailedUIWin_UIView, "LevelFailedCom.Com_Box").OnScreen(), failure == FailedType::out_of_space);
        Press(ActInsLevelFailedUIWin_UIView, "LevelFailedCom.Com_LevelFailed." + button);
    };
    const int coins = Coins();
    failAndPress(FailedType::out_of_time, "Btn_Pay");
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_LT(Coins(), coins);
    EXPECT_EQ(LastReport("coin_consume")["change_reason"], "超时复活-大副本");
    failAndPress(FailedType::out_of_space, "btn_GiveUp");
    Await(map);
    EXPECT_EQ(PlayText(), "0/5");
}
