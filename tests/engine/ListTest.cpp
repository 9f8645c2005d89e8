/*
 * Drives real List objects on a stage with a simulated finger and checks where they come to rest,
 * which rows exist and who is told. The fixture registers the row components and adds lists at the
 * corner of the stage, so touch places are also places in the list. Its time and the stage advance
 * together in Step, which the speed of a gesture depends on. The first half is about scrolling,
 * glides, clicks and nested lists; the second about making, measuring, placing and reusing rows.
 */
#include "engine/gui/List.h"
#include "tests/engine/Gui.h"

using namespace gui;

namespace
{
// Lists with rows that are 100 or 200 high, with a button, and inside a pager; and a finger with a given speed.
struct ListTest : GuiTest
{
    // The name of the package must stay Test, because the base class removes the package of that
    // name at the end.
    ListTest()
    {
        PackageData package{.name = "Test"};
        package.components = {{.name = "Row", .size = {400, 100}, .opaque = true},
                              {.name = "High", .size = {400, 200}, .opaque = true},
                              {.name = "Button", .kind = Kind::Button, .size = {400, 100}, .opaque = true},
                              {.name = "Page", .size = {1080, 1000}},
                              {.name = "Home", .size = {1080, 1000}, .controllers = {{"Page", {"shop", "home", "club"}}}}};
        ElementData pages{.kind = Kind::List, .name = "Pages", .size = {1080, 1000}};
        pages.lists = {{.item = "Test/Page", .layout = Layout::Pages, .scroll = 2, .pageController = "Page"}};
        package.components.back().elements = {pages};
        Packages::Add(std::move(package));
    }

    // Without a parent the list goes straight onto the stage.
    List &Add(ListData look, Vec2 size = {400, 1000}, Component *parent = nullptr)
    {
        ElementData data{.kind = Kind::List, .size = size};
        data.lists = {look};
        return (parent ? *parent : stage.Root()).AddNew(std::make_unique<List>(data));
    }
    static ListData Column(bool isVirtual = true) { return {.item = "Test/Row", .scroll = 1, .virtualRows = isVirtual}; }

    // Goes in slices of a sixtieth of a second, and a remainder costs a whole slice. Zero does
    // nothing, so a Swipe without a hold lifts the finger while it still has its speed.
    void Step(float seconds)
    {
        for(; seconds > 0; seconds -= 1 / 60.f)
        {
            time += 1 / 60.;
            stage.Step(1 / 60.f);
        }
    }
    // Moves a finger over this many frames and holds it still before lifting it.
    void Swipe(Vec2 from, Vec2 to, int frames = 10, float hold = 0)
    {
        stage.TouchBegin(from, time);
        for(int i = 1; i <= frames; ++i)
        {
            Step(1 / 60.f);
            stage.TouchMove(from + (to - from) * (float(i) / float(frames)), time);
        }
        Step(hold);
        stage.TouchEnd(to, time);
    }
    // Hides the Tap of the base class. Here the stage runs on while the finger is down, so a
    // gliding list has the time to move if the touch does not stop it.
    void Tap(Vec2 place)
    {
        stage.TouchBegin(place, time);
        Step(0.05f);
        stage.TouchEnd(place, time);
    }
};
}

// ---- scrolling ----

TEST_F(ListTest, FollowsTheFingerGlidesAndSpringsBack)
{
    List &list = Add(Column());
    list.SetCount(100);
    int ended = 0;
    list.ScrollEnded().Set([&] { ++ended; });

    // The finger goes up by 300 and rests before it lifts, so the list moves by about as much and
    // does not glide. The tolerance leaves room for the way a finger goes before it counts as
    // dragging.
    Swipe({200, 800}, {200, 500}, 10, 0.3f);
    EXPECT_NEAR(list.Offset().y, 300, 15);
    Step(0.1f);
    EXPECT_EQ(ended, 1);

    // The same way without the rest lets it glide on by more than 500.
    Swipe({200, 800}, {200, 500});
    const float letGo = list.Offset().y;
    Step(5);
    EXPECT_GT(list.Offset().y, letGo + 500);
    EXPECT_EQ(ended, 2);

    int pulled = 0;
    list.Pulled().Set([&] { ++pulled; });
    list.SetOffset({});
    // Pulled beyond its start, the content moves but the fraction stays 0. One second later it is
    // back, and the pull was told once.
    Swipe({200, 100}, {200, 900}, 10, 0.3f);
    EXPECT_GT(list.Content().Y(), 100); // it gives way
    EXPECT_EQ(list.Fraction().y, 0);
    Step(1);
    EXPECT_EQ(list.Content().Y(), 0);
    EXPECT_EQ(pulled, 1);

    Swipe({200, 900}, {200, 100}, 3);
    // Sets the place while the list still glides from the flick; the glide must not win.
    list.SetFraction({0, 1});
    EXPECT_EQ(list.Fraction().y, 1);
    EXPECT_TRUE(list.AtEnd());
}

