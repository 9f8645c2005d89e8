/*
 * Draws the same things again and again and compares the pixels, so that whatever is kept between
 * drawings shows itself only when it is wrong. Each drawing goes through Render into a new target,
 * which leaves the scene, the stage or the texture as the only place where something can be kept.
 * The tests then change, age or hide the drawn thing and look at the next picture.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "tests/support/Drawing.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

static constexpr int width = 135, height = 240;

// Clears to transparent black first, so two pictures differ only by what draw did.
static Picture Render(const std::function<void()> &draw)
{
    OffScreen();
    RenderTarget target(width, height, true);
    target.Begin();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    draw();
    target.End();
    return target.Read();
}

static bool Same(const Picture &a, const Picture &b) { return a.pixels == b.pixels; }

TEST(DrawingCache, SceneryThatStoodStillFollowsEveryChange)
{
    OffScreen();
    const auto models = scene::Models::Load(CONTENT_DIR "/goods.bundle");
    scene::Scene world;
    auto &camera = world.root.AddNew(std::make_unique<scene::Camera>());
    camera.screen = {width, height};
    camera.height = 20;
    camera.SetPosition(Vec3(0, 0, -60));
    scene::Node &board = *models->Create("Board", world.root);
    board.SetScale(4);
    scene::Material &wood = board.Find("Cube")->material;
    // Copied into the cube's own material, and wood refers to that copy. The later change of its
    // colour therefore stays on this board.
    wood = *models->FindMaterial("ShelfWood");
    const auto draw = [&] { return Render([&] { world.Draw(camera); }); };

    const std::function<void()> changes[] = {[&] { board.SetPosition(Vec3(-2, 3, 0)); },
                                             [&] {
                                                 wood.base = {0, 1, 0, 1};
                                             },
                                             [&] { camera.SetPosition(Vec3(1, 1, -60)); }};
    world.cupboard.width = 29;
    Picture before = draw();
    for(const auto &change : changes)
    {
        // Thirty frames without a change give a cache time to take over; its pictures must equal
        // the first one exactly.
        for(int frame = 0; frame < 30; ++frame)
            ASSERT_TRUE(Same(draw(), before)) << frame;
        change();
        const Picture after = draw();
        EXPECT_FALSE(Same(after, before));
        // The changes add up, so each is compared with the picture that the one before it left.
        before = after;
    }
}

TEST(DrawingCache, PagesReturnAfterTheyWereFreedAndSharpenInALargerWindow)
{
    gui::Stage stage;
    stage.SetScreen(width, height);
    ASSERT_TRUE(gui::Packages::Add(Bundle::Load(CONTENT_DIR "/gamestage.bundle")));
    stage.Root().AddNew(std::make_unique<gui::Image>("GuiGameStage/coin")).SetSize({1080, 1080});
    Canvas canvas;
    const auto draw = [&] { return Render([&] { stage.Draw(canvas); }); };
    const Picture sharp = draw();

    Quality::SetPixelsPerUnit(0.5f);
    // Asking for less detail does not touch a page that is still loaded. Only after 31 seconds
    // without a drawing is it gone, and then it comes back at the new scale.
    stage.Step(29);
    EXPECT_TRUE(Same(draw(), sharp)) << "still loaded";
    stage.Step(31);
    EXPECT_FALSE(Same(draw(), sharp)) << "freed, and loaded again at half size";
    // Asking for more detail works at once, without any waiting.
    Quality::SetPixelsPerUnit(1);
    EXPECT_TRUE(Same(draw(), sharp));
    // The packages are shared by the whole process, so this one must not stay for other tests.
    gui::Packages::Remove("GuiGameStage");
}

TEST(DrawingCache, ADeferredTextureIsPaintedOnceAndOnlyWhenSeen)
{
    int painted = 0;
    const Texture texture(1, 1, {}, [&](Texture &self) { self.Update(0, 0, 1, 1, "\xff\0\0\xff"), ++painted; });
    Canvas canvas;
    const auto drawAt = [&](float x) {
        return Render([&] {
            canvas.Begin(width, height);
            canvas.Quad(texture, {x, 0, 10, 10}, {0, 0, 1, 1});
            canvas.End();
        });
    };
    // From -20 to -10 the square lies wholly left of the canvas. At 0 it covers pixel 5, 5, which
    // must be red in the very drawing that paints the texture.
    drawAt(-20);
    EXPECT_EQ(painted, 0);
    EXPECT_EQ(drawAt(0).At(5, 5)[0], 255);
    drawAt(0);
    EXPECT_EQ(painted, 1);
}
