/*
 * Turns the prize wheel by touch and checks that disc, wallet and counter agree. LetWin fixes the
 * prize first, and Spin then follows one turn from the button to the closed prize window. The win
 * is kept off the home page's counter until the prize is shown, so Spin reads the counter before
 * and during the turn. Other tests jump over midnight, close the window during a video, or start
 * with a wrong number of prizes.
 */
#include "activities/wheel/ActivityTurnTable.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/Activity_TurnTableInfo.h"
#include "engine/base/Log.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/LiveGame.h"
#include "tests/support/PlayTest.h"
#include <cmath>

struct WheelTest : PlayTest
{
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, wheel = UISortingOrder::ActivityTurnTableUI_UIView,
                                    prize = UISortingOrder::TurnTableGetRewardUI_UIView;

    explicit WheelTest(const std::string &services = "ads=yes") : PlayTest({.level = 9, .services = services}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        game.Pass(1);
        GameEntry::UIManager().OpenUI(wheel);
        game.Pass(1);
    }

    static ActivityTurnTable &Wheel() { return GameEntry::DataManager().Get<ActivityTurnTable>(); }
    static void LetWin(int slot)
    {
        // The comparison gives 1 for the wanted slot and 0 for the rest, so the draw has a single
        // outcome. The rows are handed out as const, hence the cast; the change stays in the
        // tables until it is overwritten.
        for(const Activity_TurnTableInfo *row : Wheel().TurnTableGroup())
            const_cast<Activity_TurnTableInfo *>(row)->Probability = row->IconIndex == slot;
    }
    std::string TextOf(UISortingOrder screen, const std::string &path) { return dynamic_cast<gui::Text &>(Part(screen, path)).GetText(); }
    // The disc makes whole turns before it stops. The remainder is where it really stands.
    float Angle() { return std::fmod(Part(wheel, "ActivityTurnTableWin.Com_TurnTable").Rotation(), 360.f); }

    void Spin()
    {
        const int spins = Wheel().TryCnt();
        const float before = Angle();
        // Kept as text so that the same label can be compared while the disc is turning.
        const std::string coins = TextOf(home, "Btn_PlayerGold.Text_Cnt");
        Press(wheel, "ActivityTurnTableWin.Btn_Main");
        ASSERT_TRUE(WaitFor([&] { return Wheel().TryCnt() == spins + 1; }));
        EXPECT_NEAR(Angle(), before, 5) << "the disc starts where it stands";
        game.Pass(6.5);
        // Closing is tried in the middle of the turn and must not bring the prize forward or lose
        // it: it still has to appear within the next second.
        Press(wheel, "ActivityTurnTableWin.Btn_Close");
        EXPECT_FALSE(Shows(prize));
        EXPECT_EQ(TextOf(home, "Btn_PlayerGold.Text_Cnt"), coins) << "the counter must not tell the prize";
        ASSERT_TRUE(WaitFor([&] { return Shows(prize); }, 1));
        game.Pass(1);
        hand.TakePicture("wheel-prize");
        Press(prize, "Loader_RewardIcon");
        ASSERT_TRUE(WaitFor([&] { return !Shows(prize); }, 1));
    }
};

TEST_F(WheelTest, EverySpinOfTheDayStopsAtItsPrizeAndPaysOnce)
{
    hand.TakePicture("wheel");
    // A reference, so it follows the wallet through all spins, while before keeps the value at the
    // start.
    const int &coins = GameEntry::DataManager().PlayerGameData.GoldCnt;
    const int before = coins, limit = Wheel().DrawLimitCnt();
    LetWin(3);
    EXPECT_TRUE(Wheel().IsFree());
    for(int spin = 1; spin <= limit; ++spin)
    {
        ASSERT_NO_FATAL_FAILURE(Spin());
        // With eight prizes a slot is 45 degrees wide. Slot 3 lies two slots past the first, so
        // the disc stops at 360 - 90 = 270.
        EXPECT_NEAR(Angle(), 270, 0.1);
        EXPECT_EQ(TextOf(wheel, "ActivityTurnTableWin.Text_RemainingCnt"), ToText(limit - spin));
    }
    // One press more than the day allows. The sum below, 20 coins for each allowed spin, shows
    // that it paid nothing.
    Press(wheel, "ActivityTurnTableWin.Btn_Main");
    game.Pass(2);
    EXPECT_EQ(coins, before + 20 * limit);
    EXPECT_EQ(TextOf(home, "Btn_PlayerGold.Text_Cnt"), ToText(coins));
}

