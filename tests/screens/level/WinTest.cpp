/*
 * Follows a won level through its windows: the celebration, the new goods if there are some, the
 * result with its wheel, and the window that leads to the next level. Some tests win a real level;
 * others call OpenResult, which opens the result alone with chosen stars. The star counter in the
 * player's data is shared by the cases of a test, so it is reset or read before a payment is
 * measured. Derived fixtures change how the ads answer.
 */
#include "data/player/ClassifyData.h"
#include "data/player/RewardGetData.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Text.h"
#include "engine/gui/Transition.h"
#include "engine/scene/Showcase.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/AdManager.h"
#include "tests/support/PlayTest.h"
#include "tests/support/StandInActivity.h"
#include "ui/screens/level/GameStageUI_UIView.h"

namespace
{
// In the order in which a win passes through them, except home, which is the other way out of the
// result.
constexpr UISortingOrder effects = UISortingOrder::GameWinEffUI_UIView, unlocked = UISortingOrder::GameWinCollectUI_UIView,
                         won = UISortingOrder::LevelSuccessUIWin_UIView, before = UISortingOrder::GainUI_UIView,
                         home = UISortingOrder::MainMenu_UIView;

// Activities that run only in these tests.
struct FairAndTower final : StandInActivity, InstanceHost, StreakTowerRole
{
    int InstanceTickets(int levelHard) const override { return 1 + levelHard; }
    std::optional<StreakClimbFloor> GetReachedFloor() const override { return StreakClimbFloor{.floor = 7, .skinType = 1}; }
};
}

// From the last three goods to the next level. FILM=1 keeps a picture of every fifth of a second.
struct WinTest : PlayTest
{
    explicit WinTest(const std::string &ads = "yes") : PlayTest({.services = "ads=" + ads}) { Enter(19); }

    // Empty until OpenResult fills it. A further call destroys the old activity before it makes
    // the new one, so two are never alive together.
    std::optional<FairAndTower> running;
    int frames = 0;

    int Stars() { return GameEntry::DataManager().RewardGetData.StarChestCnt; }
    void SetStars(int stars) { GameEntry::DataManager().RewardGetData.Set(&RewardGetData::StarChestCnt, stars); }
    // The cast is to a reference, so a path that leads to something other than a text throws
    // instead of giving an empty answer.
    std::string Words(const std::string &path) { return dynamic_cast<gui::Text &>(Part(won, path)).GetText(); }
    // No level is won here, so the stars of the win itself do not reach the counter; only what the
    // wheel adds does.
    void OpenResult(int stars)
    {
        running.emplace();
        GameEntry::UIManager().CloseUI(before);
        GameEntry::UIManager().OpenUI(won, GameWinData{.levelHard = 1, .starCount = stars, .collectMax = 5, .collectCurent = 3});
        game.Pass(0.7);
    }
    // Waits first until the label differs and then until it matches. If the pointer is already
    // over x3, that stay is let go and the next one is used.
    void WaitForPointerOver(const std::string &times)
    {
        for(const bool over : {false, true}) // at the edge where it comes in, so that it is still there after a tap
            ASSERT_TRUE(WaitFor([&] { return (Words("LevelSuccessCom.SuccessReceiveBtn.multiply") == times) == over; }));
    }
    void Shoot()
    {
        // Counting from 100 keeps the names equally long, so the pictures sort in the order they
        // were taken.
        if(std::getenv("FILM"))
            hand.TakePicture(Format("film-{0}", 100 + frames++));
    }
    // Gives up after 100 steps of 0.2, which is 20 seconds. The condition is called once more for
    // the result, so one that counts its calls has to stay true once it is.
    template <class Condition> bool Film(Condition until)
    {
        for(int step = 0; step < 100 && !until(); ++step)
        {
            game.Pass(0.2);
            Shoot();
        }
        return until();
    }
};

