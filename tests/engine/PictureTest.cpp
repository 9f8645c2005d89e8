/*
 * Draws images from a small painted page into a render target and reads the pixels back, so that
 * borders, fixed corners and repeated patterns are checked by colour. The other tests put loaders,
 * guests and movie clips on the same stage and move time on with Steps, 0.1 seconds a step unless
 * told otherwise. What is removed from the stage is destroyed in a later step, so references to it
 * must not be used after that.
 */
#include "engine/graphics/Picture.h"
#include "engine/assets/Bundle.h"
#include "engine/graphics/Texture.h"
#include "tests/engine/Gui.h"
#include "tests/support/Drawing.h"

using namespace gui;

namespace
{
// The package is packed and read again before it is added, so the tests see pictures that have
// been through the bundle format.
struct PictureTest : GuiTest
{
    // One page: a red picture of 20 x 10 with a clear border of 5, a panel, blue in its corners of 4 and green between them, and an awning
    // of three blue and two green stripes.
    PictureTest()
    {
        Picture page(64, 64);
        const auto fill = [&](int x, int y, int w, int h, std::array<std::uint8_t, 4> color) {
            for(int row = y; row < y + h; ++row)
                for(int column = x; column < x + w; ++column)
                    std::copy(color.begin(), color.end(), page.At(column, row));
        };
        fill(2, 2, 20, 10, {255, 0, 0, 255});
        // Blue first, then a green cross over it, which leaves a blue square of 4 x 4 in each
        // corner.
        fill(32, 2, 12, 12, {0, 0, 255, 255});
        fill(36, 2, 4, 12, {0, 255, 0, 255});
        fill(32, 6, 12, 4, {0, 255, 0, 255});
        fill(2, 20, 20, 10, {0, 0, 255, 255});
        fill(6, 20, 4, 10, {0, 255, 0, 255});
        fill(14, 20, 4, 10, {0, 255, 0, 255});
        PackageData data{.name = "Test", .pages = 1};
        // The coin is cut out without its border: a part of 20 x 10 that sits at 5, 5 in a whole
        // of 30 x 20. The panel keeps 4 on all four sides. The awning ends with a stripe of 4 and
        // repeats a pattern of 8, one blue and one green stripe: 2 * 8 + 4 = 20.
        data.pictures = {{"coin", 0, {2, 2, 20, 10}, {30, 20}, {5, 5}, {20, 10}},
                         {"panel", 0, {32, 2, 12, 12}, {12, 12}, {}, {12, 12}, 4, 4, 4, 4},
                         {"awning", 0, {2, 20, 20, 10}, {20, 10}, {}, {20, 10}, 0, 0, 0, 4, 8}};
        Packages::Add(Bundle::Read(Bundle::Pack({{"package", Write(data)}, {"page0", page.Pack()}}), "test"));
    }
    // The function a test has set refers to that test's own variables, which are gone by now, so
    // it must not stay behind for the next test.
    ~PictureTest() override { Loader::SetExternal({}); }

    // Members are initialised before the constructor's body, so the window is there when the
    // package is added.
    Window &window = OffScreen();
};
}

