/*
 * Plays the pass through its real windows, with taps and key presses, from the button on the home
 * screen to the settlement and the next season. The fixture's helpers wait until a window shows
 * and input is free, since a tap during an animation would be lost or land elsewhere. Tests
 * compare the coins with sums from the reward table, and most settlements finish in
 * ExpectCleanSeason, which checks that nothing of January is left in February. The pictures taken
 * on the way are for looking at and decide no result.
 */
#include "frame/ui/UISortingOrder.h"
#include "tests/activities/battle_pass/PassTest.h"
#include "tests/support/TestMaps.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassActivityUI.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemCom.h"

using namespace GuiActivityBattlePass;
using enum PassSide;

namespace
{
struct PassScreens : PassTest
{
    using PassTest::PassTest;

    // The track has to be on screen, because the result of Shows is used without a check.
    UI_BattlePassActivityUI &Track() { return static_cast<UI_BattlePassActivityUI &>(*Shows(track)->GetRootGcom()); }

    // Waits until the screen shows and takes taps.
    bool Ready(UISortingOrder screen, const std::string &picture = "")
    {
        const bool ready = WaitFor([&] { return Shows(screen) && !gui::InputLock::Held(); }, 90);
        game.Pass(0.6);
        if(!picture.empty())
            hand.TakePicture(picture);
        return ready;
    }
    // Taps up to 30 times, half a second apart, for windows that need several taps. It stops as
    // soon as the window is gone, so that no further tap falls on what lies below.
    bool TapThrough(UISortingOrder screen)
    {
        for(int taps = 0; taps < 30 && Shows(screen); ++taps)
        {
            hand.Tap({540, 1500});
            game.Pass(0.5);
        }
        return !Shows(screen);
    }
    UI_BattlePassBlockCom &Cell(int level, PassSide side)
    {
        // Row 0 is the header, so level 4 is row 5. The list is scrolled and given a moment first,
        // so that the row is in view when RowAt asks for it.
        gui::List &list = Track().m_List_BattlePass;
        list.SetOffset({0, list.PlaceOf(level + 1).y - 300});
        game.Pass(0.1);
        auto &row = static_cast<UI_BattlePassListItemCom &>(*list.RowAt(level + 1));
        return side == Free ? row.m_Com_LeftBubble : row.m_Com_RightBubble;
    }
    // Searches depth first for a component whose ActType is on the page BattlePass. One that is
    // not on screen is passed over, though its children are still searched. Null if nothing fits.
    static gui::Object *FindButton(gui::Component &parent)
    {
        if(const gui::Controller *kind = parent.FindController("ActType"); kind && kind->PageName() == "BattlePass" && parent.OnScreen())
            return &parent;
        for(int i = 0; i < parent.ChildCount(); ++i)
            if(auto *child = dynamic_cast<gui::Component *>(&parent.ChildAt(i)))
                if(gui::Object *button = FindButton(*child))
                    return button;
        return nullptr;
    }
    // A failed ASSERT leaves only this method, so a test wraps the call in ASSERT_NO_FATAL_FAILURE
    // to end as well.
    void TapHomeButton()
    {
        ASSERT_TRUE(WaitFor([&] { return FindButton(*Shows(home)->GetRootGcom()) && !gui::InputLock::Held(); }));
        game.Pass(0.5);
        hand.Tap(*FindButton(*Shows(home)->GetRootGcom()));
    }
    // Opens the track as a player who has seen the guide and then won these keys.
    void OpenTrackWith(int keys)
    {
        Pass().UpdateTipPropted(true);
        Pass().AddProgress(keys);
        Pass().PopWindow(); // keeps the pop-up queue from opening it first
        TapHomeButton();
        ASSERT_TRUE(Shows(track));
    }
    void ExpectCleanSeason()
    {
        ASSERT_TRUE(WaitFor([&] { return Pass().ActivityCanOpen(); }));
        // An end after February 27th tells the new season from the old one. At chest 1 without
        // keys just the free prize of level 0 is open, and a maximum of 5 lives instead of 8 shows
        // that the old pass no longer counts.
        const auto &season = Pass().Data();
        EXPECT_GT(double(season.finishTime), Noon(2026, 2, 27));
        EXPECT_EQ(season.CurrentChestID, 1);
        EXPECT_EQ(season.CurrentProgress + season.CurTotalCoinCnt, 0);
        EXPECT_EQ(Pass().GetCanClaimCnt(), 1);
        EXPECT_FALSE(Pass().HasBuyVip());
        EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hpMax, 5);
        ReturnHome();                                                       // follows the hand to the new season's track
        for(int wins = 0; wins < 3 && !season.BattlePassTipPropted; ++wins) // it waits for a return without other windows
            WinLevel();
        EXPECT_TRUE(season.BattlePassTipPropted);
    }
};