TEST_F(WheelTest, MidnightBringsNewSpinsUnderItsOpenWindow)
{
    const int limit = Wheel().DrawLimitCnt();
    // Uses up the day on the activity itself, without the seconds that each turn on screen would
    // take.
    for(int spin = 0; spin < limit; ++spin)
        Wheel().Spin();
    game.Pass(1.1);
    EXPECT_EQ(TextOf(wheel, "ActivityTurnTableWin.Text_RemainingCnt"), "0");
    game.device.Pass(24 * 3600);
    game.Pass(1.1);
    EXPECT_EQ(TextOf(wheel, "ActivityTurnTableWin.Text_RemainingCnt"), ToText(limit));
    Press(wheel, "ActivityTurnTableWin.Btn_Main");
    EXPECT_TRUE(WaitFor([] { return Wheel().TryCnt() == 1; }));
}

TEST_F(WheelTest, EndlessLivesReachTheHeart)
{
    LetWin(7);
    // Slots count from 1 but the cells of the disc from 0, so slot 7 is Cell6.
    EXPECT_EQ(TextOf(wheel, "ActivityTurnTableWin.Com_TurnTable.Cell6.title"), "60min");
    ASSERT_NO_FATAL_FAILURE(Spin());
    game.Pass(0.3);
    // Only the minutes are compared, as the hour is already running down and the seconds depend on
    // the waits.
    EXPECT_EQ(TextOf(home, "Btn_PlayerHp.Text_InfiniteTime").substr(0, 3), "59:");
    EXPECT_TRUE(Part(home, "Btn_PlayerHp.Text_InfiniteTime").OnScreen());
}

struct WheelWithSlowVideosTest : WheelTest
{
    WheelWithSlowVideosTest() : WheelTest("ads=yes,500") {}
};

TEST_F(WheelWithSlowVideosTest, LivesWonWhileTheWindowClosesAreShown)
{
    LetWin(7);
    // With the free spin gone, the press below has to play a video first, and the window is closed
    // while that is under way.
    Wheel().CostRemainingCnt(); // the free spin
    Press(wheel, "ActivityTurnTableWin.Btn_Main");
    game.Pass(0.35);
    Press(wheel, "ActivityTurnTableWin.Btn_Close");
    game.Pass(2);
    EXPECT_FALSE(Shows(wheel));
    // The free spin and the one paid with the video: closing the window did not cancel the second.
    EXPECT_EQ(Wheel().TryCnt(), 2);
    EXPECT_TRUE(GameEntry::DataManager().PlayerHpData.UpdateHp);
}

TEST(WheelTable, WithoutExactlyEightPrizesTheWheelIsReportedAndHidden)
{
    // Row 8 is one of the eight prizes, so giving it another reward keeps the wheel whole. Row 9
    // would be a ninth prize, and the wheel must then be hidden and reported in the log.
    for(const int rows : {8, 9})
    {
        Log::Watch log;
        LiveGame live({.level = 10}, [rows](PlayerGame &game) { game.config.activity_TurnTableInfoDic.Change()[rows].RewardSetID = 1070; });
        EXPECT_EQ(live.game.data.Get<ActivityTurnTable>().ActivityCanShow(), rows == 8);
        EXPECT_EQ(log.text.find("The wheel is hidden") == std::string::npos, rows == 8) << log.text;
    }
}
