/*
 * Builds the components of the UI packages and puts them on a stage, where tests can measure or
 * draw them. The constructor loads the packages named in a table and lists their components as
 * exhibits; opening one creates it, fits a window to the screen and fills its empty lists.
 * OnEveryPage then turns the controllers of the open component and puts each back to its own page.
 * Exhibits refer into the loaded packages, and an opened component lives only until the stage is
 * emptied, as Open does.
 */
#include "tests/gallery/Gallery.h"
#include "data/tables/Csv.h"
#include "engine/base/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Controller.h"
#include "engine/gui/List.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/SafeArea.h"
#include "engine/gui/Text.h"
#include "engine/gui/Transition.h"
#include "tests/support/Fonts.h"
#include "ui/Binders.h"
#include <epoxy/gl.h>
#include <fstream>
#include <pugixml.hpp>
#include <set>

using namespace gui;

Gallery::Gallery()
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
        // The steps depend on each other, so the first that fails skips the rest. The test then
        // counts as failed but goes on, and the package is added with whatever was read, perhaps
        // nothing.
        EXPECT_TRUE(Packages::Add(bundle) && BindUIClasses(cells[0]) && Read(*bundle->Find("package"), package)) << cells[0];
        packages.push_back(std::move(package));
    }
    // A second loop, because each exhibit keeps a reference to a component inside packages, which
    // must not change any more.
    for(const PackageData &package : packages)
        for(const ComponentData &component : package.components)
            if(const std::string url = package.name + "/" + component.name; IsWanted(url))
                exhibits.push_back({url, component});
}

Gallery::~Gallery()
{
    // Members die in reverse order, so the packages and pictures would go before the stage.
    // Emptying it here lets the components die first.
    stage.Root().RemoveChildren();
    // The translator does not belong to this stage, so one set by a test would otherwise reach the
    // next.
    Text::SetTranslator({});
}

bool Gallery::IsWanted(const std::string &name)
{
    const char *wanted = std::getenv("SHOW");
    return !wanted || name.find(wanted) != std::string::npos;
}

Gallery::Exhibit Gallery::Named(const std::string &name) const
{
    for(const PackageData &package : packages)
        for(const ComponentData &component : package.components)
            if(component.name == name)
                return {package.name + "/" + name, component};
    throw std::runtime_error("no UI package has a " + name);
}

std::vector<LanguageInfo> Gallery::ReadTexts()
{
    std::vector<std::string> findings;
    return ReadCsvFolder<LanguageInfo>(SOURCE_DIR "/content/texts", findings);
}

// ---- showing ----

Component &Gallery::Open(const Exhibit &exhibit, const Screen &screen)
{
    stage.SetScreen(int(screen.size.x), int(screen.size.y));
    stage.Root().RemoveChildren();
    return OpenInFront(exhibit, screen);
}

Component &Gallery::OpenInFront(const Exhibit &exhibit, const Screen &screen)
{
    std::unique_ptr<Component> made = Component::Create(exhibit.url);
    if(!made)
        throw std::runtime_error(exhibit.url + " cannot be built");
    Component &component = stage.Root().AddNew(std::move(made));
    if(exhibit.IsWindow())
    {
        // Lowered and shortened by the same amount, a window still ends at the bottom: on a stage
        // 1900 high with a notch of 60, it starts at 60 and is 1840 high.
        component.SetY(screen.notch);
        component.SetSize(stage.Size() - Vec2{0, screen.notch});
        ReachUnderNotch(component, screen.notch);
    }
    Walk(component, [](Object &part) {
        if(auto *list = dynamic_cast<List *>(&part); list && list->Count() == 0)
            list->ShowSamples();
    });
    if(Transition *open = component.FindTransition("Open"))
    {
        // Stop right after Play leaves the end of the opening, with no time passing.
        open->Play();
        open->Stop();
    }
    stage.Step(0); // what was shown before is gone
    return component;
}