TEST_F(WinTest, OneStarRisesFromTheTrayAndLandsInTheCounter)
{
    Win();
    ASSERT_TRUE(Film([&] { return Shows(unlocked); }));
    // Held weakly, since the star belongs to the window and may go away while the test watches it.
    const Weak<gui::Object> star = GameEntry::UIManager().GetShowingUI<GameStageUI_UIView>()->EndStar;
    ASSERT_TRUE(star) << "gone with the fireworks";
    EXPECT_FALSE(star->OnScreen()) << "in the way of the new goods";
    // The first 12 calls are false, so this films 12 steps, or 2.4 seconds.
    Film([steps = 0]() mutable { return ++steps > 12; });
    Press(unlocked, "GameWinCollectUICom.ClaimBtn");
    ASSERT_TRUE(Shows(won));
    Vec2 landed;
    ASSERT_TRUE(WaitFor([&, step = 0]() mutable {
        if(step++ % 8 == 4)
            Shoot();
        // Keeps the last place while the star exists, because it may be gone by the time the
        // number appears.
        if(star && !star->Disposed())
            landed = star->Center();
        return Part(won, "LevelSuccessCom.LevelSuccessUI.Text_Num").OnScreen();
    }));
    const Vec2 counter = Part(won, "LevelSuccessCom.LevelSuccessUI.Start").Center();
    EXPECT_NEAR(landed.x, counter.x, 2);
    EXPECT_NEAR(landed.y, counter.y, 2);
    EXPECT_EQ(Words("LevelSuccessCom.LevelSuccessUI.Text_Num"), ToText(Stars()));
    Film([steps = 0]() mutable { return ++steps > 6; });
}

TEST_F(WinTest, NewGoodsAndThePointerMoveUntilATapHoweverLongThatTakes)
{
    constexpr double minutes = 3 * 60;
    GameEntry::UIManager().OpenUI(unlocked,
                                  GameWinData{.starCount = 7, .collectMax = 5, .collectCurent = 5, .unlockModes = {302, 704, 307}});
    ASSERT_TRUE(WaitFor([&] { return Part(unlocked, "GameWinCollectUICom").OnScreen(); }));
    const auto &good =
        dynamic_cast<scene::Showcase &>(*dynamic_cast<gui::Graph &>(Part(unlocked, "GameWinCollectUICom.ModeLoader3_2")).GetGuest());
    game.Pass(minutes);
    const float turned = good.Turned();
    game.Pass(1);
    // After three minutes the good still has to turn by 20 in a second, so the motion neither
    // stops nor slows.
    EXPECT_NEAR(good.Turned(), turned + 20, 0.5);
    Press(unlocked, "GameWinCollectUICom.ClaimBtn");

    ASSERT_TRUE(Shows(won));
    game.Pass(minutes);
    const int had = Stars();
    WaitForPointerOver("x3");
    Press(won, "LevelSuccessCom.SuccessReceiveBtn");
    EXPECT_TRUE(WaitFor([&] { return Shows(before); }));
    // The win's own 7 stars are already in the counter, so x3 adds 21 - 7 = 14.
    EXPECT_EQ(Stars(), had + 14);
}

TEST_F(WinTest, ATapEndsTheCelebration)
{
    Enter(16);
    Levels().GetLevel()->Skip();
    ASSERT_TRUE(WaitFor([&] { return Shows(effects); }));
    // A tap right at the start is ignored and one about 0.3 seconds later closes the celebration.
    hand.Tap({540, 700});
    game.Pass(0.2);
    EXPECT_TRUE(Shows(effects)) << "the tap was meant for a good";
    game.Pass(0.1);
    hand.Tap({540, 700});
    game.Pass(0.1);
    EXPECT_FALSE(Shows(effects));
    EXPECT_TRUE(Shows(won));
}

TEST_F(WinTest, NextStandsAtOnePlaceWithAndWithoutTheWheel)
{
    OpenResult(36);
    const auto areaOf = [&](const std::string &button) {
        const gui::Object &part = Part(won, "LevelSuccessCom." + button);
        const Vec2 corner = part.ToStage({});
        return Rect{corner.x, corner.y, part.Width(), part.Height()};
    };
    const Rect next = areaOf("SuccessCompletedBtn"), video = areaOf("SuccessReceiveBtn");
    EXPECT_LE(video.Bottom(), next.y);
    // Switches the same window to the layout without the wheel, where another button does the work
    // of Next.
    static_cast<gui::Component &>(Part(won, "LevelSuccessCom")).FindController("IsAndroidSuccess")->Select("false");
    const Rect plain = areaOf("BtnNext");
    // Adds the shift of the corner to the change in size, so the two buttons may differ by less
    // than one unit in all.
    EXPECT_LT((plain.Corner() - next.Corner()).Length() + (plain.Size() - next.Size()).Length(), 1);
}

TEST_F(WinTest, AThumbThatStaysOnNextStartsTheNextLevel)
{
    Enter(16);
    Levels().GetLevel()->Skip();
    ASSERT_TRUE(WaitFor([&] { return Shows(won); }));
    game.Pass(0.7);
    // The point is taken once and never moved, so in the window after the result the button that
    // leads on has to lie under it too.
    const Vec2 next = Part(won, "LevelSuccessCom.SuccessCompletedBtn").Center();
    for(int taps = 0; taps < 20 && Levels().GetPlayLevelIndex() == 16; ++taps)
    {
        hand.Tap(next);
        game.Pass(0.1);
    }
    EXPECT_EQ(Levels().GetPlayLevelIndex(), 17);
}