TEST_F(PictureTest, KeepTheirClearBorderAndTheirCorners)
{
    // The same size as the render target below, so a place on the stage is also a pixel of the
    // picture.
    stage.SetScreen(1080, 1920);
    Image &coin = stage.Root().AddNew(std::make_unique<Image>("Test/coin"));
    EXPECT_EQ(coin.Size(), (Vec2{30, 20}));
    coin.SetSize({300, 200});
    Image &panel = stage.Root().AddNew(std::make_unique<Image>("panel"));
    panel.SetPosition({400, 0});
    panel.SetSize({200, 100});
    Image &small = stage.Root().AddNew(std::make_unique<Image>("panel"));
    small.SetPosition({700, 0});
    small.SetSize({4, 4});

    Canvas canvas;
    RenderTarget target(1080, 1920, true);
    target.Begin();
    stage.Draw(canvas);
    target.End();
    const Picture picture = target.Read();
    const auto color = [&](int x, int y) {
        const auto *p = picture.At(x, y);
        // Alpha is asked first, since the colour of a clear pixel says nothing.
        return p[3] < 128 ? ' ' : p[0] > 128 ? 'r' : p[1] > 128 ? 'g' : 'b';
    };
    // The coin is drawn ten times as large, so its border of 5 takes 50 and red runs from 50 to
    // 250. The panel's corners keep their 4 pixels: 402 is blue, 406 is green. In the frame of 4 x
    // 4 two corners of 4 do not fit side by side, so they shrink and leave no green.
    struct Case
    {
        int x, y;
        char color;
    } cases[] = {{45, 100, ' '}, {55, 100, 'r'}, {245, 100, 'r'}, {255, 100, ' '}, {402, 2, 'b'}, {406, 2, 'g'},
                 {597, 97, 'b'}, {593, 97, 'g'}, {500, 50, 'g'},  {701, 1, 'b'},   {703, 3, 'b'}};
    for(const Case &c : cases)
        EXPECT_EQ(color(c.x, c.y), c.color) << c.x << " " << c.y;
    EXPECT_EQ(stage.ObjectAt({500, 50}), &panel) << "a panel takes touches";
    EXPECT_EQ(stage.ObjectAt({150, 100}), nullptr) << "decoration does not";
}

TEST_F(PictureTest, AWideFrameRepeatsThePatternAndEndsAsThePictureDoes)
{
    // The closing stripe takes 4 and the rest holds whole patterns of 8. For 28 that is 24 / 8 = 3
    // patterns and 7 stripes; 29 has no room for a fourth, so it keeps 7; 100 gives 12 patterns
    // and 25 stripes.
    const std::pair<float, std::string> cases[] = {{20, "bgbgb"}, {28, "bgbgbgb"}, {29, "bgbgbgb"}, {100, "bgbgbgbgbgbgbgbgbgbgbgbgb"}};
    for(const auto &[width, stripes] : cases)
    {
        Image &awning = stage.Root().AddNew(std::make_unique<Image>("awning"));
        awning.SetSize({width, 20});
        Canvas canvas;
        RenderTarget target(1080, 1920, true);
        target.Begin();
        stage.Draw(canvas);
        target.End();
        const Picture picture = target.Read();
        std::string seen;
        for(std::size_t i = 0; i < stripes.size(); ++i)
            seen += picture.At(int((float(i) + 0.5f) * width / float(stripes.size())), 10)[1] > 128 ? 'g' : 'b';
        EXPECT_EQ(seen, stripes) << width;
        // The frame must not be overdrawn when the width is no multiple of the pattern.
        EXPECT_EQ(picture.At(int(width) + 1, 10)[3], 0) << width;
        awning.RemoveFromParent();
    }
}

TEST_F(PictureTest, ALoaderForgetsAnswersThatComeTooLate)
{
    std::vector<std::pair<std::string, Loader::Answer>> asked;
    Loader::SetExternal([&](const std::string &url, Loader::Answer answer) { asked.emplace_back(url, std::move(answer)); });
    Loader &loader = stage.Root().AddNew(std::make_unique<Loader>());
    loader.SetUrl("far away");
    loader.SetUrl("further");
    ASSERT_EQ(asked.size(), 2u);
    // The loader has been given another address since, so this answer must not fill it.
    asked[0].second(std::make_shared<Texture>(10, 10));
    EXPECT_TRUE(loader.Empty());
    asked[1].second(std::make_shared<Texture>(40, 30));
    EXPECT_FALSE(loader.Empty());
    loader.SetUrl("coin");
    EXPECT_EQ(asked.size(), 2u) << "a package has it";
    EXPECT_FALSE(loader.Empty());
    loader.SetUrl("later");
    loader.RemoveFromParent();
    Steps(1);
    // The loader no longer exists. Its answer must notice that and do nothing.
    asked[2].second(std::make_shared<Texture>(10, 10));
}