// Starts at level 9, where the pass is still locked and the next win opens it.
struct NewToThePass : PassScreens
{
    NewToThePass() : PassScreens(9)
    {
        UseTestMaps(GameEntry::ConfigManager().files); // the stars of other maps open a chest when the lesson is due
    }
};
}

TEST_F(NewToThePass, PlaysASeasonWithoutPremium)
{
    // The locked button leads to a window that names the level.
    EXPECT_FALSE(Pass().ActivityCanOpen());
    ASSERT_NO_FATAL_FAILURE(TapHomeButton());
    constexpr auto start = UISortingOrder::BattlePassStartUI_UIView;
    ASSERT_TRUE(Ready(start, "pass-locked"));
    Press(start, "btn_Lock");
    ASSERT_TRUE(WaitFor([&] { return !Shows(start); }));
    ASSERT_NO_FATAL_FAILURE(WinLevel(track));
    EXPECT_EQ(Pass().Data().CurrentProgress, 0) << "the unlocking win earns no key";

    // The guide
    int coins = Coins();
    ASSERT_TRUE(WaitFor([&] { return Track().m_GuideCell.OnScreen(); }, 30));
    ASSERT_TRUE(Ready(track, "pass-guide-reward"));
    // The first tap claims and the second finds the reward taken, so the coins may grow by one
    // prize only.
    hand.Tap(Track().m_GuideCell);
    hand.Tap(Track().m_GuideCell);
    game.Pass(0.3);
    hand.TakePicture("pass-claim");
    EXPECT_FALSE(Track().m_bubbleTip.Visible()) << "the second tap shows a tip below the guide's mask";
    game.Pass(1.5);
    EXPECT_EQ(Coins() - coins, CoinsOfLevels(0, 0, Free));
    hand.TakePicture("pass-guide-bar");
    // The bar step goes on with a plain tap and opens the rules. The locked step leads to the
    // offer, and closing that without buying completes the tour.
    hand.Tap({540, 1500});
    game.Pass(0.6);
    ASSERT_TRUE(Ready(rules, "pass-rules"));
    ASSERT_TRUE(TapThrough(rules));
    hand.TakePicture("pass-guide-locked");
    hand.Tap(Track().m_GuideCell);
    ASSERT_TRUE(Ready(buy, "pass-buy"));
    Press(buy, "btn_Close");
    ASSERT_TRUE(WaitFor([&] { return Pass().Data().BattlePassTipPropted; }));
    Press(track, "CloseBtn");
    game.Pass(2);

    // A win completes a level, and the track opens by itself.
    Pass().AddProgress(KeysToReach(2) - 1);
    // The player stands one key short of level 2, so the keys of this win carry him over.
    ASSERT_NO_FATAL_FAILURE(WinLevel(track));
    ASSERT_TRUE(Ready(track));
    EXPECT_EQ(Pass().Data().CurrentChestID, 2);
    hand.Tap(Cell(1, Vip));
    game.Pass(0.4);
    EXPECT_TRUE(Track().m_bubbleTip.Visible());
    hand.TakePicture("pass-track");

    // The season ends under the open track. The vault is not paid.
    const int last = Pass().GetFinalRewardRowIndex();
    Pass().AddProgress(KeysToReach(last) + 100);
    // The guide has already claimed level 0, so the sum starts at 1. It leaves out the vault,
    // although the 100 keys past the last level went there.
    coins = Coins() + CoinsOfLevels(1, last - 1, Free);
    SkipTo(Noon(2026, 2, 1));
    ASSERT_TRUE(Ready(end, "pass-end"));
    EXPECT_FALSE(Shows(track));
    // Two taps without a pause: the second must not skip the unclaimed rewards that follow the end
    // window.
    hand.Tap({540, 200});
    hand.Tap({540, 200});
    ASSERT_TRUE(Ready(unclaimed, "pass-unclaimed"));
    ASSERT_TRUE(TapThrough(unclaimed));
    EXPECT_EQ(Coins(), coins);
    ExpectCleanSeason();
}

