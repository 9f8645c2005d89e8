/*
 * Checks how controllers, each with one page selected out of several, drive the elements of a
 * window. A tap on a tab selects a page, the rules for that page then change visibility, place or
 * the page of another controller, and leaving the page takes the change back. Further tests cover
 * progress bars, which stretch and label themselves by value and maximum, and how long a package
 * lasts. Steps moves time on by 0.1 seconds a step.
 */
#include "engine/base/Log.h"
#include "engine/gui/Text.h"
#include "tests/engine/Gui.h"
#include <stdexcept>

using namespace gui;

namespace
{
struct PagesTest : GuiTest
{
    // Three tabs, each a button for a page, and a badge that only the second one shows.
    static ComponentData Tabs()
    {
        ComponentData data{.name = "Tabs", .size = {900, 300}};
        // The number after the pages is the one selected at first, here 1 for home. The rules name
        // controllers, pages and elements by index, so a change of order here or in the elements
        // must be carried over to them.
        data.controllers = {{"Page", {"shop", "home", "team"}, 1}, {"Hard", {"False", "True"}}};
        for(int i = 0; i < 3; ++i)
        {
            data.elements.push_back(Element(Kind::Button, "tab" + std::to_string(i), {300.f * float(i), 0, 300, 100}));
            data.elements.back().source = "Test/Tab";
            data.elements.back().toggle = "Page=" + data.controllers[0].pages[std::size_t(i)];
        }
        data.elements.push_back(Element(Kind::Graph, "badge", {10, 150, 50, 50}));
        // The badge is element 3. Its two visibility rules must both agree: Page on 1 or 2, and
        // Hard not on True. The last rule reaches into tab0 and puts its look controller on page
        // 0, plain.
        data.rules = {
            {.controller = 0, .pages = {1, 2}, .element = 3, .value = {Property::Visible, 1}},
            {.controller = 1, .pages = {1}, .element = 3, .value = {Property::Visible, 0}},
            {.controller = 0, .pages = {2}, .element = 3, .value = {Property::X, 500}, .time = 0.5f, .ease = Ease::Linear},
            {.controller = 1, .pages = {1}, .element = 0, .value = {Property::Page, 0, 0, 0, 0, "look"}},
        };
        return data;
    }
    void Open()
    {
        ComponentData tab{.name = "Tab", .kind = Kind::Button, .size = {300, 100}, .toggle = "radio"};
        tab.controllers = {{"button", {"up", "down"}}, {"look", {"plain", "gold"}, 1}};
        // Added before Show, because the tabs of the window name this part as their source.
        parts.push_back(tab);
        window = &Show(Tabs());
        page = window->FindController("Page");
        hard = window->FindController("Hard");
        badge = window->Find("badge");
    }
    Button &Tab(int i) { return *window->Find<Button>("tab" + std::to_string(i)); }
    Component *window = nullptr;
    Controller *page = nullptr, *hard = nullptr;
    Object *badge = nullptr;
};
}

TEST_F(PagesTest, ThePageHasChangedBeforeItsButtonTells)
{
    Open();
    EXPECT_TRUE(Tab(1).Selected());
    std::string seen;
    int changes = 0;
    page->Changed().Add(this, [&] { ++changes; });
    Tab(2).OnClick([&] { seen = page->PageName(); });
    Tap(Tab(2));
    EXPECT_EQ(seen, "team");
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(Tab(1).Selected());
    EXPECT_EQ(Tab(2).FindController("button")->PageName(), "down");
    Tab(2).Click();
    EXPECT_EQ(changes, 1) << "it is on that page already";
    // Nobody is told of this change, so the count stays at 1, yet the tab of page 0 must follow.
    page->SelectSilently(0);
    EXPECT_TRUE(Tab(0).Selected());
    EXPECT_EQ(changes, 1);
}

TEST_F(PagesTest, VisibleWhereAllControllersAgreeAndCodeDoesNotHideIt)
{
    Open();
    struct Case
    {
        int page;
        const char *hard;
        // The last case selects -1, no page at all, which the rule for pages 1 and 2 does not
        // cover, so the badge is hidden.
        bool visible, seen;
    } cases[] = {{0, "False", true, false}, {1, "False", true, true},   {2, "False", true, true},
                 {2, "True", true, false},  {2, "False", false, false}, {-1, "False", true, false}};
    for(const Case &c : cases)
    {
        page->Select(c.page);
        hard->Select(c.hard);
        badge->SetVisible(c.visible);
        EXPECT_EQ(badge->OnScreen(), c.seen) << c.page << c.hard << c.visible;
    }
    EXPECT_THROW(hard->Select("true"), std::invalid_argument);
    // An index past the end selects the last page.
    page->Select(77);
    EXPECT_EQ(page->Page(), 2);
}