TEST_F(ListTest, TellsNobodyThatItGlidesOnceItHasLeftTheStage)
{
    List &list = Add(Column());
    list.SetCount(100);
    int told = 0;
    list.Scrolled().Add(this, [&] { ++told; });
    list.SetOffset({0, 1000}, 1);
    Step(0.1f);
    // Reads and clears the counter in one go, so the last check counts only what is told after the
    // removal.
    EXPECT_GT(std::exchange(told, 0), 0);
    list.RemoveFromParent();
    Step(0.1f);
    EXPECT_EQ(told, 0);
}

TEST_F(ListTest, GoesAsFarOnASlowDisplay)
{
    float ends[2] = {};
    for(int i = 0; i < 2; ++i)
    {
        List &list = Add(Column());
        list.SetCount(1000);
        time += 1; // not a double tap
        Swipe({200, 800}, {200, 300});
        // Both runs last 6 seconds: 600 steps of 0.01 s, then 60 steps of 0.1 s.
        for(int frame = 0; frame < (i ? 60 : 600); ++frame)
            stage.Step(i ? 0.1f : 0.01f);
        ends[i] = list.Offset().y;
        list.RemoveFromParent();
    }
    EXPECT_NEAR(ends[0], ends[1], 15);
}

TEST_F(ListTest, AButtonInAListClicksOnlyWhenTheListStandsStill)
{
    List &list = Add({.item = "Test/Button", .scroll = 1, .virtualRows = true});
    int clicks = 0, row = -1;
    // A row may be used again for another index, so each rendering gives the button a handler with
    // its present index.
    list.SetRenderer([&](int index, Component &button) { button.OnClick([&, index] { ++clicks, row = index; }); });
    list.SetCount(100);
    Tap({200, 250});
    EXPECT_EQ(clicks, 1);
    // Rows are 100 high, so 250 lies in row 2.
    EXPECT_EQ(row, 2);
    Swipe({200, 860}, {200, 850}); // a trembling finger
    EXPECT_EQ(clicks, 2);
    Swipe({200, 800}, {200, 500}, 5);
    EXPECT_EQ(clicks, 2);
    Tap({200, 250}); // only stops it
    EXPECT_EQ(clicks, 2);
    const float stopped = list.Offset().y;
    Step(1);
    EXPECT_EQ(list.Offset().y, stopped);
    Tap({200, 250});
    EXPECT_EQ(clicks, 3);
    // The row follows from the place where the list was stopped: at an offset of 620, a tap at 250
    // hits 870, which is row 8.
    EXPECT_EQ(row, int((stopped + 250) / 100));
}

