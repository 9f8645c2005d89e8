/*
 * Tests the piggy bank's window by touch, together with its home button, its box beside a lost
 * level and its video variant. Each test begins with the window open, because SetUp waits for the
 * popup that greets a player who meets the bank for the first time. From there the bank is filled
 * by real wins or straight through the activity, and payments are judged by the wallet, the coins
 * on the screen and the reported events.
 */
#include "activities/piggy_bank/ActivityLittlePig.h"
#include "data/player/RegionData.h"
#include "engine/gui/Package.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "tests/support/ShopTest.h"
#include "ui/GuiActivityLittlePig/UI_PiggyBankUIWin.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

// A player at home who has just met the piggy bank: its window has opened by itself.
struct PiggyBankTest : ShopTest
{
    static constexpr UISortingOrder piggy = UISortingOrder::PiggyBankUIWin_UIView;

    PiggyBankTest() : ShopTest({.level = 21, .services = "store=yes,300 ads=yes", .activities = {ActivityType::LittlePig}}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(WaitForWindow());
    }

    static ActivityLittlePig &Pig() { return GameEntry::DataManager().Get<ActivityLittlePig>(); }
    // The cast is unchecked and the window is looked up on each call, so it has to be open.
    GuiActivityLittlePig::UI_PiggyBank &Window() { return static_cast<GuiActivityLittlePig::UI_PiggyBank &>(Part(piggy, "PiggyBankCom")); }
    static HomePage &HomeScreen() { return GameEntry::UIManager().GetShowingUI<MainMenu_UIView>()->Middle(); }
    static auto *HomeButton() { return HomeScreen().buttons.GetButtonByType(ActivityType::LittlePig); }

    // Reports failure to the caller instead of asserting, so that SetUp can stop there. The extra
    // 1.5 seconds let the window finish opening before it is touched.
    bool WaitForWindow()
    {
        const bool shows = WaitFor([&] { return Shows(piggy); });
        game.Pass(1.5);
        return shows;
    }
    void TapAndWait(gui::Object &button, double seconds = 1)
    {
        hand.Tap(button);
        game.Pass(seconds);
    }
    // Closes the window, fills the piggy bank as that many wins do, and opens it from its button.
    void ReopenAfterWins(int wins)
    {
        // The window is closed before the bank is filled and then opened anew, so what it shows
        // comes from the new amount.
        TapAndWait(Window().m_Btn_Cancel, 2);
        for(int win = 0; win < wins; ++win)
            Pig().AddLittlePigGold();
        TapAndWait(*HomeButton(), 2);
    }
    // Switches the variant in the running game, without a restart. Wins that are added afterwards
    // count 15 coins instead of 50.
    void UseVideos() { GameEntry::DataManager().RegionData.CurRegionCode = "RU"; }
};

TEST_F(PiggyBankTest, IsFilledByAWinBoughtAndEmptied)
{
    hand.TakePicture("piggy-saving");
    EXPECT_EQ(Window().m_Text_NotFullDesc.GetText(), "Collect 700 coins to open it");
    EXPECT_FLOAT_EQ(Window().m_MidAimGrp.X(), 362);
    TapAndWait(Window().m_Btn_NotFull);
    EXPECT_EQ(Reported("inapp_purchase", "status"), "") << "the grey button sells nothing";
    TapAndWait(Window().m_Btn_Cancel, 2);

    // 650 coins are one win short of the threshold: 650 + 50 = 700.
    Pig().SetCurrentProgress(1, 650);
    ASSERT_NO_FATAL_FAILURE(WinLevelByTouch(piggy)) << "it opens by itself at the threshold";
    game.Pass(2);
    hand.TakePicture("piggy-ready");
    EXPECT_EQ(HomeButton()->m_Text_NumInPig.GetText(), "700");

    const int coins = Wallet().GoldCnt;
    hand.Tap(Window().m_Btn_Full);
    // Six seconds cover the store's answer and the coins' flight, after which the screen must
    // agree with the wallet.
    TapAndWait(Window().m_Btn_Full, 6); // a double tap buys once
    EXPECT_FALSE(Shows(piggy));
    EXPECT_EQ(Wallet().GoldCnt, coins + 700);
    EXPECT_EQ(ShownCoins(), ToText(coins + 700));
    EXPECT_EQ(HomeButton()->m_Text_NumInPig.GetText(), "0");
    EXPECT_FALSE(Pig().CanPopWindow());
    EXPECT_EQ(Reported("piggy_bank", "piggy_amount"), "700 ");
    EXPECT_EQ(Reported("piggy_bank", "if_first"), "true ");

    TapAndWait(*HomeButton());
    // One value for each opening: by itself at the first meeting, by itself at the threshold, and
    // now by the player's tap.
    EXPECT_EQ(Reported("piggy_click", "if_proactive"), "false false true ");
}

