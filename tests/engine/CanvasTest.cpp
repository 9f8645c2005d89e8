/*
 * Draws shapes, masks, clips and groups with the canvas and checks single pixels of the result.
 * Places are given in stage units, 1080 by 1920 here, while pictures are read in window pixels at
 * half that size. Unit (280, 160) is therefore pixel (140, 80). KeptFrame is used at the end to
 * find out whether a change can be seen at all.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/KeptFrame.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "tests/support/Drawing.h"
#include <array>
#include <cstdlib>
#include <gtest/gtest.h>

using namespace gui;

namespace
{
struct CanvasTest : testing::Test
{
    CanvasTest() { stage.SetScreen(window.Width(), window.Height()); }

    // Without a parent the graph goes to the root. Later graphs are drawn over earlier ones, so
    // the order of the calls is part of each scene.
    Graph &Add(GraphData shape, Rect place, Component *parent = nullptr)
    {
        Graph &graph = (parent ? *parent : stage.Root()).AddNew(std::make_unique<Graph>());
        graph.SetShape(shape);
        graph.SetPosition(place.Corner());
        graph.SetSize(place.Size());
        return graph;
    }
    Picture Draw(const std::string &name)
    {
        window.Begin();
        stage.Draw(canvas);
        // Read before Show, because a back buffer need not keep its content once it has been
        // shown.
        const Picture picture = window.Read();
        window.Show();
        SavePicture(picture, name);
        return picture;
    }

    Window &window = OffScreen();
    Stage stage;
    Canvas canvas;
};

// Compares red, green and blue but not alpha, and reports the place and the colour found, which a
// plain bool could not.
testing::AssertionResult Is(const Picture &picture, int x, int y, std::array<int, 3> color)
{
    const auto *p = picture.At(x, y);
    for(std::size_t i = 0; i < 3; ++i)
        if(std::abs(p[i] - color[i]) > 2) // cards round differently
            return testing::AssertionFailure() << "at " << x << " " << y << ": " << int(p[0]) << " " << int(p[1]) << " " << int(p[2]);
    return testing::AssertionSuccess();
}
}

TEST_F(CanvasTest, ShapesMasksAndGreyParts)
{
    const Color teal = Color::Hex(0x2a9d8f), honey = Color::Hex(0xe9b44c), white;
    Add({.shape = Shape::Rectangle, .fill = Color::Hex(0xfffbf2)}, {0, 0, 1080, 1920});
    Add({.shape = Shape::Rectangle, .fill = teal, .line = white, .lineWidth = 12, .corner = 60}, {40, 40, 480, 240});
    Add({.shape = Shape::Ellipse, .fill = honey, .line = teal, .lineWidth = 6}, {560, 40, 480, 240});
    Add({.shape = Shape::Rectangle, .fill = teal, .corner = 40}, {100, 400, 300, 200}).SetRotation(30);
    Add({.shape = Shape::Rectangle, .fill = teal, .corner = 40}, {600, 400, 300, 200}).SetGrey(true);

    // a hole, and in it a window that is a mask itself
    Component &cover = stage.Root().AddNew(std::make_unique<Component>());
    cover.SetPosition({0, 700});
    cover.SetSize({1080, 600});
    Graph &hole = Add({.shape = Shape::Ellipse, .fill = white}, {390, 150, 300, 300}, &cover);
    Add({.shape = Shape::Rectangle, .fill = {0.1f, 0, 0.2f, 0.7f}}, {0, 0, 1080, 600}, &cover);
    // The reversed mask keeps the cover everywhere but in the ellipse. The inner component is cut
    // by it as well as by its own slit.
    cover.SetMask(&hole, true);
    Component &inner = cover.AddNew(std::make_unique<Component>());
    Graph &slit = Add({.shape = Shape::Rectangle, .fill = white}, {0, 280, 1080, 40}, &inner);
    Add({.shape = Shape::Rectangle, .fill = honey}, {0, 0, 1080, 600}, &inner);
    inner.SetMask(&slit);

    Component &clipped = stage.Root().AddNew(std::make_unique<Component>());
    clipped.SetPosition({100, 1400});
    clipped.SetSize({400, 200});
    clipped.SetClip(true);
    Add({.shape = Shape::Ellipse, .fill = teal}, {-100, -100, 400, 400}, &clipped);
    Add({.shape = Shape::Rectangle, .fill = Color::Hex(0x404040)}, {560, 1380, 200, 400});
    const ElementData light{
        .position = {600, 1400}, .size = {300, 300}, .additive = true, .graphs = {{.shape = Shape::Ellipse, .fill = Color::Hex(0x402000)}}};
    stage.Root().AddNew(std::make_unique<Graph>(light));

    Component &soft = stage.Root().AddNew(std::make_unique<Component>());
    soft.SetPosition({60, 1680});
    soft.SetBlur(20);
    soft.SetAlpha(0.8f);
    Add({.shape = Shape::Rectangle, .fill = teal}, {0, 0, 200, 200}, &soft);
    Add({.shape = Shape::Rectangle, .fill = honey}, {200, 0, 200, 200}, &soft);

    Component &fading = stage.Root().AddNew(std::make_unique<Component>());
    fading.SetPosition({560, 1820});
    fading.SetAlpha(0.5f);
    Add({.shape = Shape::Rectangle, .fill = {0, 0, 0}}, {0, 0, 400, 80}, &fading);
    Add({.shape = Shape::Rectangle, .fill = white}, {100, 0, 200, 80}, &fading);

    const Picture picture = Draw("canvas");
    EXPECT_TRUE(Is(picture, 140, 80, {42, 157, 143}));
    EXPECT_TRUE(Is(picture, 270, 500, {255, 251, 242})) << "the hole shows what is behind, and no slit";
    // The cover has an alpha of 0.7, so red is 0.3 * 255 + 0.7 * 25.5, about 94.
    EXPECT_TRUE(Is(picture, 100, 400, {94, 75, 109})) << "the cover";
    EXPECT_TRUE(Is(picture, 100, 500, {233, 180, 76})) << "the slit";
    // Pixel 49 is unit 98, just left of the clip that starts at 100. The ellipse reaches that far
    // and would show without the clip.
    EXPECT_TRUE(Is(picture, 49, 740, {255, 251, 242})) << "clipped";
    // Adds 0x402000 to the grey 0x404040, which gives 0x806040, or 128, 96, 64.
    EXPECT_TRUE(Is(picture, 340, 750, {128, 96, 64})) << "light is added";
    EXPECT_TRUE(Is(picture, 300, 930, {128, 126, 121}));
    // The group is faded as a whole: white at one half over 255, 251, 242 gives 255, 253, 249.
    // Faded one by one, the black one would darken this place to about 191.
    EXPECT_TRUE(Is(picture, 380, 930, {255, 253, 249})) << "the black one does not show through the white one";
    // Keeps the number of draw calls low, so shapes that can share a call have to go on doing so.
    EXPECT_LE(canvas.DrawCalls(), 14);
}

TEST_F(CanvasTest, WhatMovesBehindAnOpaqueRectangleIsNotDrawnAgain)
{
    Graph &behind = Add({.shape = Shape::Rectangle, .fill = {1, 0, 0}}, {0, 0, 200, 200});
    Graph &cover = Add({.shape = Shape::Rectangle, .fill = {0, 1, 0}}, {0, 0, stage.Size().x, stage.Size().y});
    KeptFrame frame;
    // Draws the scene with the object at x and tells whether the frame differs from the one
    // before. A call whose result is ignored only sets the frame to compare with.
    const auto differsWithObjectAt = [&](float x) {
        behind.SetX(x);
        frame.Begin(window.Width(), window.Height());
        stage.Draw(canvas);
        return frame.Compare();
    };
    differsWithObjectAt(0);
    EXPECT_FALSE(differsWithObjectAt(100));
    // The cover now lets a tenth of what is behind it through. The next call takes in this change
    // itself, so that the last one measures the movement alone.
    cover.SetAlpha(0.9f);
    differsWithObjectAt(100);
    EXPECT_TRUE(differsWithObjectAt(200));
}
