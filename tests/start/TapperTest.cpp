/*
 * Lets a random walk play the game and checks that it neither stands still nor logs errors. Each
 * turn gathers the buttons of the topmost screen, taps a good, a button or just some point, lets a
 * little time pass and compares Situation with that of the turn before. The walk ends early when
 * 250 turns in a row have changed nothing.
 */
#include "data/PlayerGameData.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/gui/Button.h"
#include "tests/start/PlayTest.h"
#include <cstdlib>
#include <sstream>

// Somebody who taps whatever there is, without a thought. SEED in the environment repeats one walk, TAPS makes it longer.
struct TapperTest : PlayTest
{
    TapperTest() : PlayTest({.level = 12, .withGuides = true}) {}

    static void Collect(gui::Component &component, std::vector<gui::Object *> &buttons)
    {
        // A hidden child takes everything inside it out of the choice. A button is searched too
        // when it is a component, as it can hold further buttons.
        for(int i = 0; i < component.ChildCount(); ++i)
        {
            gui::Object &child = component.ChildAt(i);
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
               screen && screen->OnScreen() && screen->Url() != "GuiGameStage/TipUI")
                screens.push_back(screen);
        // Sorted from back to front, so the last one is the screen on top and the only one whose
        // buttons are offered. The tip is left out above, or it would pass for that screen.
        std::ranges::sort(screens, {}, &gui::Object::SortingOrder);
        return screens;
    }
    // What has to change now and then, or the player is stuck.
    std::string Situation()
    {
        // The screens' names with a space after each, then goods and coins, as in "A B 36/500".
        // The numbers stay behind the last space, because the printing below cuts them off there.
        std::string situation;
        for(const gui::Component *screen : Screens())
            situation += screen->Url() + " ";
        const Level *level = Levels().GetLevel();
        return situation + std::to_string(level ? level->board.Count() : 0) + "/" +
               std::to_string(GameEntry::DataManager().PlayerGameData.GoldCnt);
    }
};

TEST_F(TapperTest, NeverGetsStuckAndBreaksNothing)
{
    const char *seed = std::getenv("SEED"), *taps = std::getenv("TAPS");
    // Without SEED each run takes the same walk, so a failure can be repeated.
    Random random(seed ? std::uint64_t(std::atoi(seed)) : 7);
    ASSERT_TRUE(game.Start());
    // Begun after the start, so only lines logged during the walk are judged.
    const Log::Watch log;
    int still = 0;
    std::string before;
    const int count = taps ? std::atoi(taps) : 3000;
    for(int tap = 0; tap < count && still < 250; ++tap)
    {
        std::vector<gui::Object *> buttons;
        if(const auto screens = Screens(); !screens.empty())
            Collect(*screens.back(), buttons);
        // The upper end is not included, as the picks by size below need. So 0 to 3 go to the
        // goods, 4 to 8 to the buttons and 9 to any point. Without goods, the first four go to the
        // buttons as well.
        const int choice = random.Range(0, 10);
        // The level is asked for its goods only while it can be played, as there may be none at
        // other times.
        const Goods goods = Levels().CanPropClick() ? Levels().GetLevel()->board.FrontGoods() : Goods();
        if(choice < 4 && !goods.empty())
            Tap(*goods[std::size_t(random.Range(0, int(goods.size())))]);
        else if(choice < 9 && !buttons.empty())
            hand.Tap(*buttons[std::size_t(random.Range(0, int(buttons.size())))]);
        else
            hand.Tap({float(random.Range(0, 1080)), float(random.Range(0, 1920))});
        if(tap % 40 == 0 && !Levels().GetLevel() && Screens().size() == 1) // the way to the next level is long otherwise
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        game.Pass(random.Range(0, 4) * 0.2);
        const std::string now = Situation();
        // Prints a turn only when the screens have changed. Goods and coins are cut off first, or
        // almost every good taken would make a line.
        if(std::getenv("SEED") && now.substr(0, now.rfind(' ')) != before.substr(0, before.rfind(' ')))
            std::printf("%d %s\n", tap, now.c_str());
        // One change is enough to start the count again, so only an unbroken row of 250 ends the
        // walk.
        still = now == before ? still + 1 : 0;
        before = now;
    }
    if(still >= 250)
        hand.TakePicture("stuck");
    EXPECT_LT(still, 250) << "nothing leads on from " << before;
    std::string line, broken;
    for(std::istringstream lines(log.text); std::getline(lines, line);)
        if(line.find(" E ") != std::string::npos && line.find("there is no screen") == std::string::npos) // some are still to be built
            broken += line + "\n";
    // All error lines are gathered first, so that one failure shows the whole list.
    EXPECT_EQ(broken, "");
}
