#pragma once
#include "engine/assets/Preferences.h"
#include "engine/base/Scheduler.h"
#include "engine/base/WallClock.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"

// The least that most parts of the game stand on, with time that passes when the test says so.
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

    SettableClock device;
    Scheduler scheduler;
    Preferences preferences;
    Device services;
    PlayerSettingComponent settings{preferences};
    EventComponent events;
    TimeComponent clock{device};
    GameEntry game;
};
