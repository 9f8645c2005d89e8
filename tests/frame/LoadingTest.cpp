/*
 * Runs the loading procedure and the change-scene curtain on a small UI and checks that neither
 * gets stuck. Steps, actions and events all write into done, which shows their order, while Pass
 * lets the game's time go by.
 */
#include "engine/base/Log.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/start/ProcedureLoading.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/frame/SmallUI.h"
#include "tests/support/Drawing.h"
#include <gtest/gtest.h>

using Step = ProcedureLoading::Step;

namespace
{
struct Loading : testing::Test, Trackable
{
    SmallUI game{CONTENT_DIR};
    SoundComponent sound{[](SoundType) { return ""; }};
    std::string done;

    Loading()
    {
        OffScreen();
        game.events.Subscribe<ChangeSceneStartAniEndEventArg>(*this, &Loading::OnCovered);
        game.events.Subscribe<ChangeSceneEndEventArg>(*this, &Loading::OnChanged);
    }
    void OnCovered() { done += "covered "; }
    void OnChanged() { done += "changed "; }
    // The word is taken by value, so the coroutine still has it after the wait.
    Task<> Note(std::string word, double seconds)
    {
        co_await Seconds(seconds);
        done += word + " ";
    }
    Task<bool> Yes() { co_return true; }
};
}

TEST_F(Loading, LeavesBehindWhatFailsOrHangs)
{
    Log::Watch log;
    // Steps run by rising number, not by their place in the list: 40 comes before 100. The fourth
    // value is a time limit in seconds, without which "endless" would hold up the rest.
    ProcedureLoading loading({
        {10, "good", [this] { return Note("good", 0.2); }},
        {20, "broken", [] { throw std::runtime_error("broken step"); }},
        {30, "endless", [this] { return Note("endless", 1e9); }, 1},
        {100, "afterwards", [this] { done += "afterwards "; }},
        {40, "last", [this] { done += "last "; }},
    });
    loading.openFirstLevel = [this] { return Yes(); };
    const Task<> running = loading.Run();
    EXPECT_TRUE(game.Shows(UISortingOrder::LoadingUI_UIView));
    // Enough for the 0.2 s of "good" and the 1 s after which "endless" is given up.
    game.Pass(3);
    EXPECT_TRUE(running.Done());
    EXPECT_FALSE(game.Shows(UISortingOrder::LoadingUI_UIView));
    EXPECT_EQ(done, "good last afterwards changed ");
    EXPECT_NE(log.text.find("broken step"), std::string::npos);
    EXPECT_NE(log.text.find("endless has not ended"), std::string::npos);
}

TEST_F(Loading, CurtainOpensWhenTheNewSceneIsThere)
{
    ChangeSceneUIPram pram;
    pram.openAction = [this] { return Note("left", 0); };
    pram.closeAction = [this] { return Note("built", 3); };
    game.ui.OpenUI(UISortingOrder::ChangeSceneUI_UIView, pram);
    // Has no effect while the curtain is there: "left" is heard once.
    game.ui.OpenUI(UISortingOrder::ChangeSceneUI_UIView, pram); // a second tap
    game.Pass(2);
    // The curtain has to survive this, as the new scene is still being built behind it.
    game.ui.ClearAll();
    EXPECT_EQ(done, "left covered ");
    EXPECT_TRUE(game.Shows(UISortingOrder::ChangeSceneUI_UIView));
    // Covers what is left of the 3 s of building; only then may "changed" be heard and the curtain
    // go.
    game.Pass(4);
    EXPECT_EQ(done, "left covered built changed ");
    EXPECT_FALSE(game.Shows(UISortingOrder::ChangeSceneUI_UIView));
}