// After flicks of five strengths, at many moments: whoever sees the list move stops it, and whoever doesn't gets the row that was touched.
TEST_F(ListTest, ATapCountsAsSoonAsTheListSeemsToStandStill)
{
    List &pager = Add({.item = "Test/Page", .layout = Layout::Pages, .scroll = 2}, {1080, 1000});
    pager.SetCount(3);
    List &list = Add({.item = "Test/Button", .scroll = 1, .virtualRows = true}, {400, 1000}, pager.RowAt(0));
    int clicked = -1;
    list.SetRenderer([&](int index, Component &button) { button.OnClick([&, index] { clicked = index; }); });
    list.SetCount(60);
    int counted = 0;
    for(const float way : {60.f, 120.f, 240.f, 480.f, 900.f})
        for(float delay = 0.1f; delay < 2.5f; delay += 0.1f)
        {
            // Each round starts from the top and from rest, so only the strength and the delay
            // differ.
            list.SetOffset({});
            Step(0.6f);
            Swipe({200, 950}, {200, 950 - way}, 7);
            Step(delay);
            const float before = list.Offset().y;
            Step(1 / 60.f);
            // The way made in one frame, times 60, is the speed in units per second just before
            // the tap.
            const float met = list.Offset().y, speed = (met - before) * 60;
            clicked = -1;
            Tap({200, 500});
            SCOPED_TRACE("flick of " + std::to_string(way) + ", after " + std::to_string(delay) + " s at " + std::to_string(speed));
            // The tap holds the list where it is, whether or not it also counts as a click.
            EXPECT_EQ(list.Offset().y, met);
            // The border lies near 60, and speeds from 55 to 65 are too close to it to expect
            // either result. Above it the tap only stops the list; below it the row under the
            // finger is clicked.
            if(speed < 55 || speed > 65)
            {
                EXPECT_EQ(clicked, speed > 65 ? -1 : int((met + 500) / 100));
            }
            EXPECT_TRUE(delay < 2 || speed == 0) << "it does not creep on";
            // Counts clicks on a list that was still creeping. Without a few of them the loop
            // would have tested only lists at rest.
            counted += clicked >= 0 && speed > 0;
        }
    EXPECT_GT(counted, 4);

    list.SetOffset({});
    Swipe({200, 800}, {200, 700});
    Step(1);
    clicked = -1;
    const float slow = list.Offset().y;
    Swipe({200, 800}, {200, 500}, 10, 0.3f);
    EXPECT_NEAR(list.Offset().y, slow + 300, 15) << "it can still be dragged";
    EXPECT_EQ(clicked, -1);

    list.SetFraction({0, 1});
    Swipe({200, 800}, {200, 400}, 5);
    Step(0.1f);
    Tap({200, 500});
    EXPECT_EQ(clicked, -1) << "it still comes back from beyond its end";
    Step(0.5f);
    Swipe({200, 800}, {200, 400}, 5);
    Step(0.5f);
    // The end is at 60 * 100 - 1000 = 5000, so 550 is the middle of row 55. That still hits the
    // right row if the list is up to almost 50 away from its end.
    Tap({200, 550});
    EXPECT_EQ(clicked, 55);
    Step(0.3f);
    EXPECT_EQ(list.Content().Y(), -list.Range().y);
}

TEST_F(ListTest, TheDirectionDecidesWhoseGestureItIs)
{
    // A pager that moves sideways holds a column that moves up and down, whose first row holds a
    // strip that moves sideways again.
    List &pager = Add({.item = "Test/Page", .layout = Layout::Pages, .scroll = 2}, {1080, 1000});
    pager.SetCount(3);
    List &column = Add(Column(false), {1080, 1000}, pager.RowAt(0));
    column.SetCount(100);
    List &row = Add({.item = "Test/Row", .layout = Layout::Row, .scroll = 2}, {1080, 100}, column.RowAt(0));
    row.SetCount(5); // 2000 wide

    Swipe({500, 800}, {480, 300}, 10, 0.2f); // down the column
    EXPECT_GT(column.Offset().y, 400);
    EXPECT_EQ(pager.Offset().x, 0);
    column.SetOffset({});
    Step(0.1f);

    // The strip can move by 2000 - 1080 = 920, so it takes the whole gesture and the pager gets
    // nothing.
    Swipe({900, 50}, {300, 60}, 10, 0.2f); // the innermost that can move
    EXPECT_GT(row.Offset().x, 400);
    EXPECT_EQ(pager.Offset().x, 0);
    // At its end the strip has no way left, and the same gesture now belongs to the pager.
    row.SetFraction({1, 0});
    Step(0.1f);
    Swipe({900, 50}, {300, 60}, 10, 0.2f); // at its end the pager goes on
    Step(1);
    EXPECT_EQ(pager.Page(), 1);
    EXPECT_EQ(pager.Offset().x, 1080);
    EXPECT_EQ(column.Offset().y, 0);
}

