#pragma once
#include "engine/base/Scheduler.h"
#include "engine/gui/Button.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Transition.h"
#include "engine/gui/Tween.h"
#include <gtest/gtest.h>

// For tests of the UI toolkit: a stage as large as the design, and short ways to describe what stands on it.
struct GuiTest : testing::Test
{
    GuiTest() { stage.SetScreen(1080, 1920); }
    ~GuiTest() override { gui::Packages::Remove("Test"); }

    void Steps(int frames, float seconds = 0.1f)
    {
        for(int i = 0; i < frames; ++i)
        {
            scheduler.Step(seconds);
            stage.Step(seconds);
        }
    }
    void Tap(Vec2 place)
    {
        time += 1;
        stage.TouchBegin(place, time);
        stage.TouchEnd(place, time + 0.05);
    }
    void Tap(const gui::Object &object) { Tap(object.Center()); }

    static gui::ElementData Element(gui::Kind kind, std::string name, Rect place)
    {
        gui::ElementData data;
        data.kind = kind;
        data.name = std::move(name);
        data.position = place.Corner();
        data.size = place.Size();
        if(kind == gui::Kind::Graph)
            data.graphs.push_back({.shape = gui::Shape::Rectangle});
        return data;
    }
    // Puts the component on the stage, in a package of its own.
    template <class T = gui::Component> T &Show(gui::ComponentData data)
    {
        gui::PackageData package;
        package.name = "Test";
        const std::string url = "Test/" + data.name;
        package.components = parts;
        package.components.push_back(std::move(data));
        gui::Packages::Add(std::move(package));
        return static_cast<T &>(stage.Root().AddChild(gui::Packages::Create(url)));
    }

    Scheduler scheduler;
    gui::Stage stage;
    std::vector<gui::ComponentData> parts; // that the shown one is made of
    double time = 0;
};
