/*
 * Draws effects into pictures for people to look at. For the strips, an effect is first played
 * without drawing, its frames are measured for one common scale, and eight moments are drawn on
 * dark and on light ground; the names are written over the page last. Another test draws effects
 * within a scene and a UI. Little is asserted, so a passing test does not tell that the pictures
 * look right.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Effect.h"
#include "engine/graphics/EffectData.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Text.h"
#include "tests/gallery/Chosen.h"
#include "tests/support/CupboardDemo.h"
#include "tests/support/Drawing.h"
#include "tests/support/Fonts.h"
#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>
#include <filesystem>
#include <gtest/gtest.h>

// Film strips of all effects: eight moments over a dark ground and over a light one, to look at. EFFECTS="CoinFX HomeFX" draws only these.
class EffectStrips : public testing::Test
{
protected:
    EffectStrips()
    {
        OffScreen();
        Effect::Load(Bundle::Load(CONTENT_DIR "/particleeffect.bundle"));
    }
    void SetUp() override
    {
        if(std::getenv("SHOW")) // asks for a UI description
            GTEST_SKIP();
    }
    static constexpr int cell = 120, columns = 8, margin = 300; // for the names
    using Frame = std::vector<Effect::Quad>;

    // The frames of an effect, sixty a second. An effect that the game moves flies along an arc, and the picture follows it.
    static std::vector<Frame> Play(const std::string &name)
    {
        Effect effect(name);
        effect.Play();
        std::vector<Frame> frames;
        // At most three seconds, so that an effect without an end stops too.
        for(int i = 0; i < 180 && !effect.Over(); ++i)
        {
            // The flight takes 50 frames. At frame 25, t is 0.5 and the place is (300, 200). From
            // frame 50 on, the effect stays at its goal and is told to stop.
            const float t = std::min(float(i) / 50, 1.f);
            const Vec2 place = effect.Moves() ? Vec2{600 * t, 200 * std::sin(3.1416f * t)} : Vec2();
            if(effect.Moves() && t == 1)
                effect.Stop();
            effect.Step(1.f / 60, place);
            effect.Collect(frames.emplace_back());
            for(Effect::Quad &quad : frames.back())
                quad.at -= place;
        }
        return frames;
    }

    static void Draw(const std::string &name, int top, int height)
    {
        const std::vector<Frame> frames = Play(name);
        // The corners start inside out, so the first visible quad sets both. If none is visible,
        // the middle comes out as 0 and the least size below applies.
        Vec2 low = {1e9f, 1e9f}, high = {-1e9f, -1e9f};
        std::size_t last = 0;
        for(std::size_t i = 0; i < frames.size(); ++i)
            for(const Effect::Quad &quad : frames[i])
            {
                const Vec2 half = Vec2{std::abs(quad.right.x) + std::abs(quad.up.x), std::abs(quad.right.y) + std::abs(quad.up.y)} * 0.6f;
                // Faint quads do not widen the view. The strip ends at the last frame with a quad
                // above 0.3, so no cells are spent on a tail that has almost faded.
                if(quad.color.a > 0.15f)
                {
                    low = {std::min(low.x, quad.at.x - half.x), std::min(low.y, quad.at.y - half.y)};
                    high = {std::max(high.x, quad.at.x + half.x), std::max(high.y, quad.at.y + half.y)};
                }
                if(quad.color.a > 0.3f)
                    last = i;
            }
        const Vec2 middle = (low + high) / 2;
        // The longer half side fills the cell: a box of 300 by 100 gives 1 / 150. The floor of 60
        // keeps tiny effects from being blown up.
        const float unit = 1 / std::max({(high - low).x / 2, (high - low).y / 2, 60.f});
        const float matrix[] = {unit, 0, 0, 0, 0, unit, 0, 0, 0, 0, 0, 0, -middle.x * unit, -middle.y * unit, 0, 1};
        // glClear ignores the viewport but obeys the scissor. Without it, each cell would wipe the
        // whole page.
        glEnable(GL_SCISSOR_TEST);
        for(int column = 0; column < columns; ++column)
            for(const bool light : {false, true})
            {
                // OpenGL counts y from the bottom, while top counts from above. With top 0 and
                // height 2500, the dark cell lies at 2380 and the light one below it at 2260.
                const int x = margin + column * cell, y = height - top - (light ? 2 : 1) * cell;
                glViewport(x, y, cell, cell);
                glScissor(x, y, cell - 2, cell - 2);
                light ? glClearColor(1, 0.95f, 0.86f, 1) : glClearColor(0.25f, 0.16f, 0.33f, 1);
                glClear(GL_COLOR_BUFFER_BIT);
                // The power moves the chosen moments towards the beginning. If last is 100, the
                // first column shows frame 2 and the last column frame 93.
                Effect::DrawAll(frames[std::size_t(float(last) * std::pow((float(column) + 0.6f) / columns, 1.4f))], matrix);
            }
        glDisable(GL_SCISSOR_TEST);
    }

    static void Write(const std::vector<std::string> &names, int width, int height)
    {
        TestFont();
        gui::Stage stage;
        stage.SetScreen(width, height);
        // Stage units per pixel, so that the names can be placed by the pixel sizes of the strips.
        // The second name, for example, stands at 250 + 105 = 355 pixels.
        const float pixel = 1 / stage.PixelsPerUnit();
        for(std::size_t i = 0; i < names.size(); ++i)
        {
            gui::Text &name = stage.Root().AddNew(std::make_unique<gui::Text>());
            name.SetPosition(Vec2{8, float(i) * (2 * cell + 10) + cell - 15} * pixel);
            name.SetSize(Vec2{margin - 16, 30} * pixel);
            name.SetFontSize(26 * pixel);
            name.SetColor({0.3f, 0.2f, 0.1f, 1});
            name.SetText(names[i]);
        }
        Canvas canvas;
        canvas.Begin(width, height);
        stage.Step(0);
        stage.Draw(canvas);
        canvas.End();
    }
};

TEST_F(EffectStrips, OfAllEffects)
{
    Chosen wanted("EFFECTS");
    std::vector<std::string> names;
    for(const auto &file : std::filesystem::directory_iterator(SOURCE_DIR "/content/effects"))
        if(file.path().filename().string()[0] != '.' && file.path().extension() == ".json" && wanted.Has(file.path().stem()))
            names.push_back(file.path().stem());
    std::sort(names.begin(), names.end());

    constexpr std::size_t rows = 10;
    constexpr int width = margin + cell * columns, height = int(rows) * (2 * cell + 10);
    for(std::size_t first = 0; first < names.size(); first += rows)
    {
        RenderTarget target(width, height, false);
        target.Begin();
        glClearColor(1, 1, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        for(std::size_t i = first; i < std::min(first + rows, names.size()); ++i)
        {
            // The names come from the source folder, so this catches an effect that the loaded
            // bundle lacks.
            EXPECT_TRUE(Effect::Exists(names[i]));
            Draw(names[i], int(i - first) * (2 * cell + 10), height);
        }
        // Draw leaves the viewport on a single cell, but the names need the whole page.
        glViewport(0, 0, width, height);
        Write({names.begin() + std::ptrdiff_t(first), names.begin() + std::ptrdiff_t(std::min(first + rows, names.size()))}, width, height);
        target.End();
        SavePicture(target.Read(), "effects-" + std::to_string(first / rows + 1));
    }
}

// In the scene a burst stands between the goods; in the UI it is drawn in its order, and a trail stays behind.
TEST_F(EffectStrips, InTheSceneAndInTheUi)
{
    constexpr int width = 540, height = 960;
    const auto models = scene::Models::Load(CONTENT_DIR "/goods.bundle");
    CupboardDemo level(*models, width, height);
    level.world.Play("EliminateStar_3", Vec3(6, 20, 2));
    level.world.Play("BombExplodeAni", Vec3(22, 28, 2));
    for(const Vec3 &place : {Vec3(16, 12, 2), Vec3(20, 12, 2)})
        level.world.Play("GoldShine", place);

    gui::Stage stage;
    stage.SetScreen(width, height);
    gui::Graph &still = stage.Root().AddNew(std::make_unique<gui::Graph>()), &moving = stage.Root().AddNew(std::make_unique<gui::Graph>());
    still.SetPosition({440, 1200});
    still.SetSize({200, 200});
    gui::PlayEffect(still, "CoinFX");
    gui::PlayEffect(moving, "Trailing");
    for(int i = 0; i < 12; ++i)
    {
        // Moved before each step, so the trail passes through twelve places and ends at (870,
        // 1530). These are stage units, not pixels of the picture.
        moving.SetPosition({100 + float(i) * 70, 1750 - float(i) * 20});
        level.world.Step(1.f / 60);
        stage.Step(1.f / 60);
    }
    RenderTarget target(width, height, true, 4);
    target.Begin();
    glClear(GL_COLOR_BUFFER_BIT);
    // The scene goes first, because the UI is drawn over it into the same target.
    level.world.Draw(level.camera);
    Canvas canvas;
    canvas.Begin(width, height);
    stage.Draw(canvas);
    canvas.End();
    target.End();
    SavePicture(target.Read(), "effects-hosted");
}