TEST_F(ListTest, PagesAndTheirControllerFollowEachOther)
{
    auto made = Component::Create("Test/Home");
    Component &home = stage.Root().AddNew(std::move(made));
    List &pages = *home.Find<List>("Pages");
    Controller &controller = *home.FindController("Page");
    pages.SetCount(3);
    std::string told;
    controller.Changed().Set([&] { told += controller.PageName() + " "; });
    pages.ScrollEnded().Set([&] { told += "ended at " + std::to_string(pages.Page()) + " "; });

    Swipe({900, 500}, {500, 500}, 5);
    Step(1);
    // The controller changes first and the end of the movement is told after it.
    EXPECT_EQ(told, "home ended at 1 ");
    told.clear();
    // A silent selection moves the list too, to 2 * 1080, but the controller tells nobody.
    controller.SelectSilently(2);
    Step(1);
    EXPECT_EQ(pages.Offset().x, 2160);
    EXPECT_EQ(told, "ended at 2 ");
    told.clear();
    // The offset changes at once, while the end is told only with the next step.
    pages.ScrollToRow(0);
    EXPECT_EQ(pages.Offset().x, 0);
    Step(0.1f);
    EXPECT_EQ(told, "shop ended at 0 ");
    // 100 of 1080 with a rest before lifting is too little to turn the page, so it springs back.
    Swipe({900, 500}, {800, 500}, 20, 0.3f); // not far enough
    Step(1);
    EXPECT_EQ(pages.Offset().x, 0);
    stage.Wheel({500, 500}, {0, 1}); // pages do not turn with a wheel that asks for other rows
    stage.Wheel({500, 500}, {1, 0});
    Step(1);
    EXPECT_EQ(controller.Page(), 1);
    controller.Select(0);
    // Pages are as wide as the list, so after this page 1 starts at 1200 and no longer at 1080.
    pages.SetSize({1200, 1000}); // on a wider screen
    controller.Select(1);
    Step(1);
    EXPECT_EQ(pages.Offset().x, 1200);
    EXPECT_EQ(pages.RowAt(1)->Width(), 1200);
}

// ---- rows ----

TEST_F(ListTest, TenThousandRowsCostTheSeenOnes)
{
    List &list = Add(Column());
    int rendered = 0;
    list.SetRenderer([&](int, Component &) { ++rendered; });
    list.SetCount(10000);
    // A height of 1000 shows 10 rows of 100, and no others are rendered.
    EXPECT_EQ(rendered, 10);
    EXPECT_EQ(list.Range().y, 10000 * 100 - 1000);
    // Ends at an offset of 990, where rows 9 to 19 are in view. Ten rows came in on the way, so
    // with the first ten about 20 renderings are enough.
    for(int i = 0; i < 100; ++i)
        list.SetOffset({0, float(i) * 10});
    EXPECT_LE(rendered, 21);
    // Between two rows the view reaches into 11 of them, and rows that have left it must not pile
    // up.
    EXPECT_LE(list.Content().ChildCount(), 11);
    list.ScrollToRow(9999);
    EXPECT_TRUE(list.AtEnd());
    EXPECT_EQ(list.FirstVisible(), 9990);
    EXPECT_EQ(list.IndexOf(*list.RowAt(9995)), 9995);
    // A row out of view has no object, so callers must expect null.
    EXPECT_EQ(list.RowAt(5), nullptr);

    rendered = 0;
    list.SetCount(0);
    EXPECT_EQ(list.Content().ChildCount(), 0);
    // After a count of 0 the rows are rendered anew, even where the index was shown before.
    list.SetCount(20);
    EXPECT_EQ(rendered, 10);
}

TEST_F(ListTest, ShowsAllRowsInViewAlsoWhenItsEdgeLiesBetweenTwoRows)
{
    ListData look = Column();
    look.gap = {0, 20};
    List &list = Add(look);
    for(int count = 20; count < 60; ++count)
    {
        list.SetCount(count); // as in a chat, a row more
        // A row and its gap take 120, and the offsets from 0 to 110 before the end put the edge at
        // every tenth of a row, in gaps as well.
        list.SetOffset({0, list.Range().y - float(count % 12) * 10});
        for(int i = 0; i < count; ++i)
        {
            const Rect place = list.PlaceOf(i);
            // A row that only touches the edge is not in view.
            const bool isInView = place.Bottom() > list.Offset().y && place.y < list.Offset().y + list.Height();
            EXPECT_EQ(list.RowAt(i) != nullptr, isInView) << "row " << i << " of " << count << " at " << list.Offset().y;
        }
    }
}

