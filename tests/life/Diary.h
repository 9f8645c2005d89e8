#pragma once
#include "engine/app/App.h"
#include "engine/app/Hand.h"
#include "engine/base/Text.h"
#include "engine/gui/Component.h"
#include "frame/ui/UIManager.h"
#include "game/flow/GameController.h"
#include "tools/play/WindowCloser.h"
#include <set>

// Notes what a player meets for the first time, and saves a picture of each window when it first opens.
class Diary
{
public:
    void Watch(App &app) // again after each restart
    {
        app.stepped.Add(this, [this, &app](float) { Look(app); });
    }
    bool Note(const std::string &name, std::int64_t period = 0) // returns true if it is new
    {
        if(!known.insert(Format("{0} {1}", name, period)).second)
            return false;
        news += name + ' ';
        return true;
    }
    std::string TakeNews() // since the last call
    {
        return std::exchange(news, {}) + Format("and {0} new goods", std::exchange(goods, 0));
    }

private:
    void Look(App &app)
    {
        const GameController &levels = GameEntry::GameController();
        if(levels.GetLevel() && levels.GetPlayLevelIndex() != lastLevel)
        {
            lastLevel = levels.GetPlayLevelIndex();
            for(const auto &[kind, name] : levels.GetLevel()->board.modeNames)
                goods += known.insert(name).second;
        }

        const auto window = WindowCloser::TopWindow();
        frames = window == top ? frames + 1 : 0;
        top = window;
        if(!window || frames != 24) // 0.4 seconds: it has opened, and nobody has tapped it yet
            return;
        const std::string url = GameEntry::UIManager().GetShowingUI(*window)->GetRootGcom()->Url(), name = url.substr(url.find('/') + 1);
        if(Note(name))
            Hand(app, "pictures/life").TakePicture(name);
    }

    std::set<std::string> known;
    std::string news;
    std::optional<UISortingOrder> top;
    int frames = 0, goods = 0, lastLevel = 0;
};