TEST_F(PassScreens, PlaysASeasonWithPremium)
{
    ASSERT_NO_FATAL_FAILURE(OpenTrackWith(KeysToReach(5) + 3));
    game.Pass(4);
    hand.TakePicture("pass-rolling");
    ASSERT_TRUE(Ready(track));
    int coins = Coins();
    Press(track, "Btn_Activate");
    ASSERT_TRUE(Ready(buy));
    // Pressed twice before the window closes. The sums below hold only if the first premium prize
    // is paid once.
    Press(buy, "btn_Buy");
    Press(buy, "btn_Buy");
    ASSERT_TRUE(WaitFor([&] { return !Shows(buy); }));
    // coins is still the balance from before the purchase, while Coins() already includes the
    // prize. The counter has to catch up within the three seconds that follow.
    const auto &counter = static_cast<gui::Text &>(Part(UISortingOrder::MainMenu_UIView, "Btn_PlayerGold.Text_Cnt"));
    EXPECT_EQ(counter.GetText(), ToText(coins)) << "the first premium prize is shown before it is counted";
    game.Pass(3);
    EXPECT_EQ(counter.GetText(), ToText(Coins()));
    EXPECT_EQ(GameEntry::DataManager().PlayerHpData.hp, 8);
    hand.Tap(Cell(2, Vip));
    game.Pass(1.5);
    EXPECT_EQ(Coins() - coins, CoinsOfLevels(0, 0, Vip) + CoinsOfLevels(2, 2, Vip));
    hand.TakePicture("pass-premium");
    // A tap on a cell that is still ahead opens a bubble with its reward, and a tap elsewhere
    // closes it.
    hand.Tap(Cell(30, Vip));
    game.Pass(0.4);
    EXPECT_TRUE(Track().Find("RewardBubble"));
    hand.TakePicture("pass-vault-ahead");
    hand.Tap({540, 250});
    EXPECT_FALSE(Track().Find("RewardBubble"));
    // Back to the top, where the header row holds the button. With the pass owned, it opens a
    // different window from the offer.
    Track().m_List_BattlePass.SetOffset({0, 0});
    game.Pass(0.1);
    hand.Tap(*Track().m_List_BattlePass.RowAt(0)->Find("ldr_Btn_Vip"));
    ASSERT_TRUE(Ready(owned, "pass-owned"));
    Press(owned, "btn_Continue");
    game.Pass(0.5);
    Press(track, "CloseBtn");
    game.Pass(1);

    const int last = Pass().GetFinalRewardRowIndex();
    // KeysToReach takes off the keys already in the bar, so the vault gets exactly two fillings,
    // 100 coins, and 4 keys stay in the bar.
    ASSERT_NO_FATAL_FAILURE(OpenTrackWith(KeysToReach(last) + 2 * Pass().GetMaxCntByID(last) + 4));
    ASSERT_TRUE(Ready(track, "pass-vault"));
    EXPECT_EQ(Track().m_PB_ProgressBarVip.Value(), 4);

    // A card pack is opened on the home screen.
    hand.Tap(Cell(8, Free));
    ASSERT_TRUE(WaitFor([&] { return Shows(UISortingOrder::CardDrewUI_UIView) && !Shows(track); }));
    ASSERT_TRUE(TapThrough(UISortingOrder::CardDrewUI_UIView));

    // The season ends while the game is closed.
    coins = Coins() + 100 + CoinsOfLevels(0, last - 1, Free) + CoinsOfLevels(1, last - 1, Vip) - CoinsOfLevels(2, 2, Vip);
    // In the sum above, Vip starts at 1 because the purchase paid level 0, and 2 Vip is taken off
    // because it was claimed by hand. The free prize of level 8 was claimed too but is not taken
    // off, so it must hold no coins.
    ASSERT_TRUE(RestartAt(Noon(2026, 2, 3)));
    ASSERT_TRUE(Ready(end));
    Press(end, "btn_Continue");
    ASSERT_TRUE(Ready(chest, "pass-chest"));
    ASSERT_TRUE(TapThrough(chest));
    ASSERT_TRUE(Ready(unclaimed));
    ASSERT_TRUE(TapThrough(unclaimed));
    EXPECT_EQ(Coins(), coins);
    ExpectCleanSeason();
}

