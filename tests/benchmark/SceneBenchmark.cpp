/*
 * Times the loading of the goods models, frames of a cupboard with still or moving goods, the
 * search for what lies under a point of the screen, and particle effects. The two cupboard
 * benchmarks share one set of models and build their own scene from it before the timed loop.
 */
#include "engine/assets/Bundle.h"
#include "engine/graphics/Effect.h"
#include "tests/support/CupboardDemo.h"
#include <benchmark/benchmark.h>

static void GoodsOpen(benchmark::State &state)
{
    for(auto _ : state)
        if(!scene::Models::Load(CONTENT_DIR "/goods.bundle"))
            return state.SkipWithError("missing");
}
BENCHMARK(GoodsOpen)->Unit(benchmark::kMillisecond);

static const scene::Models &Models()
{
    // Loaded at the first call and kept to the end of the program, so the references handed out
    // stay valid and later callers do not load again.
    static const auto models = scene::Models::Load(CONTENT_DIR "/goods.bundle");
    return *models;
}

// Goods, shelves and their shadows; "moving": so many goods go to a new place in every frame.
static void FrameOfCupboard(benchmark::State &state)
{
    CupboardDemo level(Models(), 1080, 1920);
    level.world.dry = true;
    std::vector<scene::Node *> goods;
    // Looks only at direct children of the root. The pointers hold as long as these nodes stay in
    // the world.
    for(int i = 0; i < level.world.root.ChildCount(); ++i)
        if(level.world.root.Child(i).name == "AABBBox")
            goods.push_back(&level.world.root.Child(i));
    float place = 0;
    for(auto _ : state)
    {
        // Goes up by 0.01 to about 1 and then back to 0, so the place differs from that of the
        // frame before.
        place = place < 1 ? place + 0.01f : 0;
        // The argument is capped by the goods found; with 0 nothing moves, which gives the cost of
        // a still scene.
        for(std::size_t i = 0; i < std::min<std::size_t>(std::size_t(state.range(0)), goods.size()); ++i)
            goods[i]->SetPosition(Vec3(goods[i]->Position().x, goods[i]->Position().y, place));
        level.world.Draw(level.camera);
    }
    state.counters["goods"] = level.goods;
    state.counters["calls"] = level.world.DrawCalls();
}
BENCHMARK(FrameOfCupboard)->ArgName("moving")->Arg(0)->Arg(110)->Unit(benchmark::kMicrosecond);

static void GoodUnderTheFinger(benchmark::State &state)
{
    CupboardDemo level(Models(), 1080, 1920);
    // The middle of the 1080 by 1920 screen.
    for(auto _ : state)
        benchmark::DoNotOptimize(level.world.Cast(level.camera.Through({540, 960})));
}
BENCHMARK(GoodUnderTheFinger)->Unit(benchmark::kMicrosecond);

// Ten bursts at once: steps, and what they would draw.
static void FrameOfEffects(benchmark::State &state, const char *name)
{
    Effect::Load(Bundle::Load(CONTENT_DIR "/particleeffect.bundle"));
    std::vector<std::unique_ptr<Effect>> effects(10);
    std::vector<Effect::Quad> quads;
    std::size_t most = 0;
    for(auto _ : state)
    {
        // Clearing keeps the memory, so later frames need not allocate it again.
        quads.clear();
        for(auto &effect : effects)
        {
            // Empty at first, then replaced when over, so all ten are running in every frame and
            // their creation is timed too.
            if(!effect || effect->Over())
                effect = std::make_unique<Effect>(name);
            effect->Step(1.f / 60);
            effect->Collect(quads);
        }
        // The number of quads can change from frame to frame, so the peak is reported.
        most = std::max(most, quads.size());
    }
    state.counters["quads"] = double(most);
}
BENCHMARK_CAPTURE(FrameOfEffects, stars, "EliminateStar_2")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfEffects, chest, "OpenChestStar")->Unit(benchmark::kMicrosecond);