TEST_F(WinTest, TheWonLevelStaysUntilTheCurtainIsClosed)
{
    constexpr UISortingOrder curtain = UISortingOrder::ChangeSceneUI_UIView;
    Enter(16);
    Levels().GetLevel()->Skip();
    ASSERT_TRUE(WaitFor([&] { return Shows(won); }));
    game.Pass(0.7);
    Press(won, "LevelSuccessCom.SuccessCompletedBtn");
    game.Pass(1);
    Press(before, "GainUICom.PlayBtn");
    ASSERT_TRUE(WaitFor([&] { return Shows(curtain) && Shows(curtain)->GetRootGcom()->FindTransition("StartAni")->Playing(); }));
    // Looks at each frame of the closing curtain, because a level swapped one frame too early
    // would be seen.
    while(Shows(curtain)->GetRootGcom()->FindTransition("StartAni")->Playing())
    {
        ASSERT_EQ(Levels().GetPlayLevelIndex(), 16);
        ASSERT_TRUE(Shows(UISortingOrder::GameStageUI_UIView));
        game.Pass(Hand::frame);
    }
    ASSERT_TRUE(WaitFor([&] { return Levels().CanPropClick(); }));
    EXPECT_EQ(Levels().GetPlayLevelIndex(), 17);
}

TEST_F(WinTest, TheWheelPaysWhatItShowedOnceWhateverBecomesOfTheWindow)
{
    // What happens after the tap on the wheel: nothing more, further taps on the same spot, or the
    // window closed at once.
    enum Then
    {
        Watch,
        TapOn,
        Vanish
    };
    struct Case
    {
        int stars;
        const char *times;
        int total;
        // The total is rounded down: 5 stars at x1.5 are 7.5 and give 7.
        Then then;
    } cases[] = {{7, "x3", 21, Watch}, {5, "x1.5", 7, TapOn}, {400, "x2", 800, TapOn}, {36, "x3", 108, Vanish}, {0, "x2", 0, Watch}};
    for(const auto &[stars, times, total, then] : cases)
    {
        SCOPED_TRACE(stars);
        SetStars(0); // a full chest would lead home
        OpenResult(stars);
        WaitForPointerOver(times);
        const Vec2 button = Part(won, "LevelSuccessCom.SuccessReceiveBtn").Center();
        hand.Tap(button);
        if(then == Vanish)
            GameEntry::UIManager().CloseUI(won);
        // The loop is bounded, so a window that never closes fails the checks below instead of
        // hanging the test.
        for(int tap = 0; then == TapOn && Shows(won) && !Shows(before) && tap < 200; ++tap)
            hand.Tap(button);
        std::string counted;
        // The counter starts at 0 without the win's own stars, so 36 at x3 must add 108 - 36 = 72.
        const int expected = total - stars;
        EXPECT_TRUE(WaitFor([&] {
            // The text can be read only while the window is there, so the last one seen is kept
            // for the check after it has closed.
            if(Shows(won))
                counted = Words("LevelSuccessCom.LevelSuccessUI.Text_Num");
            return !Shows(won) && Stars() >= expected;
        }));
        // Time for a second payment to show itself, since the wait above ends with the first.
        game.Pass(1);
        EXPECT_EQ(Stars(), expected);
        // A window closed by force neither finishes its count nor leads on, so only the payment is
        // checked.
        if(then == Vanish)
            continue;
        EXPECT_EQ(counted, ToText(total));
        EXPECT_TRUE(Shows(before));
    }
}

TEST_F(WinTest, ActivitiesShowWhatWasWonForThemAndMayCallThePlayerHome)
{
    constexpr int fullChest = 200;
    SetStars(fullChest);
    OpenResult(36);
    EXPECT_TRUE(Part(won, "LevelSuccessCom.ActInsCom").OnScreen());
    EXPECT_TRUE(Part(won, "ResultStreakClimbCom").OnScreen());
    // The 7 comes from GetReachedFloor above.
    EXPECT_EQ(Words("ResultStreakClimbCom.Text_Level"), "Floor 7");
    WaitForPointerOver("x3");
    Press(won, "LevelSuccessCom.SuccessReceiveBtn");
    // The payment still arrives with the chest full; only the way on changes, to home instead of
    // the next level's window.
    ASSERT_TRUE(WaitFor([&] { return Stars() > fullChest; }));
    game.Pass(1.2);
    hand.TakePicture("win-activities");
    EXPECT_TRUE(WaitFor([&] { return Shows(home); }));
    EXPECT_FALSE(Shows(before));
}

