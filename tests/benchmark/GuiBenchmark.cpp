/*
 * Times the gui at three stages: opening a package as far as its texture, building screens from
 * it, and stepping and drawing frames, either of many tweened objects or of a whole screen. All of
 * them go through the shared Packages registry, so a package must be added before a picture or
 * screen is asked for by name. The frame benchmarks step the stage before they draw it, so each
 * drawing shows the state of that step.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "tests/support/Drawing.h"
#include "tests/support/Fonts.h"
#include <benchmark/benchmark.h>

using namespace gui;

// A package with one atlas page that holds a plain picture and one with corners.
static void AddPictures()
{
    PackageData data{.name = "Benchmark", .pages = 1};
    // Both pictures are 30 wide on a page of 64: the first spans 1 to 31, the second 33 to 63.
    data.pictures = {{"coin", 0, {1, 1, 30, 30}, {30, 30}, {}, {30, 30}},
                     {"panel", 0, {33, 1, 30, 30}, {30, 30}, {}, {30, 30}, 10, 10, 10, 10}};
    // Packed and read back in memory, so no content file is needed. The entry page0 is the single
    // page that the data announces.
    Packages::Add(Bundle::Read(Bundle::Pack({{"package", Write(data)}, {"page0", Picture(64, 64).Pack()}}), "benchmark"));
}

// Ten objects in each of 200 holders; every object moves, turns and fades, and so does its holder.
static void FrameOfMovingObjects(benchmark::State &state)
{
    OffScreen();
    AddPictures();
    Stage stage;
    stage.SetScreen(1080, 1920);
    Canvas canvas;
    canvas.dry = true;
    // Each turn adds a holder and ten parts, eleven objects, so an argument of 2000 gives 2000 /
    // 11 = 181 holders and 1991 objects.
    for(int i = 0; i < state.range(0) / 11; ++i)
    {
        Component &holder = stage.Root().AddNew(std::make_unique<Component>());
        Tween(holder, Property::Position, {.x = 500, .y = 900}).In(1, Ease::QuadInOut).Repeat(-1, true);
        for(int k = 0; k < 10; ++k)
        {
            Object &part = holder.AddNew(std::make_unique<Image>(k % 2 ? "coin" : "panel"));
            part.SetPosition({float(i), float(k * 40)});
            // Parts 0, 3, 6 and 9 turn, 1, 4 and 7 change scale, and 2, 5 and 8 fade.
            if(k % 3 == 0)
                Tween(part, Property::Rotation, {.x = 360}).In(2, Ease::Linear).Repeat(-1);
            else
                Tween(part, k % 3 == 1 ? Property::Scale : Property::Alpha, {.x = 0.5f}).In(0.7f).Repeat(-1, true);
        }
    }
    for(auto _ : state)
    {
        stage.Step(1.f / 60);
        stage.Draw(canvas);
    }
    state.counters["draw calls"] = canvas.DrawCalls();
}
BENCHMARK(FrameOfMovingObjects)->Arg(2000)->Unit(benchmark::kMicrosecond);

// From the file to pictures that can be drawn.
static void PackageOpens(benchmark::State &state)
{
    OffScreen();
    for(auto _ : state)
    {
        Packages::Add(Bundle::Load(CONTENT_DIR "/gamestage.bundle"));
        // Nothing else uses the Id, so DoNotOptimize keeps the compiler from dropping it.
        benchmark::DoNotOptimize(Packages::FindPicture("GuiGameStage/coin").Page().Id());
        // Removed within the loop so that the next turn opens the package anew; the removal is
        // timed too.
        Packages::Remove("GuiGameStage");
    }
}
BENCHMARK(PackageOpens)->Unit(benchmark::kMillisecond);

static void ScreenIsBuilt(benchmark::State &state, const char *url)
{
    Stage stage;
    Packages::Add(Bundle::Load(CONTENT_DIR "/gamestage.bundle"));
    // The bundle is already loaded, so this times the building alone, and the letting go of a
    // result that nobody keeps.
    for(auto _ : state)
        if(!Packages::Create(url))
            return state.SkipWithError("missing");
    Packages::Remove("GuiGameStage");
}
BENCHMARK_CAPTURE(ScreenIsBuilt, home, "GuiGameStage/MainMenu")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ScreenIsBuilt, level, "GuiGameStage/GameStageUI")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ScreenIsBuilt, window, "GuiGameStage/GainUI")->Unit(benchmark::kMicrosecond);

// A whole screen as it stands, all its samples shown.
static void FrameOfScreen(benchmark::State &state, const char *url)
{
    OffScreen();
    TestFont();
    Stage stage;
    stage.SetScreen(1080, 1920);
    Packages::Add(Bundle::Load(CONTENT_DIR "/gamestage.bundle"));
    stage.Root().AddChild(Packages::Create(url));
    Canvas canvas;
    canvas.dry = true;
    stage.Draw(canvas); // letters and pictures are made when they are first drawn
    for(auto _ : state)
    {
        stage.Step(1.f / 60);
        stage.Draw(canvas);
    }
    state.counters["draw calls"] = canvas.DrawCalls();
    Packages::Remove("GuiGameStage");
}
BENCHMARK_CAPTURE(FrameOfScreen, home, "GuiGameStage/MainMenu")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfScreen, level, "GuiGameStage/GameStageUI")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfScreen, window, "GuiGameStage/GainUI")->Unit(benchmark::kMicrosecond);