TEST_F(ListTest, KnowsRowsOfSeveralKindsAndHeights)
{
    List &list = Add(Column());
    // An empty name stands for the list's own item. Rows 0, 3 and 6 are the high ones.
    list.SetKinds([](int index) { return index % 3 ? "" : "Test/High"; });
    list.SetRenderer([](int index, Component &row) {
        if(index == 4)
            row.SetHeight(350); // as long as its text
    });
    list.SetCount(9);
    // Rows 0 to 3 are 200, 100, 100 and 200 high. The height that the renderer gave row 4 then
    // pushes row 5 down to 950.
    EXPECT_EQ(list.RowAt(4)->Y(), 200 + 100 + 100 + 200);
    EXPECT_EQ(list.RowAt(5)->Y(), 600 + 350);
    EXPECT_EQ(list.Range().y, 3 * 200 + 5 * 100 + 350 - 1000);
    list.SetRowHeight(0, 1);
    EXPECT_EQ(list.RowAt(1)->Y(), 1);
    // A height of 0 takes the set height back, and row 0 is 200 high again.
    list.SetRowHeight(0, 0);
    EXPECT_EQ(list.RowAt(1)->Y(), 200);
    list.RowAt(1)->SetHeight(300);
    list.ResizeToFit();
    // Row 1 has grown from 100 to 300, which leaves four rows of 100. The sum is 1650, and the
    // list becomes as high as that.
    EXPECT_EQ(list.Height(), 3 * 200 + 4 * 100 + 350 + 300);
    EXPECT_EQ(list.RowAt(8)->Y(), list.Height() - 100);
}

TEST_F(ListTest, WhatIsSeenStaysWhenRowsAboveTurnOutHigher)
{
    List &list = Add(Column());
    // The list can count on only 100 for a row until it is rendered and turns out to be 170 high.
    list.SetRenderer([](int, Component &row) { row.SetHeight(170); });
    list.SetCount(50);
    list.ScrollToRow(49);
    EXPECT_TRUE(list.AtEnd());
    EXPECT_NEAR(list.RowAt(49)->ToStage({}).y, 1000 - 170, 0.01f);
    const float before = list.RowAt(47)->ToStage({}).y;
    // Drags down by 400 in small moves, which brings in rows from above. Each is 70 higher than
    // expected, and that must not push the rows in view away from the finger. Row 47 starts at 490
    // and stays above 1000, so it exists to the end. No step runs in between, so the moves alone
    // must put everything right.
    stage.TouchBegin({200, 100}, 0);
    for(int i = 1; i <= 20; ++i)
        stage.TouchMove({200, 100 + float(i) * 20}, i / 60.);
    EXPECT_NEAR(list.RowAt(47)->ToStage({}).y, before + 400 - 20, 21);
    stage.TouchEnd({200, 500}, 1);
}

// A chat that is filled again with one message more: the player goes on reading where he was.
TEST_F(ListTest, FilledAgainItCanBeScrolledBack)
{
    List &list = Add(Column());
    list.SetRenderer([](int index, Component &row) { row.SetHeight(index % 2 ? 90 : 250); });
    list.SetCount(50);
    // Visits each row once, so that the list has met all the heights.
    for(int i = 0; i < 50; ++i)
        list.ScrollToRow(i);
    // Two rows take 250 + 90 = 340, so nine pairs end at 3060 and 3210 lies in row 18. If each row
    // counted as 100 again after the refill, the same offset would lie in row 32.
    const Vec2 offset = {0, 3210};
    list.SetOffset(offset);
    const int first = list.FirstVisible();
    list.SetCount(0);
    list.SetCount(51);
    list.ScrollToRow(first);
    list.SetOffset(offset);
    EXPECT_EQ(list.FirstVisible(), first);
    EXPECT_EQ(list.Offset(), offset);

    // An exception from the renderer passes through SetCount, and the list must still be usable
    // afterwards. A null renderer is allowed and leaves the rows as they are made.
    list.SetRenderer([](int, Component &) { throw std::runtime_error("no such player"); });
    EXPECT_THROW(list.SetCount(3), std::runtime_error);
    list.SetRenderer(nullptr);
    list.SetCount(2);
    EXPECT_TRUE(list.RowAt(1));
}