struct WinWithoutVideoTest : WinTest
{
    WinWithoutVideoTest() : WinTest("no") {}
};

TEST_F(WinWithoutVideoTest, AVideoThatIsSkippedPaysNothingAndLeavesTheWayOn)
{
    OpenResult(36);
    // The tap stops the wheel, and the label read after it has to stay even when no reward comes.
    Press(won, "LevelSuccessCom.SuccessReceiveBtn");
    const std::string shown = Words("LevelSuccessCom.SuccessReceiveBtn.multiply");
    game.Pass(6.3);
    EXPECT_EQ(Words("LevelSuccessCom.SuccessReceiveBtn.multiply"), shown) << "a second try must not be a second draw";
    EXPECT_EQ(Stars(), 0);
    Press(won, "LevelSuccessCom.SuccessCompletedBtn");
    EXPECT_TRUE(WaitFor([&] { return Shows(before) && !Shows(won); }));
}

struct WinWithSlowAdsTest : WinTest
{
    WinWithSlowAdsTest() : WinTest("yes,500") {}
};

TEST_F(WinWithSlowAdsTest, TheLevelsAdComesOnceAndNoPauseGetsBetweenTheWindows)
{
    const struct
    {
        int level;  // 24 brings new goods
        bool early; // the group that sees the ad before the result
        const char *button;
        UISortingOrder leadsTo;
        // Each row adds up to one ad, whichever group and button it has. The reward video counts
        // as that ad, so no other follows it.
        int adsBefore, adsAfter;
    } cases[] = {{24, true, "SuccessCompletedBtn", before, 1, 0},
                 {16, true, "SuccessHomeBtn", home, 1, 0},
                 {16, false, "SuccessCompletedBtn", before, 0, 1},
                 {16, false, "SuccessReceiveBtn", before, 0, 1}, // the video itself
                 {16, false, "SuccessHomeBtn", home, 0, 1}};
    ClassifyData &groups = GameEntry::DataManager().ClassifyData;
    for(const auto &[level, early, button, leadsTo, adsBefore, adsAfter] : cases)
    {
        SCOPED_TRACE(Format("level {0}, {1}", level, button));
        // A fatal failure inside Enter leaves only Enter, so this stops the test before it goes on
        // in the wrong level.
        ASSERT_NO_FATAL_FAILURE(Enter(level));
        groups.N1 = early ? 1 << 12 : 0;
        groups.AdControllerID = 0; // no rule holds an ad back
        // Taken while the button can be found; the taps below keep hitting this spot after other
        // windows have covered it.
        const Vec2 pause = Part(UISortingOrder::GameStageUI_UIView, "PauseBtn").Center();
        int ads = 0;
        bool showed = false;
        // Counts an ad when it appears and not while it stays: the old state must be false and the
        // new one true. Ten looks at one ad add 1.
        const auto watch = [&] { ads += !std::exchange(showed, AdManager::IsShowing()) && showed; };
        Levels().GetLevel()->Skip();
        ASSERT_TRUE(WaitFor([&] { return Shows(effects); }));
        // Taps the pause button's place at each look, so a gap between two windows would open the
        // pause window. That also ends the wait, and the check after it then fails at once.
        ASSERT_TRUE(WaitFor([&] {
            if(Shows(unlocked) && Part(unlocked, "GameWinCollectUICom").OnScreen())
                Press(unlocked, "GameWinCollectUICom.Btn_Close");
            hand.Tap(pause);
            watch();
            return Shows(won) || Shows(UISortingOrder::PauseUIWin_UIView);
        }));
        ASSERT_FALSE(Shows(UISortingOrder::PauseUIWin_UIView));
        // Reads the count and sets it back to 0, so the second half counts only the ads after the
        // result.
        EXPECT_EQ(std::exchange(ads, 0), adsBefore);
        game.Pass(0.7);
        Press(won, std::string("LevelSuccessCom.") + button);
        EXPECT_TRUE(WaitFor([&, next = leadsTo] {
            watch();
            // Also waits until no ad is showing and the curtain is gone, so that nothing from this
            // case runs into the next.
            return Shows(next) && !Shows(won) && !showed && !Shows(UISortingOrder::ChangeSceneUI_UIView);
        }));
        EXPECT_EQ(ads, adsAfter);
        // Leaves the next case with an open level and without the window that some buttons lead
        // to.
        GameEntry::UIManager().CloseUI(before);
        Levels().Open({});
    }
}