TEST_F(PassScreens, ASeasonThatEndsDuringTheAnimationLeavesInputAlive)
{
    ASSERT_NO_FATAL_FAILURE(OpenTrackWith(KeysToReach(6)));
    game.Pass(3);
    SkipTo(Noon(2026, 2, 1));
    // Ready also demands that the input lock is released, so a lock left behind by the interrupted
    // animation fails here.
    ASSERT_TRUE(Ready(end));
    Press(end, "btn_Close");
    ASSERT_TRUE(Ready(unclaimed));
    ASSERT_TRUE(TapThrough(unclaimed));
    ExpectCleanSeason();
}

TEST_F(PassScreens, ASeasonThatEndsInsideALevelIsSettledAtHome)
{
    ReturnHome(track);
    ReturnHome();
    Pass().PurchaseBattlePassVip();
    Pass().AddProgress(KeysToReach(3));
    player.EnterNextLevel();
    SkipTo(Noon(2026, 2, 1));
    game.Pass(1);
    EXPECT_FALSE(Shows(end));
    ClearLevel();
    ReturnHome(end);
    ASSERT_TRUE(Ready(end));
    // Levels 0 to 2 are passed. The purchase paid 0 Vip, and 0 Free is taken off if it was claimed
    // on the track before. The sum is made with the end window open, so it also expects that
    // nothing has been paid up to this moment.
    const int due =
        Coins() + CoinsOfLevels(0, 2, Free) + CoinsOfLevels(1, 2, Vip) - (Pass().IsTaken(0, Free) ? CoinsOfLevels(0, 0, Free) : 0);
    Press(end, "btn_Continue");
    ASSERT_TRUE(Ready(unclaimed)) << "an empty vault has no chest";
    ASSERT_TRUE(TapThrough(unclaimed));
    EXPECT_EQ(Coins(), due);
    ExpectCleanSeason();
}

