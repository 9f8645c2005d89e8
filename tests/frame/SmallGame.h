#pragma once
#include "engine/assets/Preferences.h"
#include "engine/base/Scheduler.h"
#include "engine/base/WallClock.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include <chrono>
#include <gtest/gtest.h>
#include <optional>
#include <thread>

// The services that most parts of the game need, with a clock that the test controls.
struct SmallGame
{
    explicit SmallGame(const std::string &file = "") : preferences(file) {}

    void Pass(double seconds, double frameTime = 1. / 60)
    {
        for(double passed = 0; passed < seconds; passed += frameTime)
        {
            device.Pass(frameTime);
            scheduler.Step(frameTime);
            preferences.Save();
        }
    }
    void Frame() { Pass(1. / 60); }

    // Waits in real time, for work outside the main thread. Returns false after the time-out.
    bool WaitFor(const std::function<bool()> &condition, double atMost = 10)
    {
        const auto begin = std::chrono::steady_clock::now();
        for(double seconds = 0, last = 0; seconds < atMost; last = seconds)
        {
            if(condition())
                return true;
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            Pass(seconds - last, seconds - last);
        }
        return false;
    }
    template <class T> T Get(Task<T> task)
    {
        std::optional<T> value;
        Finish(Keep(std::move(task), &value));
        return value.value_or(T());
    }
    void Finish(Task<> task)
    {
        EXPECT_TRUE(WaitFor([&] { return task.Done(); }, 60)); // on a busy machine, and where every third reply is lost
    }

private:
    template <class T> Task<> Keep(Task<T> task, std::optional<T> *value) { *value = co_await task; }

public:
    SettableClock device;
    Scheduler scheduler;
    Preferences preferences;
    Device services;
    GameEntry::Registered<Device> registeredServices{services};
    PlayerSettingComponent settings{preferences};
    EventComponent events;
    TimeComponent clock{device};
    GameEntry game;
};