// Bundles do not keep what an <image> shows in its description: "duck" by id and width.
static std::map<std::pair<std::string, float>, std::string> ReadSamples()
{
    std::map<std::pair<std::string, float>, std::string> samples;
    for(const std::filesystem::path &file : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/content/ui"))
        if(pugi::xml_document description; file.extension() == ".svg" && description.load_file(file.c_str()))
            for(const pugi::xpath_node &found : description.select_nodes("//image[@id and @href]"))
            {
                const pugi::xml_node image = found.node();
                // insert keeps the first picture for an id and width. A missing width counts as 0,
                // and "img/duck.png" is stored as "duck".
                samples.insert({{image.attribute("id").value(), image.attribute("width").as_float()},
                                std::filesystem::path(image.attribute("href").value()).stem()});
            }
    return samples;
}

std::shared_ptr<const Texture> Gallery::Sample(const std::string &name)
{
    if(!std::isupper(name[0]))
    {
        if(!goods)
            goods = std::make_unique<scene::Portraits>(scene::Models::Load(CONTENT_DIR "/goods.bundle"));
        return goods->Get(name);
    }
    // [] adds an empty entry for a new name. If unpacking fails it stays empty, so null is
    // returned and the next call tries again.
    std::shared_ptr<const Texture> &background = backgrounds[name];
    if(Picture place; !background && place.Unpack(*Bundle::Load(CONTENT_DIR "/" + ToLower(name) + ".bundle")->Find(name)))
        background = std::make_shared<Texture>(place);
    return background;
}

void Gallery::FillPictures(Component &component)
{
    static const auto samples = ReadSamples();
    // A loader may have grown with the screen, so its width is tried as it is and without what the
    // stage has beyond the design. On a stage 100 wider, one drawn 500 wide may now be 600, and
    // 600 - 100 finds the sample.
    for(Loader *loader : All<Loader>(component))
        for(const float stretched : {0.f, stage.Size().x - Stage::Design.x})
            if(const auto sample = samples.find({loader->Name(), loader->Width() - stretched}); loader->Empty() && sample != samples.end())
                loader->SetTexture(Sample(sample->second));
}

void Gallery::Settle()
{
    for(int frame = 0; frame < 30; ++frame)
        stage.Step(1 / 60.f);
}

Picture Gallery::Draw(float scale)
{
    const Vec2 before = stage.Size() * stage.PixelsPerUnit(), pixels = before * scale;
    // Rounded up here and down for the target, so the stage covers all of the picture: 112.5
    // pixels give a screen of 113 and a target of 112.
    stage.SetScreen(int(std::ceil(pixels.x)), int(std::ceil(pixels.y)));
    RenderTarget target(int(pixels.x), int(pixels.y), false);
    target.Begin();
    glClearColor(0.81f, 0.89f, 0.85f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    // The clear colour stays set in OpenGL, so a later glClear would otherwise use that of the
    // backdrop.
    glClearColor(0, 0, 0, 0);
    stage.Draw(canvas);
    target.End();
    stage.SetScreen(int(before.x), int(before.y));
    return target.Read();
}

static void TurnPages(Component &component, const std::string &before, const std::function<void(const std::string &)> &look);

// Turns the pages of the visible parts, once for each kind of component.
static void TurnPagesOfParts(Component &component, const std::string &before, std::set<std::string> &done,
                             const std::function<void(const std::string &)> &look)
{
    for(int i = 0; i < component.ChildCount(); ++i)
    {
        auto *part = dynamic_cast<Component *>(&component.ChildAt(i));
        if(!part || !part->OnScreen() || dynamic_cast<List *>(part))
            continue;
        if(part->Url().empty())
            TurnPagesOfParts(*part, before, done, look);
        else if(done.insert(part->Url()).second)
            TurnPages(*part, before + part->Name() + ".", look);
    }
}

static void TurnPages(Component &component, const std::string &before, const std::function<void(const std::string &)> &look)
{
    std::set<std::string> done;
    TurnPagesOfParts(component, before, done, look);
    for(const ControllerData &data : Packages::FindComponent(component.Url())->controllers)
    {
        Controller &controller = *component.FindController(data.name);
        const int own = controller.Page();
        for(int page = 0; page < controller.PageCount() && data.name != "button"; ++page)
        {
            if(page == own)
                continue;
            controller.SelectSilently(page, true);
            const std::string name = before + data.name + "=" + controller.PageName();
            look(name);
            // A page can reveal parts that were hidden; kinds already done are skipped. Only the
            // last word of the prefix is carried on: with before "tab=1 Panel." and the name
            // "tab=1 Panel.state=2", parts get "tab=1 Panel.state=2 Panel." in front.
            TurnPagesOfParts(component, name + " " + before.substr(before.rfind(' ') + 1), done, look);
        }
        controller.SelectSilently(own, true);
    }
}

void Gallery::OnEveryPage(Component &component, const std::function<void(const std::string &page)> &look)
{
    look("");
    TurnPages(component, "", look);
}

// ---- measuring ----

void Gallery::Walk(Object &object, const std::function<void(Object &)> &visit)
{
    visit(object);
    if(auto *component = dynamic_cast<Component *>(&object))
        for(int i = 0; i < component->ChildCount(); ++i)
            Walk(component->ChildAt(i), visit);
}

std::string Gallery::PathOf(const Object &object)
{
    std::string path = object.Name().empty() ? "?" : object.Name();
    // Ends before the topmost object and its children, so the opened component itself is not
    // named. Parents without a name are left out.
    for(const Object *above = object.Parent(); above && above->Parent() && above->Parent()->Parent(); above = above->Parent())
        if(!above->Name().empty())
            path = above->Name() + "." + path;
    return path;
}

Rect Gallery::OnStage(const Object &object, const Rect &local)
{
    const Vec2 a = object.ToStage(local.Corner()), b = object.ToStage({local.Right(), local.Bottom()});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

bool Gallery::IsSeen(const Object &object)
{
    for(const Object *part = &object; part && object.OnScreen(); part = part->Parent())
        if(part->Alpha() <= 0 || part->Scale().x == 0 || part->Scale().y == 0)
            return false;
    return object.OnScreen();
}

bool Gallery::Scrolls(const Object &object)
{
    return object.Parent() && (dynamic_cast<const ScrollPane *>(object.Parent()) || Scrolls(*object.Parent()));
}

bool Gallery::Overlap(const Rect &a, const Rect &b, float margin)
{
    // With a margin of 2, spans from 0 to 10 and from 8 to 20 do not overlap yet; with 0, touching
    // edges do not either.
    return a.x + margin < b.Right() && b.x + margin < a.Right() && a.y + margin < b.Bottom() && b.y + margin < a.Bottom();
}
