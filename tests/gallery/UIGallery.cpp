#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Transition.h"
#include "tests/Drawing.h"
#include "tests/Fonts.h"
#include "ui/Binders.h"
#include <algorithm>
#include <cstdlib>
#include <epoxy/gl.h>
#include <fstream>
#include <gtest/gtest.h>

using namespace gui;

namespace
{
// Builds every component of every UI package with the samples of its drawing, and writes pictures to look at: pictures/ui/<Package>/.
// SHOW=PauseUIWin draws only the components whose names contain this, and those on all their pages.
class UIGallery : public testing::Test
{
protected:
    UIGallery()
    {
        TestFont();
        stage.SetScreen(int(Stage::Design.x), int(Stage::Design.y));
        std::ifstream table(SOURCE_DIR "/content/ui/packages.csv");
        std::string line;
        std::getline(table, line);
        while(std::getline(table, line))
        {
            const std::vector<std::string> cells = Split(line, ',');
            const auto bundle = Bundle::Load(CONTENT_DIR "/" + cells.at(1) + ".bundle");
            PackageData package;
            EXPECT_TRUE(Packages::Add(bundle) && BindUIClasses(cells[0]) && Read(*bundle->Find("package"), package)) << cells[0];
            packages.push_back(std::move(package));
        }
    }

    static void FillLists(Component &component)
    {
        if(auto *list = dynamic_cast<List *>(&component))
            list->ShowSamples();
        for(int i = 0; i < component.ChildCount(); ++i)
            if(auto *child = dynamic_cast<Component *>(&component.ChildAt(i)))
                FillLists(*child);
    }

    void Draw(const std::string &url, const ComponentData &data, const std::string &controller, int page)
    {
        std::unique_ptr<Component> made = Component::Create(url);
        ASSERT_TRUE(made) << url;
        stage.Root().RemoveChildren();
        // Parts hang over the edges: small ones get some room around, the others a whole screen
        const bool small = data.size.x < 800 && data.size.y < 500;
        const Vec2 place = small ? Vec2(100, 100) : (Stage::Design - data.size) / 2;
        Graph &paper = stage.Root().AddNew(std::make_unique<Graph>());
        paper.SetShape({.shape = 1, .fill = Color::Hex(0xcfe3d8)});
        paper.SetSize(Stage::Design);
        Component &component = stage.Root().AddNew(std::move(made));
        component.SetPosition(place);
        FillLists(component);
        if(!controller.empty())
            component.FindController(controller)->Select(page);
        if(Transition *open = component.FindTransition("Open"))
        {
            open->Play();
            open->Stop();
        }
        for(int frame = 0; frame < 30; ++frame) // pages turn
            stage.Step(1 / 60.f);

        RenderTarget target(int(Stage::Design.x), int(Stage::Design.y), false);
        target.Begin();
        glClearColor(1, 1, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        stage.Draw(canvas);
        target.End();
        const Picture whole = target.Read();
        Picture picture(small ? int(data.size.x) + 200 : whole.width, small ? int(data.size.y) + 200 : whole.height);
        for(int y = 0; y < picture.height; ++y)
            std::copy_n(whole.At(0, y), std::size_t(picture.width) * 4, picture.At(0, y));
        std::filesystem::create_directories("pictures/ui/" + url.substr(0, url.find('/')));
        SavePicture(picture, "ui/" + url + (controller.empty() ? "" : "-" + controller + std::to_string(page)));
    }

    Window &window = OffScreen();
    Stage stage;
    Canvas canvas;
    std::vector<PackageData> packages;
};
}

TEST_F(UIGallery, EveryComponentCanBeBuilt)
{
    const char *wanted = std::getenv("SHOW");
    Log::Watch log;
    for(const PackageData &package : packages)
        for(const ComponentData &component : package.components)
        {
            const std::string url = package.name + "/" + component.name;
            if(wanted && url.find(wanted) == std::string::npos)
                continue;
            Draw(url, component, "", 0);
            for(const ControllerData &controller : component.controllers)
                for(int page = 0; wanted && page < int(controller.pages.size()); ++page)
                    Draw(url, component, controller.name, page);
        }
    stage.Root().RemoveChildren();
    EXPECT_EQ(log.errors, 0) << log.text;
}
