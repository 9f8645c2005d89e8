#include "data/config/ConfigManager.h"
#include "data/tables/Activity_UIPositionInfo.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "tests/support/FakeActivity.h"
#include "tests/support/TestGame.h"
#include "ui/screens/home/ActivityLook.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include <benchmark/benchmark.h>
#include <list>

// From nothing to a home screen that can be played on, the window and the graphics card's work left out.
static void StartToHome(benchmark::State &state)
{
    Log::SetLevel(Log::Level::Error);
    for(auto _ : state)
    {
        TestGame game({.level = 2});
        game.Start();
    }
}
BENCHMARK(StartToHome)->Unit(benchmark::kMillisecond);

// Logic, layout and submission of a frame at home, with an activity on each of the fourteen places.
static void FrameAtHome(benchmark::State &state)
{
    Log::SetLevel(Log::Level::Error);
    TestGame game({.level = 100});
    game.app.dry = true;
    game.Start();
    std::list<FakeActivity> others;
    int side = 0;
    for(const auto &[type, look] : ActivityLook::All())
    {
        GameEntry::ConfigManager().activity_UIPositionInfoDic.Change()[int(type)].leftRight = ++side % 2;
        if(!Activity::Find(type))
            others.emplace_back(type, ActivityFace{.endTime = TimeComponent::Ts() + 86400, .count = 3, .limit = 4, .rank = 2});
    }
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    game.Pass(1);
    game.app.Draw(); // letters and pictures are made when they are first drawn
    const ActivityButtons &buttons = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>()->Middle().buttons;
    state.counters["buttons"] =
        double(std::ranges::count_if(ActivityLook::All(), [&](const auto &look) { return buttons.GetButtonByType(look.first); }));
    for(auto _ : state)
    {
        game.Pass(Hand::frame);
        game.app.Draw();
    }
}
BENCHMARK(FrameAtHome)->Unit(benchmark::kMicrosecond);
