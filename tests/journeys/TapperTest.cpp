/*
 * A random player taps through the game, to find windows without a way out and errors in the log.
 * Each Walk sets the starting level, the behaviour of the services, the time and whether there is
 * a server. In every round the test gathers the buttons of the topmost window, taps goods, a
 * button or any spot, lets some time pass and compares a summary of the state with the last one.
 * Too many rounds without a change count as stuck. Now and then the focus is lost, the coin
 * counter is compared with the wallet, or a picture is checked.
 */
#include "data/player/PlayerGameData.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/gui/Button.h"
#include "engine/gui/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/support/PictureCheck.h"
#include "tests/support/ServerPlayTest.h"
#include <array>
#include <cstdlib>

struct Walk
{
    // Also feeds the random seed and the picture names, so two walks should not share a level.
    int level;
    const char *services;
    double now = TestGame::defaultNow;
    bool hasServer = false;
};
// GoogleTest finds this by argument lookup and shows it for a failing walk instead of raw bytes.
static void PrintTo(const Walk &walk, std::ostream *out) { *out << "from level " << walk.level << ", " << walk.services; }

// Taps at random, and sometimes takes the focus from the game. The environment variable SEED chooses other taps, and TAPS their number.
struct TapperTest : ServerPlayTest, testing::WithParamInterface<Walk>
{
    TapperTest()
        : ServerPlayTest({.level = GetParam().level,
                          .now = GetParam().now,
                          .services = GetParam().services,
                          .withGuides = true,
                          .allPopups = true,
                          .groups = 1 << 5,
                          .allActivities = true})
    {
        if(!GetParam().hasServer)
            server.reset();
    }

    static void Collect(gui::Component &component, std::vector<gui::Object *> &buttons)
    {
        for(int i = 0; i < component.ChildCount(); ++i)
        {
            gui::Object &child = component.ChildAt(i);
            // Skips everything below a hidden object too. Buttons that are components are searched
            // as well, since they may hold further buttons.
            if(!child.OnScreen())
                continue;
            if(dynamic_cast<gui::Button *>(&child))
                buttons.push_back(&child);
            if(auto *inner = dynamic_cast<gui::Component *>(&child))
                Collect(*inner, buttons);
        }
    }
    std::vector<gui::Component *> Screens()
    {
        std::vector<gui::Component *> screens;
        gui::Component &root = game.app.stage.Root();
        for(int i = 0; i < root.ChildCount(); ++i)
            if(auto *screen = dynamic_cast<gui::Component *>(&root.ChildAt(i));
               screen && screen->OnScreen() && !screen->Url().empty() && screen->Url() != "GuiGameStage/TipUI") // nor flights and toasts
                screens.push_back(screen);
        // The highest order comes last, so back() is the window in front.
        std::ranges::sort(screens, {}, &gui::Object::SortingOrder);
        return screens;
    }
    void LeaveFor(double seconds) // in the middle of whatever goes on
    {
        game.app.Send({.kind = InputEvent::Kind::FocusLost});
        game.Pass(0.05);
        // The absence passes on the device; the game only gets a moment to react to losing the
        // focus.
        game.device.Pass(seconds);
        game.app.Send({.kind = InputEvent::Kind::FocusGained});
    }
    bool IsAtHomeOnly() { return Shows(UISortingOrder::MainMenu_UIView) && Screens().size() == 1 && !Levels().GetLevel(); }
    // Coins may still be flying.
    bool CounterCatchesUp()
    {
        // Also ends when another window or a level comes up, as the counter is then no longer the
        // thing to compare. That test stands first, so the counter is read only at home.
        return WaitFor([&] {
            return !IsAtHomeOnly() ||
                   static_cast<gui::Text &>(Part(UISortingOrder::MainMenu_UIView, "Btn_PlayerGold.Text_Cnt")).GetText() ==
                       ToText(GameEntry::DataManager().PlayerGameData.GoldCnt);
        });
    }
    void CheckPicture(int tap)
    {
        Picture picture;
        for(int frame = 0; frame < 5; ++frame)
        {
            game.Pass(Hand::frame);
            game.app.Draw();
            picture = game.app.window.Read();
        }
        // Only the last of the five frames is compared. At level 22 after tap 50 its name is
        // 22-50.
        EXPECT_LE(check.CountWrongPixels(picture, Format("{0}-{1}", GetParam().level, tap)), PictureCheck::tolerated)
            << "after tap " << tap;
    }
    // A summary of the game's state. If it stays the same for long, the player is stuck.
    std::string Situation()
    {
        std::string situation;
        for(const gui::Component *screen : Screens())
            situation += screen->Url() + " ";
        const Level *level = Levels().GetLevel();
        // The windows come first, each followed by a space, then goods left and coins, such as
        // 36/500. The last space therefore separates windows from numbers.
        return situation + std::to_string(level ? level->board.Count() : 0) + "/" +
               std::to_string(GameEntry::DataManager().PlayerGameData.GoldCnt);
    }

