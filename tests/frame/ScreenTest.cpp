/*
 * Follows screens through their life in the UI manager: opening, showing, hiding, closing, and
 * failing on the way. A test screen appends a word to one shared text at its steps, and the tests
 * compare that text, so the order counts as well. The screens are built from a small package made
 * in code, and game time passes only when a test lets it.
 */
#include "engine/base/Log.h"
#include "engine/gui/Package.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "tests/frame/SmallUI.h"
#include <gtest/gtest.h>

namespace
{
std::string told; // what the screens went through

struct UI_Window : gui::Component
{
    using Component::Component;
    static inline std::string url = "Test/Window";
    static std::unique_ptr<gui::Component> CreateInstance() { return Create(url); }
};

class Window : public ScreenOf<UI_Window>
{
public:
    // The data picks what the screen does while it opens. The note comes first, so a failed
    // opening is recorded too, while the close action is set only if nothing was thrown.
    void OnOpen(const std::string &data)
    {
        told += "open(" + data + ") ";
        if(data == "fail")
            throw std::runtime_error("a window that fails");
        if(data == "shut")
            CloseNoAni();
        if(data == "listen")
            GameEntry::Event().Subscribe<GoldUpdateEventArg>(*this, &Window::OnGold);
        if(data == "work")
            Run(Work());
        SetCloseAction([] { told += "closed "; });
    }
    Task<> Work()
    {
        // Lives in the routine, so the lock ends with it, whether the routine finishes or is
        // dropped halfway.
        const InputLock lock(*this);
        co_await Seconds(1);
        told += "worked ";
    }
    void OnGold() { told += "gold "; }

    void OnEnable() override { told += "enable "; }
    void OnLanguage() override { told += "language "; }
    void OnShow() override { told += "show "; }
    void OnDisable() override { told += "disable "; }
    void OnCloseHandle() override { told += "closing "; }
    void UpdateBySecond() override { told += "second "; }
};
const Screen<Window> window(UISortingOrder::PauseUIWin_UIView);

// Opens another screen and closes itself in its update, while the manager goes through all screens.
class Opener : public ScreenOf<UI_Window>
{
    void Update() override
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::PauseUIWin_UIView, "tick");
        CloseNoAni();
    }
};
const Screen<Opener> opener(UISortingOrder::MainMenu_UIView);

struct Screens : testing::Test
{
    static constexpr UISortingOrder screen = UISortingOrder::PauseUIWin_UIView;
    SmallUI game;
    UIManager &ui = game.ui;

    Screens()
    {
        // The text outlives a test, so what the last one left must go.
        told.clear();
        AddPackage(true);
    }
    ~Screens() override { gui::Packages::Remove("Test"); }

    // Describes a window with a mask to click and, if asked, a closing transition that takes alpha
    // from 1 to 0 in 0.2 seconds. An earlier package of the same name is removed first, so a test
    // can replace the one from the constructor.
    static void AddPackage(bool withTransition)
    {
        gui::ComponentData data;
        data.name = "Window";
        data.size = {1080, 1920};
        gui::ElementData mask;
        mask.name = "CloseMask";
        mask.size = data.size;
        data.elements = {mask};
        if(withTransition)
        {
            gui::TransitionData transition;
            transition.name = "CloseTr";
            transition.length = 0.2f;
            transition.tweens = {{.time = 0.2f, .from = {gui::Property::Alpha, 1}, .to = {gui::Property::Alpha, 0}}};
            data.transitions = {transition};
        }
        gui::Packages::Remove("Test");
        gui::Packages::Add(gui::PackageData{"Test", {data}, {}, 0});
    }
    // Returns the text and empties it, so that a check sees only what happened since the last one.
    std::string Told() { return std::exchange(told, ""); }
};
}

TEST_F(Screens, LiveFromOpeningToClosing)
{
    BaseUIView *view = ui.OpenUI(screen, "first");
    ASSERT_TRUE(view);
    EXPECT_EQ(Told(), "open(first) enable language show ");
    // An open screen gets the new data but is not built or shown again.
    EXPECT_EQ(ui.OpenUI(screen, "again"), view);
    EXPECT_EQ(Told(), "open(again) ");
    game.Pass(1.1);
    EXPECT_EQ(Told(), "second ");

    ui.HideUI(screen);
    EXPECT_FALSE(ui.GetShowingUI(screen));
    ui.ShowUI(screen);
    EXPECT_EQ(Told(), "disable enable language show ");

    view->Close();
    // The second call adds nothing. The screen still shows until its transition of 0.2 seconds is
    // over.
    view->Close();
    EXPECT_EQ(Told(), "closing ");
    EXPECT_TRUE(view->IsShowing());
    game.Pass(0.4);
    EXPECT_EQ(Told(), "disable closed ");
    EXPECT_FALSE(view->GetRootGcom());
    view->Close();
    ui.CloseUI(screen);
    EXPECT_EQ(Told(), "");
}