TEST_F(PictureTest, ALoaderFitsAComponentIntoItsFrame)
{
    PackageData data{.name = "Parts"};
    data.components.push_back({.name = "Chest", .size = {200, 100}});
    data.components[0].controllers = {{"lid", {"shut", "open"}}};
    Packages::Add(data);
    Loader &loader = stage.Root().AddNew(std::make_unique<Loader>());
    loader.SetSize({100, 100});
    loader.SetUrl("Parts/Chest");
    ASSERT_TRUE(loader.Content());
    loader.Content()->FindController("lid")->Select("open");
    // The chest is 200 x 100 in a frame of 100 x 100. Fit halves it to 100 x 50 and centres it,
    // from 25 to 75. FitHeight and None both leave it at full size here, so it stands out by 50 on
    // either side. Stretch scales each axis by itself.
    struct Case
    {
        Fill fill;
        Vec2 corner, other;
    } cases[] = {{Fill::Fit, {0, 25}, {100, 75}},
                 {Fill::FitHeight, {-50, 0}, {150, 100}},
                 {Fill::None, {-50, 0}, {150, 100}},
                 {Fill::Stretch, {0, 0}, {100, 100}}};
    for(const Case &c : cases)
    {
        loader.SetFill(c.fill);
        EXPECT_EQ(loader.Content()->ToStage({}), c.corner) << int(c.fill);
        EXPECT_EQ(loader.Content()->ToStage(loader.Content()->Size()), c.other) << int(c.fill);
    }
    Packages::Remove("Parts");
}

TEST_F(PictureTest, AGuestLeavesWhenItIsOver)
{
    struct Spark : Graph::Guest
    {
        explicit Spark(std::string *trace) : trace(trace) {}
        ~Spark() override { *trace += "gone "; }
        void Step(float seconds) override { age += seconds; }
        void Draw(Canvas &, const Graph &) override {}
        bool Over() const override { return age > 0.25f; }
        std::string *trace;
        float age = 0;
    };
    std::string trace;
    Graph &place = stage.Root().AddNew(std::make_unique<Graph>());
    place.SetNewGuest(std::make_unique<Spark>(&trace));
    // An age of 0.2 is not over yet; the third step makes it 0.3, past the limit of 0.25.
    Steps(2);
    EXPECT_TRUE(place.GetGuest());
    Steps(1);
    EXPECT_FALSE(place.GetGuest());
    place.SetNewGuest(std::make_unique<Spark>(&trace));
    place.RemoveFromParent();
    Steps(1);
    // One guest left because it was over, the other went with its graph; each was destroyed once.
    EXPECT_EQ(trace, "gone gone ");
}

TEST_F(PictureTest, ClipsPlayAPartOfThemselves)
{
    ElementData data = Element(Kind::MovieClip, "clip", {0, 0, 30, 20});
    data.clips = {{{"coin", "panel", "coin", "panel", "coin"}, 10}};
    MovieClip &clip = stage.Root().AddNew(std::make_unique<MovieClip>(data));
    int done = 0;
    Steps(7);
    // Seven frames at 10 a second over a clip of five: 7 - 5 = 2.
    EXPECT_EQ(clip.Frame(), 2) << "for ever";
    clip.Play(1, 3, 2, [&] { ++done; });
    std::string frames;
    for(int i = 0; i < 8; ++i)
    {
        frames += std::to_string(clip.Frame());
        // Slightly longer than a frame, so that rounding cannot leave the clip just short of the
        // next one. Over eight steps the surplus is only 0.0008 seconds.
        Steps(1, 0.1001f);
    }
    // Frames 1 to 3 twice, and then it rests on the last.
    EXPECT_EQ(frames, "12312333");
    EXPECT_EQ(done, 1);
}
