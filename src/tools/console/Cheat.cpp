/*
 * Runs the debug console as two views on the stage root: a small frame rate label and a full
 * window with tabs, of which one is visible at a time. Select changes the page and ShowPage fills
 * its rows, while Update runs on each step of the app to measure the frame rate and refresh what
 * changes by itself. The log and the tunables are kept by their own objects; the other pages are
 * built anew from an InfoPage whenever they are shown. The destructor undoes the subscription, the
 * views and the package in that order.
 */
#include "tools/console/Cheat.h"
#include "data/tables/ToolTexts.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/assets/Bundle.h"
#include "engine/gui/Package.h"
#include "frame/Device.h"
#include "tools/console/InfoPages.h"
#include "ui/Binders.h"
#include "ui/GuiConsole/UI_CheatAction.h"
#include "ui/GuiConsole/UI_CheatCompact.h"
#include "ui/GuiConsole/UI_CheatLine.h"
#include "ui/GuiConsole/UI_CheatWindow.h"

using namespace GuiConsole;

static constexpr int aboveAllScreens = 1'000'000'000;

// The package has to be loaded and its classes bound before a view can be created. This runs while
// compact is initialised, and since compact is declared before window, both are ready for the
// window too.
static UI_CheatCompact &CreateCompact(App &app, const std::string &content)
{
    if(!gui::Packages::Add(Bundle::Load(content + "/uiconsole.bundle")))
        throw std::runtime_error("The console's files are missing in " + content);
    GuiConsoleBinder::BindAll();
    return app.stage.Root().AddNew(UI_CheatCompact::CreateInstance());
}

// In the order of DisplayWindowType.
static std::array<UI_CheatButton *, 8> TabsOf(UI_CheatWindow &window)
{
    // Both loops over this array turn the index into a DisplayWindowType, so an entry in the wrong
    // place would open and highlight the wrong page.
    return {&window.m_FPS,    &window.m_Console, &window.m_PlayerData, &window.m_Memory,
            &window.m_System, &window.m_Screen,  &window.m_Quality,    &window.m_Environment};
}

Cheat::Cheat(App &app, const std::string &content)
    : compact(CreateCompact(app, content)), window(app.stage.Root().AddNew(UI_CheatWindow::CreateInstance())), app(app),
      targetFrameRate(app.window.Describe().refreshRate), lastFrame(app.scheduler.RealNow()), log(app.clock)
{
    compact.SetSortingOrder(aboveAllScreens);
    window.SetSortingOrder(aboveAllScreens);
    window.SetOpaque(true);
    // Tapping the small label opens the window, and the window's own FPS tab leads back to the
    // label.
    compact.m_FPS.OnClick([this] { Select(DisplayWindowType::PlayerData); });
    int page = 0;
    // The capture evaluates page++ when the lambda is made, so each tab keeps its own type.
    for(UI_CheatButton *tab : TabsOf(window))
        tab->OnClick([this, type = DisplayWindowType(page++)] { Select(type); });
    log.Bind(window);
    Select(DisplayWindowType::FPS);
    // Comes last, so that no step reaches Update before the log is bound and a page is selected.
    app.stepped.Add(this, [this](float) { Update(); });
}

Cheat::~Cheat()
{
    // The app outlives the console, so the callback with its pointer to this object has to go
    // first.
    app.stepped.Remove(this);
    compact.RemoveFromParent();
    window.RemoveFromParent();
    gui::Packages::Remove("GuiConsole");
}

void Cheat::Update()
{
    const double now = app.scheduler.RealNow();
    // The exchange stores the new time and returns the old one, so the difference is the length of
    // the last frame in real time.
    fps.Calculate(now - std::exchange(lastFrame, now));
    // Only the label that can be seen is updated.
    gui::Text &rate = (windowType == DisplayWindowType::FPS ? compact.m_FPS : window.m_FPS).m_title;
    rate.SetText(Format("FPS:{0}", fps.Value()));
    rate.SetColor(fps.ColorFor(targetFrameRate));

    // The layout and the page are made again only when the window's size differs from the one they
    // were made for.
    if(const Vec2 pixels = {float(app.window.Width()), float(app.window.Height())}; std::exchange(screen, pixels) != pixels)
    {
        // The notch is given in pixels and the stage works in units: 90 pixels at 2 pixels per
        // unit move both views down by 45, and the window loses the same height.
        const float notch = float(GameEntry::Device().GetNotchHeight()) / app.stage.PixelsPerUnit();
        compact.SetY(notch);
        window.SetY(notch);
        window.SetSize(app.stage.Size() - Vec2{0, notch});
        ShowPage();
    }
    // Only these two pages follow the game by themselves. The others keep their values until they
    // are selected again, the size changes or an action runs.
    if(windowType == DisplayWindowType::Console)
        log.Draw(window);
    else if(windowType == DisplayWindowType::PlayerData)
        tunables.RefreshValues(window.m_Rows);
}

void Cheat::Select(DisplayWindowType type)
{
    windowType = type;
    compact.SetVisible(type == DisplayWindowType::FPS);
    window.SetVisible(type != DisplayWindowType::FPS);
    int page = 0;
    for(UI_CheatButton *tab : TabsOf(window))
        tab->m_Chosen.SetVisible(DisplayWindowType(page++) == type);
    window.m_Page.Select(type == DisplayWindowType::Console ? "log" : "list");
    ShowPage();
}

void Cheat::ShowPage()
{
    // Empties the list for every page, including the two that add no rows. RefreshValues also
    // depends on this, since it matches rows and tunables by index.
    window.m_Rows.RemoveRows();
    switch(windowType)
    {
    case DisplayWindowType::FPS:
    case DisplayWindowType::Console:
        return;
    case DisplayWindowType::PlayerData:
        window.m_Heading.SetText(tunables.Title());
        return tunables.Show(window.m_Rows);
    case DisplayWindowType::Memory:
        return Show(CheatMemoryInfo());
    case DisplayWindowType::System:
        return Show(CheatSystemInfo(app));
    case DisplayWindowType::Screen:
        return Show(CheatScreenInfo(app));
    case DisplayWindowType::Quality:
        return Show(CheatQualityInfo());
    case DisplayWindowType::Environment:
        return Show(CheatEnvironmentInfo(app));
    }
}

void Cheat::Show(const InfoPage &page)
{
    window.m_Heading.SetText(page.title);
    for(const std::string &line : page.lines)
    {
        static constexpr std::string_view colon = "：";
        // Splits at the first full-width colon, so that only the label is translated: \"内存：512\"
        // becomes the English label, \": \" and 512. The colon takes three bytes in UTF-8, hence
        // colon.size() and not 1. A line without one is shown unchanged.
        const std::size_t end = line.find(colon);
        static_cast<UI_CheatLine &>(window.m_Rows.AddRow(UI_CheatLine::URL))
            .m_Text.SetWords(end == line.npos ? line : Format("{0}: {1}", English(line.substr(0, end)), line.substr(end + colon.size())));
    }
    for(const InfoPage::Action &action : page.actions)
    {
        gui::Button &button = static_cast<UI_CheatAction &>(window.m_Rows.AddRow(UI_CheatAction::URL)).m_Button;
        button.SetTitle(English(action.title));
        // Copies the action, because the page may be a temporary that is gone before the click.
        // ShowPage then builds the rows again to show the effect.
        button.OnClick([this, run = action.run] {
            run();
            ShowPage();
        });
    }
}