TEST_F(Screens, KeepTouchesFromWhatLiesBeneathUntilTheyAreGone)
{
    int taps = 0;
    gui::Component &beneath = game.stage.Root().AddNew(std::make_unique<gui::Component>());
    beneath.SetSize({1080, 1920});
    beneath.OnClick([&taps] { ++taps; });
    const auto tap = [&](double time) {
        game.stage.TouchBegin({500, 500}, time);
        game.stage.TouchEnd({500, 500}, time);
    };
    ui.OpenUI(screen, "first")->Close();
    // The tap comes before the step, so each one falls while the closing screen still shows. The
    // tap at 99 is the first after it.
    for(int time = 0; ui.GetShowingUI(screen); ++time)
    {
        tap(time);
        game.Pass(0.05);
    }
    EXPECT_EQ(taps, 0);
    tap(99);
    EXPECT_EQ(taps, 1);
}

TEST_F(Screens, OpenAnewWhileTheyAreClosing)
{
    ui.OpenUI(screen, "first")->Close();
    game.Pass(0.1);
    Told();
    // Halfway through the transition. The old window must end at once, before the new one opens.
    ui.OpenUI(screen, "second");
    EXPECT_EQ(Told(), "disable closed open(second) enable language show ");
    // Longer than the transition, so an old closing that was still under way would show by ending
    // the new window.
    game.Pass(1);
    EXPECT_TRUE(ui.GetShowingUI(screen));
}

TEST_F(Screens, EndTheirRoutinesSubscriptionsAndLocks)
{
    BaseUIView *view = ui.OpenUI(screen, "work");
    const auto isLocked = [&] { return view->GetRootGcom()->Find("InputShield") || !view->GetRootGcom()->Touchable(); };
    EXPECT_TRUE(isLocked());
    game.Pass(1.1);
    EXPECT_FALSE(isLocked());
    EXPECT_NE(Told().find("worked"), std::string::npos);

    // Leaves a routine waiting halfway, to see that closing the screen ends it.
    ui.OpenUI(screen, "work");
    ui.OpenUI(screen, "listen");
    const Weak<BaseUIView> held = view;
    game.events.FireNow(GoldUpdateEventArg{});
    // A hidden screen hears no events, so gold is told once and not twice.
    ui.HideUI(screen);
    game.events.FireNow(GoldUpdateEventArg{});
    EXPECT_EQ(Told(), "open(work) open(listen) gold disable ");
    ui.CloseUI(screen);
    EXPECT_FALSE(held);
    ui.OpenUI(screen, "new");
    Told();
    // Neither the subscription nor the routine of the closed window may speak. The 1.1 seconds
    // would have been enough for the routine to tell "worked".
    game.events.FireNow(GoldUpdateEventArg{});
    game.Pass(1.1);
    EXPECT_EQ(Told(), "second ");
    EXPECT_FALSE(isLocked());
}

TEST_F(Screens, CanAlwaysBeClosed)
{
    AddPackage(false);
    BaseUIView *view = ui.OpenUI(screen, "first");
    Told();
    // Without a transition, all steps of closing happen within the click.
    view->GetRootGcom()->Find("CloseMask")->Click();
    EXPECT_FALSE(view->IsShowing());
    EXPECT_EQ(Told(), "closing disable closed ");
    ui.OpenUI(screen, "shut");
    EXPECT_FALSE(ui.GetShowingUI(screen));
}

TEST_F(Screens, CloseAtOnceIfTheyFailToOpen)
{
    const Log::Watch log;
    EXPECT_FALSE(ui.OpenUI(screen, "fail"));
    EXPECT_NE(log.text.find("a window that fails"), std::string::npos);
    // The window takes text, so a number is refused before OnOpen runs and leaves no note.
    EXPECT_FALSE(ui.OpenUI(screen, 5));
    EXPECT_NE(log.text.find("opened with"), std::string::npos);
    EXPECT_EQ(Told(), "open(fail) ") << "no further step may rely on what was not built";
    ui.OpenUI(screen, "first");
    EXPECT_FALSE(ui.OpenUI(screen, "fail")) << "new data for an open window";
    EXPECT_FALSE(ui.GetShowingUI(screen));
}

TEST_F(Screens, MayOpenAndCloseOthersInsideATick)
{
    ui.OpenUI(UISortingOrder::MainMenu_UIView);
    game.Pass(0.1);
    EXPECT_FALSE(ui.GetShowingUI(UISortingOrder::MainMenu_UIView));
    EXPECT_TRUE(ui.GetShowingUI(screen));
    EXPECT_TRUE(ui.GetShowingUI<Window>());
    ui.ClearAll();
    EXPECT_FALSE(ui.GetShowingUI(screen));
}

TEST_F(Screens, ThatCannotBeBuiltHarmNobody)
{
    Log::Watch log;
    gui::Packages::Remove("Test");
    EXPECT_FALSE(ui.OpenUI(screen, "first"));
    EXPECT_FALSE(ui.OpenUI(UISortingOrder::ShopUI_UIView));
    EXPECT_GE(log.errors, 2);
    // A failed attempt must leave nothing behind that blocks a later one.
    AddPackage(true);
    EXPECT_TRUE(ui.OpenUI(screen, "first"));
}