TEST_F(PiggyBankTest, IsSoldBesideALostLevel)
{
    // 30 wins at 50 coins fill the bank to its 1500.
    ReopenAfterWins(30);
    hand.TakePicture("piggy-full");
    EXPECT_TRUE(Window().m_RightYes.OnScreen());
    TapAndWait(Window().m_Btn_Cancel);

    // With the free revival used up, the lost level leads to the window that holds the box list.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
    ASSERT_NO_FATAL_FAILURE(LoseLevel(failed));
    game.Pass(2);
    hand.TakePicture("piggy-lost-level");
    auto &boxes = static_cast<gui::List &>(Part(failed, "LevelFailedCom.Com_Box.Com_BoxList"));
    const int coins = Wallet().GoldCnt;
    TapAndWait(*boxes.RowAt(0)->Find("Buy_Btn"), 6);
    EXPECT_EQ(Wallet().GoldCnt, coins + 1500);
    EXPECT_FALSE(boxes.RowAt(0)->Find("Buy_Btn")->Touchable()) << "sold";
}

TEST_F(PiggyBankTest, APaymentThatFindsItEmptyStillPaysTheThreshold)
{
    const int coins = Wallet().GoldCnt;
    // Product 21 is paid for directly while the bank holds 0 coins. The player has paid, so the
    // amount falls back to the threshold of 700.
    InAppPurchaseHelper::BuyGood(21, InAppPurchaseHelper::PayPosition::HomePopup);
    game.Pass(2);
    EXPECT_EQ(Wallet().GoldCnt, coins + 700);
}

TEST_F(PiggyBankTest, TheVideoVariantPaysAfterTheDaysVideosAndThenHides)
{
    UseVideos();
    // Five wins give 75 coins, more than the 60 that this variant needs. The same button then
    // changes its task: two taps watch the day's videos and pay nothing yet, and the next one
    // collects.
    ReopenAfterWins(5);
    const int coins = Wallet().GoldCnt;
    TapAndWait(Window().m_Btn_Full);
    hand.TakePicture("piggy-video");
    EXPECT_EQ(Window().m_Btn_Full.m_PigVideoCom.m_Text_Video.GetText(), "1/2");
    TapAndWait(Window().m_Btn_Full);
    EXPECT_TRUE(Window().m_Btn_Full.m_Text_Recieve.OnScreen());
    EXPECT_EQ(Wallet().GoldCnt, coins);

    hand.Tap(Window().m_Btn_Full);
    TapAndWait(Window().m_Btn_Full, 5); // a double tap pays once
    EXPECT_EQ(ShownCoins(), ToText(coins + 75));
    EXPECT_FALSE(HomeButton());
}

TEST_F(PiggyBankTest, MidnightEmptiesTheVideoVariantUnderItsOpenWindow)
{
    UseVideos();
    ReopenAfterWins(5);
    // A full day from noon crosses midnight once. The open window must follow: it shows 0 coins
    // and takes its button away.
    game.device.Pass(24 * 3600);
    game.Pass(3);
    ASSERT_TRUE(Shows(piggy));
    EXPECT_EQ(Window().m_Com_CoinLeft.m_Text_CoinLeft.GetText(), "0");
    EXPECT_FALSE(Window().m_Btn_Full.OnScreen());
}

// The game starts at noon UTC.
TEST_F(PiggyBankTest, TheClockOfTheVideoVariantShowsNoMoreTimeThanItsCoinsAndVideosHave)
{
    UseVideos();
    // The clock runs to the nearer of two midnights. In zone 13 it is already 01:00, so UTC
    // midnight comes first, 12 hours away: "11:59". In zone 9 it is 21:00 and the local midnight
    // is 3 hours away: "2:59:". The text is cut to five characters because the seconds keep
    // running.
    for(const auto &[zone, hours] : {std::pair{13, "11:59"}, {9, "2:59:"}})
    {
        game.device.zoneOffset = zone * 3600;
        game.Pass(1.5);
        EXPECT_EQ(Window().m_Clock.Find<gui::Text>("title")->GetText().substr(0, 5), hours);
    }
}

TEST_F(PiggyBankTest, ItsPackageIsReleasedAfterTheWindowHasClosed)
{
    // Shows that the package was loaded at all, without which the wait below would prove nothing.
    EXPECT_TRUE(gui::Packages::Has("GuiActivityLittlePig"));
    hand.Tap({540, 1850}); // beside the window
    EXPECT_TRUE(WaitFor([] { return !gui::Packages::Has("GuiActivityLittlePig"); }, 65));
}
