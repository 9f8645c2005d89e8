/*
 * Follows the coins earned by watching videos, from the button in the window to the counter on the
 * home page. The wallet is paid as soon as a video counts, but the counter changes later, when the
 * coins have flown there, so the tests compare Coins with ShownCoins at chosen moments. SetUp
 * opens the window for every screen test, and the derived fixtures only change how the video
 * service behaves. The last test needs no screen and damages the tables instead.
 */
#include "activities/video_coins/ActivityWatchAds.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/RewardADConfig.h"
#include "data/tables/RewardADController.h"
#include "engine/base/Log.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/LiveGame.h"
#include "tests/support/PlayTest.h"

struct VideoCoinsTest : PlayTest
{
    static constexpr UISortingOrder home = UISortingOrder::MainMenu_UIView, window = UISortingOrder::WatchAdsWin_UIView;

    explicit VideoCoinsTest(const char *services = "ads=yes") : PlayTest({.level = 20, .services = services}) {}
    void SetUp() override
    {
        ASSERT_TRUE(game.Start());
        game.Pass(1);
        GameEntry::UIManager().OpenUI(window);
        game.Pass(1);
    }

    static ActivityWatchAds &Videos() { return GameEntry::DataManager().Get<ActivityWatchAds>(); }
    static int Coins() { return GameEntry::DataManager().PlayerGameData.GoldCnt; }
    int ShownCoins() { return std::stoi(dynamic_cast<gui::Text &>(Part(home, "Btn_PlayerGold.Text_Cnt")).GetText()); }
    // Presses the button and waits until one more video has been counted. False means that the
    // count did not move in time, so callers assert the result.
    bool Watch()
    {
        const int watched = Videos().watchProgress();
        Press(window, "n0.BtnVideo");
        return WaitFor([&] { return Videos().watchProgress() == watched + 1; });
    }
};

TEST_F(VideoCoinsTest, OddVideosPayAndTheLastOneClosesTheWindow)
{
    const std::vector<int> steps = Videos().CoinCount();
    // Five videos make up a day, and the first, third and fifth pay the three steps in order. The
    // zeros check that the videos between them leave the wallet alone.
    for(const int pays : {steps[0], 0, steps[1], 0, steps[2]})
    {
        const int before = Coins();
        ASSERT_TRUE(Shows(window) && Shows(window)->GetRootGcom()->Alpha() == 1);
        hand.TakePicture("video-coins");
        ASSERT_TRUE(Watch());
        EXPECT_EQ(Coins(), before + pays);
        game.Pass(1.2);
        EXPECT_EQ(ShownCoins(), before) << "the coins have not landed yet";
        // While coins fly the window is made invisible but stays open; after a video that pays
        // nothing it remains visible.
        EXPECT_EQ(Shows(window)->GetRootGcom()->Alpha(), pays ? 0 : 1);
        game.Pass(3);
        EXPECT_EQ(ShownCoins(), Coins());
    }
    // The lock that holds back touches during the flight must be released even though the window
    // is gone.
    EXPECT_FALSE(Shows(window) || gui::InputLock::Held());
}

TEST_F(VideoCoinsTest, MidnightStartsTheStairsAgainUnderTheOpenWindow)
{
    ASSERT_TRUE(Watch());
    game.Pass(4);
    // Looks the step up afresh on every call, so it reads what the window shows at that moment.
    const auto reached = [this] { return dynamic_cast<gui::Component &>(Part(window, "n0.Step1")).FindController("Reached")->PageName(); };
    EXPECT_EQ(reached(), "yes");
    // Only the device clock jumps by a day. The short play after it gives the open window time to
    // notice.
    game.device.Pass(24 * 3600);
    game.Pass(1.1);
    EXPECT_EQ(reached(), "no");
}

TEST_F(VideoCoinsTest, ClosingTheWindowBeforeTheFlightLosesNothing)
{
    const int before = Coins();
    ASSERT_TRUE(Watch());
    game.Pass(0.2);
    // Closed before the coins set off, so there is no flight to wait for and the counter has to
    // catch up at once.
    GameEntry::UIManager().CloseUI(window);
    game.Pass(0.2);
    EXPECT_EQ(ShownCoins(), before + Videos().CoinCount()[0]);
    EXPECT_FALSE(gui::InputLock::Held());
}

struct SlowVideoTest : VideoCoinsTest
{
    SlowVideoTest() : VideoCoinsTest("ads=yes,500") {}
};

TEST_F(SlowVideoTest, CoinsOfAWindowClosedDuringTheVideoAreShown)
{
    const int before = Coins();
    // Watch is not used here, because it would wait for the video to end, and the window has to be
    // closed while it still runs.
    Press(window, "n0.BtnVideo");
    GameEntry::UIManager().CloseUI(window);
    ASSERT_TRUE(WaitFor([&] { return Coins() == before + Videos().CoinCount()[0]; }));
    game.Pass(0.2);
    EXPECT_EQ(ShownCoins(), Coins());
}

struct BrokenVideoTest : VideoCoinsTest
{
    BrokenVideoTest() : VideoCoinsTest("ads=crash") {}
};

TEST_F(BrokenVideoTest, AVideoThatFailsWhenShownCountsAsWatched)
{
    const int before = Coins();
    // The player is not made to suffer for a broken video: it is counted and pays the first step
    // as usual.
    ASSERT_TRUE(Watch());
    EXPECT_EQ(Coins(), before + Videos().CoinCount()[0]);
}

TEST(VideoCoinsTables, AMissingRowIsReportedAndHidesTheActivity)
{
    // The first case changes nothing and is the control. The others each take one row out of a
    // different table.
    const std::function<void(PlayerGame &)> cases[] = {
        [](PlayerGame &) {},
        [](PlayerGame &game) { game.config.RewardADConfigInfo.Change().Remove(14); },
        [](PlayerGame &game) { game.config.RewardAdControllerInfo.Change().Remove(17); },
    };
    for(const auto &change : cases)
    {
        Log::Watch log;
        LiveGame live({.day = 10, .level = 20}, change);
        live.GoTo(12); // new players do not see it yet
        // Compares addresses: only the first element lies at the start of the array. This works
        // because the loop goes by reference; with a copy it would be false every time.
        const bool whole = &change == cases;
        EXPECT_EQ(live.game.data.Get<ActivityWatchAds>().ActivityCanShow(), whole);
        EXPECT_EQ(log.text.find("The video coins are hidden") == std::string::npos, whole) << log.text;
    }
}
