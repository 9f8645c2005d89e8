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
#include "engine/scene/Portrait.h"
#include "tests/Drawing.h"
#include "tests/Fonts.h"
#include "ui/Binders.h"
#include <algorithm>
#include <array>
#include <cstdlib>
#include <deque>
#include <epoxy/gl.h>
#include <fstream>
#include <functional>
#include <future>
#include <gtest/gtest.h>
#include <set>

using namespace gui;

namespace
{
// Builds every component of every UI package with the samples of its drawing, and writes pictures to look at: pictures/ui/<Package>/.
// SHOW=PauseUIWin draws only the components whose names contain this, and those on all their pages and on other screens.
class UIGallery : public testing::Test
{
protected:
    UIGallery()
    {
        TestFont();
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
        Picture place;
        EXPECT_TRUE(place.Unpack(*Bundle::Load(CONTENT_DIR "/home_cornershop.bundle")->Find("Home_CornerShop")));
        background = std::make_shared<Texture>(place);
    }

    // What the game puts there: rows, a background, goods.
    void Fill(Component &component)
    {
        if(auto *list = dynamic_cast<List *>(&component); list && list->Count() == 0)
            list->ShowSamples();
        if(auto *loader = dynamic_cast<Loader *>(&component); loader && loader->Empty() && loader->Width() > 64)
        {
            if(loader->Name() == "BG")
                loader->SetTexture(background);
            else if(loader->Name().find("Pivot") == std::string::npos)
                loader->SetTexture(goods.Get(std::array{"duck", "penguin", "teddy", "apple"}[std::size_t(loader->Width()) / 10 % 4]));
        }
        for(int i = 0; i < component.ChildCount(); ++i)
            if(auto *child = dynamic_cast<Component *>(&component.ChildAt(i)))
                Fill(*child);
    }

    void Draw(const std::string &url, const ComponentData &data, Vec2 screen, const std::string &variant,
              const std::function<void(Component &)> &prepare)
    {
        std::unique_ptr<Component> made = Component::Create(url);
        ASSERT_TRUE(made) << url;
        stage.SetScreen(int(screen.x), int(screen.y));
        stage.Root().RemoveChildren();
        Graph &paper = stage.Root().AddNew(std::make_unique<Graph>());
        paper.SetShape({.shape = 1, .fill = Color::Hex(0xcfe3d8)});
        paper.SetSize(stage.Size());
        Component &component = stage.Root().AddNew(std::move(made));
        // Parts hang over the edges: small ones get some room around, the others a whole screen
        const bool small = data.size.x < 800 && data.size.y < 500;
        if(data.size == Stage::Design)
            component.SetSize(stage.Size());
        else
            component.SetPosition(small ? Vec2{100, 100} : (stage.Size() - data.size) / 2);
        Fill(component);
        prepare(component);
        if(Transition *open = component.FindTransition("Open"))
        {
            open->Play();
            open->Stop();
        }
        for(int frame = 0; frame < 30; ++frame) // pages turn
            stage.Step(1 / 60.f);

        RenderTarget target(int(screen.x), int(screen.y), false);
        target.Begin();
        glClear(GL_COLOR_BUFFER_BIT);
        stage.Draw(canvas);
        target.End();
        const Picture whole = target.Read();
        Picture picture(small ? int(data.size.x) + 200 : whole.width, small ? int(data.size.y) + 200 : whole.height);
        for(int y = 0; y < picture.height; ++y)
            std::copy_n(whole.At(0, y), std::size_t(picture.width) * 4, picture.At(0, y));
        std::filesystem::create_directories("pictures/ui/" + url.substr(0, url.find('/')));
        if(saving.size() == 8)
            saving.pop_front();
        saving.push_back(std::async(std::launch::async, [picture, name = "ui/" + url + variant] { SavePicture(picture, name); }));
    }

    Window &window = OffScreen();
    Stage stage;
    Canvas canvas;
    std::vector<PackageData> packages;
    scene::Portraits goods{scene::Models::Load(CONTENT_DIR "/goods.bundle")};
    std::shared_ptr<const Texture> background;
    std::deque<std::future<void>> saving; // takes longer than drawing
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
            Draw(url, component, Stage::Design, "", [](Component &) {});
            if(!wanted)
                continue;
            for(const ControllerData &controller : component.controllers)
                for(int page = 0; page < int(controller.pages.size()); ++page)
                    Draw(url, component, Stage::Design, "-" + controller.name + std::to_string(page),
                         [&](Component &made) { made.FindController(controller.name)->Select(page); });
            if(component.size == Stage::Design)
                for(const auto &[name, screen] : {std::pair{"-tall", Vec2{1080, 2640}}, {"-wide", Vec2{1440, 1920}}})
                    Draw(url, component, screen, name, [](Component &) {});
        }
    stage.Root().RemoveChildren();
    EXPECT_EQ(log.errors, 0) << log.text;
}

// A text that code replaces has digits in its drawing, or data-key="".
TEST_F(UIGallery, EveryTextCanBeTranslated)
{
    std::set<std::string> keys;
    std::ifstream table(SOURCE_DIR "/content/texts/texts.csv");
    for(std::string line; std::getline(table, line);)
        keys.insert(line.starts_with('"') ? line.substr(1, line.find('"', 1) - 1) : line.substr(0, line.find(',')));
    const auto check = [&](const std::string &key, const std::string &where) {
        EXPECT_TRUE(key.empty() || keys.contains(key)) << where << ": \"" << key << "\" is not in content/texts/texts.csv";
    };
    for(const PackageData &package : packages)
        for(const ComponentData &component : package.components)
        {
            const std::string where = package.name + "/" + component.name;
            const auto checkAll = [&](const std::vector<gui::Value> &values) {
                for(const gui::Value &value : values)
                    check(value.property == Property::Key ? value.text : "", where);
            };
            for(const PageRule &rule : component.rules)
                checkAll({rule.value});
            for(const ElementData &element : component.elements)
            {
                check(element.key, where);
                checkAll(element.overrides);
                for(const ListData &list : element.lists)
                    for(const RowData &row : list.rows)
                        checkAll(row.overrides);
            }
        }
}