TEST_F(PagesTest, AnElementReturnsToWhatCodeHasMadeOfIt)
{
    Open();
    badge->SetX(100);
    page->Select("team");
    Steps(2);
    // Two steps are 0.2 of the rule's 0.5 seconds: 100 + 400 * 0.4 = 260.
    EXPECT_NEAR(badge->X(), 260, 0.1) << "on its way from 100 to 500";
    page->Select("home");
    Steps(6);
    // Back to the 100 set by code, not to the 10 of the drawing.
    EXPECT_EQ(badge->X(), 100);
    window->SetVisible(false);
    page->Select("team");
    EXPECT_EQ(badge->X(), 500) << "nobody would see it move";

    EXPECT_EQ(Tab(0).FindController("look")->PageName(), "gold");
    hard->Select("True");
    EXPECT_EQ(Tab(0).FindController("look")->PageName(), "plain");
    hard->Select("False");
    EXPECT_EQ(Tab(0).FindController("look")->PageName(), "gold");
}

TEST_F(PagesTest, BarsShowWhatFitsAndKeepWhatTheyAreGiven)
{
    ComponentData data{.name = "Bar", .kind = Kind::ProgressBar, .size = {200, 20}};
    data.elements.push_back(Element(Kind::Graph, "bar", {10, 0, 180, 20}));
    data.elements.back().tie = {Tie::Stretch, Tie::Start};
    ProgressBar &bar = Show<ProgressBar>(data);
    bar.SetValue(150); // before its maximum is known
    // The value stays 150, but the bar is drawn no longer than full, which is 200 less a margin of
    // 10 on either side.
    EXPECT_EQ(bar.Find("bar")->Width(), 180);
    bar.SetMaximum(300);
    EXPECT_EQ(bar.Value(), 150);
    // 150 of 300 is half of 180. At a width of 400 the full length is 380, and half of that is
    // 190.
    EXPECT_EQ(bar.Find("bar")->Width(), 90);
    bar.SetWidth(400);
    EXPECT_EQ(bar.Find("bar")->Width(), 190);
    bool done = false;
    // The comparison is exact, so the tween has to end on the target itself, and the value must be
    // set before the callback runs.
    bar.TweenValue(299.7f, 0.25f, [&] { done = bar.Value() == 299.7f; });
    Steps(4);
    EXPECT_TRUE(done) << "exactly";
}

TEST_F(PagesTest, ABarWritesWhatItsDrawingShows)
{
    struct Case
    {
        // For 12 of 20, a percentage or an empty text becomes 60%, two numbers around a slash
        // become value and maximum with the spacing kept, and a lone number becomes the value.
        // Other text stays as drawn.
        const char *drawn, *written;
    } cases[] = {{"56%", "60%"}, {"", "60%"},        {"3/10", "12/20"},     {"1 / 2", "12 / 20"},
                 {"7", "12"},    {"Stars", "Stars"}, {"x3 of 4", "x3 of 4"}};
    for(const Case &c : cases)
    {
        ComponentData data{.name = "Bar", .kind = Kind::ProgressBar, .size = {200, 20}, .maximum = 20};
        data.elements.push_back(Element(Kind::Text, "title", {0, 0, 200, 20}));
        data.elements.back().texts.push_back({.text = c.drawn});
        ProgressBar &bar = Show<ProgressBar>(data);
        bar.SetValue(12);
        EXPECT_EQ(bar.Find<Text>("title")->GetText(), c.written);
        bar.RemoveFromParent();
        Steps(1);
    }
}

TEST_F(PagesTest, APackageLivesAsLongAsItIsUsed)
{
    Open();
    Packages::Remove("Test");
    EXPECT_FALSE(Packages::Has("Test"));
    EXPECT_TRUE(Packages::Create("Test/Tab")) << "its window may still need more of it";
    window->RemoveFromParent();
    // Objects taken from their parent are let go by the next step; with the window goes the last
    // use of the package.
    Steps(1);
    const Log::Watch log;
    EXPECT_FALSE(Packages::Create("Test/Tab"));
    EXPECT_EQ(log.errors, 1);
}
