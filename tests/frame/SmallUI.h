#pragma once
#include "engine/gui/Stage.h"
#include "frame/AssetBundleManager.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "tests/frame/SmallGame.h"

// A small game with a stage as large as the design, on which screens open. All texts are their keys.
struct SmallUI : SmallGame
{
    explicit SmallUI(const std::string &content = "nowhere") : resource(content, Worker::Mode::Immediate) {}

    void Pass(double seconds)
    {
        for(double passed = 0; passed < seconds - 0.001; passed += 0.05)
        {
            SmallGame::Pass(0.05, 0.05);
            stage.Step(0.05f);
        }
    }
    bool Shows(UISortingOrder screen) const { return ui.GetShowingUI(screen); }

    gui::Stage stage;
    AssetBundleManager resource;
    LanguageDataComponent language{[](const std::string &key, Language) { return &key; }};
    UIManager ui{(stage.SetScreen(1080, 1920), stage)};
};