TEST_F(ListTest, TellsTheClickedRowAfterItIsSelected)
{
    List &list = Add({.item = "Test/Button", .scroll = 1, .virtualRows = true});
    int other = 0;
    // Each rendering adds a handler under the same owner. Rows are used again, so handlers must
    // not gather on them; otherwise one tap would count more than once.
    list.SetRenderer([&](int, Component &row) { row.Clicked().Add(&list, [&](Touch &) { ++other; }); });
    list.SetCount(30);
    std::string told;
    list.RowClicked().Set([&](int index, Component &row) {
        // The plus appears only if the row is already selected when the click is told and is the
        // one that the list has at this index.
        told += std::to_string(index) + (index == list.Selected() && &row == list.RowAt(index) ? "+ " : "- ");
    });
    Tap({200, 350});
    // A click made by code is told like one from a finger.
    list.RowAt(5)->Click();
    EXPECT_EQ(told, "3+ 5+ ");
    list.ScrollToRow(29);
    list.SetOffset({}); // all rows were used again meanwhile
    other = 0;
    Tap({200, 50});
    EXPECT_EQ(other, 1);
}

TEST_F(ListTest, PlacesRowsInGridsAndStrips)
{
    // Rows are 400 x 100. In the first case two rows with gaps of 10 below a top of 5 give 5 + 2 *
    // 110 = 225. A grid 1000 wide takes two in a line, so the third starts a new line at 110; with
    // align 0 it is centred there, at (1000 - 400) / 2 = 300. A negative gap lets rows overlap: 2
    // * 70 = 140.
    struct Case
    {
        ListData look;
        int count;
        Vec2 third; // place of the third row in 1000 x 500
    } cases[] = {
        {{.layout = Layout::Column, .gap = {7, 10}, .top = 5}, 3, {0, 225}},
        {{.layout = Layout::Row, .gap = {10, 7}}, 3, {820, 0}},
        {{.layout = Layout::Grid, .gap = {10, 10}}, 3, {0, 110}},
        {{.layout = Layout::Grid, .align = 0, .gap = {10, 10}}, 3, {300, 110}},
        {{.layout = Layout::Grid, .columns = 1}, 3, {0, 200}},
        {{.layout = Layout::GridDown, .gap = {10, 10}, .left = 3}, 3, {3, 220}},
        {{.layout = Layout::GridDown, .columns = 2}, 3, {400, 0}},
        {{.layout = Layout::Row, .align = 1}, 2, {}},
        {{.layout = Layout::Column, .gap = {0, -30}}, 3, {0, 140}},
    };
    for(auto &[look, count, third] : cases)
    {
        look.item = "Test/Row";
        List &list = Add(look, {1000, 500});
        list.SetCount(count);
        if(count == 3)
            EXPECT_EQ(list.RowAt(2)->Position(), third) << int(look.layout) << " " << third.x << " " << third.y;
        else
            EXPECT_EQ(list.RowAt(1)->X(), 600);
        list.RemoveFromParent();
    }
}

TEST_F(ListTest, RowsWithoutARendererComeAndGo)
{
    List &list = Add(Column(false));
    for(int i = 0; i < 4; ++i)
        list.AddRow(i == 2 ? "Test/High" : "").SetName(std::to_string(i));
    // Row 2 is 200 high, so row 3 starts at 100 + 100 + 200.
    EXPECT_EQ(list.RowAt(3)->Y(), 400);
    list.SetReversedOrder(true);
    // Only the order among the children is reversed, not the index: row 0 is now the last child,
    // and a new row becomes the first.
    EXPECT_EQ(list.Content().IndexOf(*list.RowAt(0)), 3);
    EXPECT_EQ(list.Content().IndexOf(list.AddRow()), 0);
    list.RemoveRows();
    EXPECT_EQ(list.Count(), 0);
}