TEST_F(PassScreens, TheTourEndsOnlyThroughItsStepsAndOutlivesEveryInterruption)
{
    Pass().UpdateTipPropted(true);
    ASSERT_TRUE(RestartAt(Noon(2026, 2, 3))); // each season explains itself anew
    // The page of the guide is the step it shows: reward, bar or locked, and off when there is
    // none.
    const auto step = [&] { return Track().m_Guide.PageName(); };
    // Takes at most three steps towards the goal; "end" is no page but the flag that the tour is
    // done. A turn waits for a step to show, leaves the bar by Escape and the others by a tap on
    // the guide's cell, then waits until the page changes. The last wait decides the result.
    const auto walkTo = [&](const std::string &goal) {
        const auto arrived = [&] { return goal == "end" ? Pass().Data().BattlePassTipPropted : step() == goal; };
        for(int taken = 0; taken < 3 && WaitFor([&] { return step() != "off" || arrived(); }) && !arrived(); ++taken)
        {
            const std::string now = step();
            now == "bar" ? hand.Press(Key::Escape) : hand.Tap(Track().m_GuideCell);
            game.Pass(1);
            // A step may have opened the rules or the offer, which has to close before the tour
            // can go on.
            if(Shows(rules) || Shows(buy))
                hand.Press(Key::Escape);
            WaitFor([&] { return step() != now; });
        }
        return WaitFor(arrived);
    };
    for(const std::string interrupted : {"reward", "bar", "locked"})
    {
        ReturnHome(track);
        game.Pass(0.5);
        // The press comes before the first step shows and must not close the track, which walkTo
        // needs open.
        Press(track, "CloseBtn"); // the list still rolls
        ASSERT_TRUE(walkTo(interrupted)) << interrupted;
        for(const auto &[width, height] : {std::pair{960, 540}, {300, 960}, {160, 160}, {540, 960}})
        {
            game.app.stage.SetScreen(width, height);
            game.Pass(0.1);
            // Escape is the way forward at the bar, so only the other two steps are tried against
            // it. There the guide's cell must still cover the real one after the change of size: a
            // touch at the centre of the left or right bubble has to reach it. Row 1 is level 0.
            if(interrupted != "bar")
            {
                auto &row = static_cast<UI_BattlePassListItemCom &>(*Track().m_List_BattlePass.RowAt(1));
                const gui::Object &cell = interrupted == "reward" ? row.m_Com_LeftBubble : row.m_Com_RightBubble;
                EXPECT_TRUE(gui::Stage::Current().Reaches(cell.Center(), Track().m_GuideCell)) << width;
                hand.Press(Key::Escape);
                Press(track, "CloseBtn");
            }
            game.Pass(0.5);
            EXPECT_EQ(step(), interrupted) << width;
        }
        // The flag is set at the end of the tour, so a restart in the middle has to begin it
        // again.
        ASSERT_TRUE(Restart());
        EXPECT_FALSE(Pass().Data().BattlePassTipPropted);
    }

    server.reset(); // no connection
    // Keys far beyond the last level must not keep the tour from reaching its end.
    Pass().AddProgress(1'000'000);
    ReturnHome(track);
    ASSERT_TRUE(walkTo("end"));
    // Escape did not close the track during the steps, but it must do so once the tour is done.
    hand.Press(Key::Escape);
    EXPECT_TRUE(WaitFor([&] { return !Shows(track); }));
}

TEST_F(PassScreens, ASeasonThatEndsDuringTheTourIsSettled)
{
    ReturnHome(track);
    // Waits for the guide's cell, so that the season ends in the middle of a step.
    ASSERT_TRUE(WaitFor([&] { return Track().m_GuideCell.OnScreen(); }, 30));
    SkipTo(Noon(2026, 2, 1));
    ASSERT_TRUE(Ready(end));
    EXPECT_FALSE(Shows(track));
}

TEST_F(PassScreens, EverySkinHasItsArt)
{
    Pass().UpdateTipPropted(true);
    for(int season = 1; season <= 5; ++season)
    {
        // The class is changed in the record itself, before a window opens, so five skins can be
        // seen within one season.
        Pass().Data().activityClass = season;
        GameEntry::UIManager().OpenUI(track);
        game.Pass(0.6);
        EXPECT_TRUE(Track().m_TitleCom.Content()) << season;
        hand.TakePicture(Format("pass-skin-{0}", season));
        // No pass is owned here, so the header's button leads to the offer.
        hand.Tap(*Track().m_List_BattlePass.RowAt(0)->Find("ldr_Btn_Vip"));
        EXPECT_TRUE(Shows(buy)) << season;
        GameEntry::UIManager().CloseUI(buy);
        GameEntry::UIManager().OpenUI(rules);
        game.Pass(0.6);
        hand.TakePicture(Format("pass-rules-{0}", season));
        GameEntry::UIManager().CloseUI(rules);
        GameEntry::UIManager().CloseUI(track);

        constexpr auto start = UISortingOrder::BattlePassStartUI_UIView;
        GameEntry::UIManager().OpenUI(start);
        game.Pass(0.6);
        EXPECT_TRUE(static_cast<gui::Loader &>(Part(start, "load_Decoration_1")).Content()) << season;
        hand.TakePicture(season == 4 ? "pass-start" : Format("pass-start-{0}", season));
        GameEntry::UIManager().CloseUI(start);
    }
}
