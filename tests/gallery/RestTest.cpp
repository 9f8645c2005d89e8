#include "engine/gui/Picture.h"
#include "tests/gallery/Gallery.h"
#include <set>

using namespace gui;

namespace
{
struct RestTest : Gallery
{
    static constexpr int frames = 12; // spread over two seconds

    // The number of frames that differ from the one before them, ten seconds after the window has opened.
    int CountMoves(const Exhibit &exhibit)
    {
        FillPictures(Open(exhibit, {}));
        for(int step = 0; step < 300; ++step)
            stage.Step(1 / 30.f);
        int moves = 0;
        Picture last = Draw(0.3f);
        for(int frame = 0; frame < frames; ++frame)
        {
            stage.Step(2.f / frames);
            Picture picture = Draw(0.3f);
            moves += picture.pixels != last.pixels;
            last = std::move(picture);
        }
        return moves;
    }
};
}

// A still window is hardly drawn. Clocks may tick.
TEST_F(RestTest, TheDecorationOfAWindowComesToRest)
{
    // The first three wait for the game or for one tap, and something always moves at home.
    static const std::set<std::string> restless = {"WaitUI", "WaitNetUI", "GuideCover", "MainMenu", "HomeUI"};
    std::string findings;
    for(const Exhibit &exhibit : exhibits)
        if(exhibit.IsWindow() && !restless.contains(exhibit.data.name) && CountMoves(exhibit) > frames / 2)
            findings += exhibit.url + "\n";
    EXPECT_EQ(findings, "") << "See \"Motion\" in content/ui/README.md.";
}

// What lies below a dark window is hardly drawn if the stage finds its ground. Opaque pages hide it anyway.
TEST_F(RestTest, TheGroundOfADarkWindowIsFound)
{
    std::string findings;
    for(const Exhibit &exhibit : exhibits)
    {
        if(!exhibit.IsWindow())
            continue;
        Open(exhibit, {});
        Graph &below = stage.Root().AddNew(std::make_unique<Graph>());
        below.SetSize(stage.Size());
        below.SetSortingOrder(-1);
        const auto drawOver = [&](Color color) {
            below.SetShape({.shape = Shape::Rectangle, .fill = color});
            return Draw(0.1f);
        };
        const Picture dark = drawOver({0, 0, 0}), bright = drawOver({1, 1, 1});
        int most = 0;
        for(std::size_t i = 0; i < dark.pixels.size(); ++i)
            most = std::max(most, std::abs(bright.pixels[i] - dark.pixels[i]));
        Canvas canvas;
        canvas.dry = true;
        if(most > 16 && most < 128 && !stage.DrawTopWindow(canvas))
            findings += exhibit.url + "\n";
    }
    EXPECT_EQ(findings, "") << "See \"Motion\" in content/ui/README.md.";
}