    PictureCheck check{game.app};
};

TEST_P(TapperTest, NeverGetsStuckAndBreaksNothing)
{
    const char *seed = std::getenv("SEED"), *taps = std::getenv("TAPS");
    // Without SEED the level alone decides, so a failure can be repeated. SEED=3 at level 22 gives
    // 3022.
    Random random(std::uint64_t(GetParam().level + (seed ? 1000 * std::atoi(seed) : 0)));
    // The list must not be empty: the size is the excluded upper end of the range.
    const auto oneOf = [&](const auto &all) { return all[std::size_t(random.Range(0, int(all.size())))]; };
    const auto anywhere = [&] { return Vec2{float(random.Range(0, 1080)), float(random.Range(0, 1920))}; };
    const Log::Watch log;
    ASSERT_TRUE(WaitFor([&] { return game.game.Started(); }));
    constexpr int patience = 500; // taps: the daily calendar has one way out among forty buttons
    int still = 0;
    std::string before;
    const int count = taps ? std::atoi(taps) : 2000;
    for(int tap = 0; tap < count && still < patience; ++tap)
    {
        // Gathered anew for each tap, because the pointers may not survive the time that passes in
        // between.
        std::vector<gui::Object *> buttons;
        if(const auto screens = Screens(); !screens.empty())
            Collect(*screens.back(), buttons);
        const int choice = random.Range(0, 20);
        const Goods goods = Levels().CanPropClick() ? Levels().GetLevel()->board.FrontGoods() : Goods();
        // Taps 0 to 299 are without luck, 300 to 599 with it, and so on.
        const bool hasLuck = tap / 300 % 2; // or no level would ever be won
        // With goods in reach, 10 of 20 choices tap them, or 18 of 20 with luck. After ten taps
        // without change luck is suspended, so that buttons get a turn. Without goods, choices 0
        // to 15 go to buttons, 16 to 18 anywhere, and 19 drags.
        if(!goods.empty() && choice < (hasLuck && still < 10 ? 18 : 10))
            Tap(*(hasLuck && Next() ? Next() : oneOf(goods)));
        else if(choice < 16 && !buttons.empty())
            hand.Tap(*oneOf(buttons));
        else if(choice < 19)
            hand.Tap(anywhere());
        else
            hand.Drag(anywhere(), anywhere(), 0.1);
        // About once in 60 taps: two seconds, 90 seconds, 40 minutes or 14 hours.
        if(random.Range(0, 60) == 0)
            LeaveFor(oneOf(std::array{2, 90, 40 * 60, 14 * 3600}));
        if(tap % 40 == 0 && !Levels().GetLevel() && Screens().size() == 1) // the way to the next level is long otherwise
        {
            EXPECT_TRUE(CounterCatchesUp()) << "after tap " << tap;
            GameEntry::DataManager().PlayerHpData.AddHp();
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        }
        // Between 0 and 0.6 seconds, so taps also fall into running animations.
        game.Pass(random.Range(0, 4) * 0.2);
        if(tap % 50 == 0)
            CheckPicture(tap);
        const std::string now = Situation();
        // Cuts off the numbers, so with SEED a line is printed only when the windows change.
        if(seed && now.substr(0, now.rfind(' ')) != before.substr(0, before.rfind(' ')))
            std::printf("%d %s\n", tap, now.c_str());
        // A single coin or tile that changes is progress and starts the count again.
        still = now == before ? still + 1 : 0;
        before = now;
    }
    if(still >= patience)
        hand.TakePicture(Format("stuck-{0}", GetParam().level));
    EXPECT_LT(still, patience) << "nothing leads on from " << before;
    EXPECT_EQ(log.errors, 0) << log.text;
}

// The last walk has everything unlocked, and begins on the Saturday after Christmas with the most activities at once.
INSTANTIATE_TEST_SUITE_P(Walks, TapperTest,
                         testing::Values(Walk{1, "ads=yes store=yes login=yes"}, Walk{11, "ads=no,300 store=fail,800 login=fail"},
                                         Walk{22, "ads=yes,500 store=yes,500 banner=yes"}, Walk{48, "ads=fail store=crash login=no"},
                                         Walk{120, "ads=yes,300 store=yes,300 login=yes", Noon(2026, 12, 26), true}));
