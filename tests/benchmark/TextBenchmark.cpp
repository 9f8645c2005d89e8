/*
 * Measures what text and lists cost: opening the font bundle, making the picture of a letter,
 * drawing a frame of labels, scrolling a long list and refilling one. Apart from the font opening,
 * the benchmarks build a Scene first, and what is set up before the loop over state is not timed.
 * The two list benchmarks register a package under the same name and have to remove it again,
 * because Packages is shared by all of them.
 */
#include "engine/gui/List.h"
#include "engine/gui/Package.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Text.h"
#include "tests/support/Drawing.h"
#include "tests/support/Fonts.h"
#include <benchmark/benchmark.h>

using namespace gui;

namespace
{
struct Scene
{
    Scene()
    {
        TestFont();
        OffScreen();
        stage.SetScreen(1080, 1920);
        canvas.dry = true;
    }
    // The change under test has to be made before this call. The f suffix matters: 1 / 60 in whole
    // numbers would be a step of 0.
    void Frame()
    {
        stage.Step(1 / 60.f);
        stage.Draw(canvas);
    }
    // The name "title" is what the renderer in ScrollTenThousandRows looks for, so the two have to
    // change together.
    static ElementData Label(const std::string &text, Vec2 place)
    {
        ElementData data{.kind = Kind::Text, .name = "title", .position = place, .size = {300, 60}};
        data.texts.push_back({.text = text, .outlineWidth = 0.17f});
        return data;
    }
    Stage stage;
    Canvas canvas;
};
}

static void FontsOpen(benchmark::State &state)
{
    for(auto _ : state)
        Font::Load(Bundle::Load(CONTENT_DIR "/fonts.bundle"));
}
BENCHMARK(FontsOpen)->Unit(benchmark::kMillisecond);

// The cost of each new letter in the first frame that shows it.
static void LetterDrawnFirst(benchmark::State &state, const char32_t first)
{
    Scene scene;
    std::vector<Font::Letter> letters;
    std::u32string text;
    // 2000 code points in a row, for Chinese U+6000 to U+67CF. Shaping them below is done before
    // the timed loop.
    for(char32_t c = first; c < first + 2000; ++c)
        text += c;
    TestFont().Shape(text, letters);
    std::size_t i = 0;
    for(auto _ : state)
        benchmark::DoNotOptimize(Font::Picture(letters[i++ % letters.size()].shape));
}
// The fixed count keeps the library from choosing its own. With more passes than letters the index
// would wrap round, and letters already met would be measured again.
BENCHMARK_CAPTURE(LetterDrawnFirst, chinese, U'\u6000')->Iterations(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LetterDrawnFirst, korean, U'\uac00')->Iterations(1000)->Unit(benchmark::kMicrosecond);

static void FrameOfLabels(benchmark::State &state)
{
    Scene scene;
    std::vector<Text *> labels;
    // Four columns and 75 rows fill the screen: label 5 stands at 260, 25, and the last one at
    // 780, 1850.
    for(int i = 0; i < 300; ++i)
        labels.push_back(&scene.stage.Root().AddNew(
            std::make_unique<Text>(Scene::Label("Level " + std::to_string(i), {float(i % 4) * 260, float(i / 4) * 25}))));
    // An untimed frame takes the cost of showing the labels for the first time.
    scene.Frame();
    int number = 0;
    for(auto _ : state)
    {
        // The number keeps growing over the passes, so a label never gets the text it already has.
        // With 0 changed labels the loop measures a frame at rest.
        for(int i = 0; i < state.range(0); ++i)
            labels[std::size_t(i)]->SetText("Level " + std::to_string(++number));
        scene.Frame();
    }
}
BENCHMARK(FrameOfLabels)->ArgName("changed")->Arg(0)->Arg(30)->Unit(benchmark::kMicrosecond);

static void ScrollTenThousandRows(benchmark::State &state)
{
    Scene scene;
    PackageData package{.name = "Benchmark"};
    package.components = {
        {.name = "Row", .size = {1000, 120}, .elements = {Scene::Label("Player", {20, 30}), Scene::Label("36", {600, 30})}}};
    Packages::Add(std::move(package));
    ElementData data{.kind = Kind::List, .size = {1000, 1800}};
    // The item is the package's name and the component's name, joined by a slash.
    data.lists = {{.item = "Benchmark/Row", .scroll = 1, .virtualRows = true}};
    List &list = scene.stage.Root().AddNew(std::make_unique<List>(data));
    list.SetRenderer([](int index, Component &row) { row.Find<Text>("title")->SetText("Player " + std::to_string(index)); });
    list.SetCount(int(state.range(0)));
    float offset = 0;
    for(auto _ : state)
    {
        // The offset grows by 40 a frame up to 5040 and then starts again at 0. A row is 120 high,
        // so three frames move the list by one row, with 100 rows as with 10000.
        list.SetOffset({0, offset = offset > 5000 ? 0 : offset + 40});
        scene.Frame();
    }
    Packages::Remove("Benchmark");
}
BENCHMARK(ScrollTenThousandRows)->ArgName("rows")->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

static void FillTenThousandRows(benchmark::State &state)
{
    Scene scene;
    PackageData package{.name = "Benchmark"};
    package.components = {{.name = "Row", .size = {1000, 120}, .elements = {Scene::Label("Player", {20, 30})}}};
    Packages::Add(std::move(package));
    ElementData data{.kind = Kind::List, .size = {1000, 1800}};
    data.lists = {{.item = "Benchmark/Row", .scroll = 1, .virtualRows = true}};
    List &list = scene.stage.Root().AddNew(std::make_unique<List>(data));
    list.SetKinds([](int) { return "Benchmark/Row"; });
    for(auto _ : state)
    {
        // Emptying the list makes the next call start from nothing in each pass; both calls are
        // timed.
        list.SetCount(0);
        list.SetCount(10000);
    }
    Packages::Remove("Benchmark");
}
BENCHMARK(FillTenThousandRows)->Unit(benchmark::kMicrosecond);
