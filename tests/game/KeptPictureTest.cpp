#include "tests/game/MapScene.h"
#include <cstdlib>

namespace
{
struct KeptPicture : MapScene
{
    // A graphics card's settings draw everything in each frame.
    Picture Draw(bool everything)
    {
        if(everything)
            setenv("GRAPHICS", "card", true);
        const Vec2 screen = view.Camera().screen;
        RenderTarget target(int(screen.x), int(screen.y), true);
        target.Begin();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        view.Draw();
        target.End();
        unsetenv("GRAPHICS");
        return target.Read();
    }
};
}

static int CountDifferent(const Picture &a, const Picture &b)
{
    int count = 0;
    for(std::size_t pixel = 0; pixel < a.pixels.size(); pixel += 4)
    {
        int difference = 0;
        for(std::size_t channel = 0; channel < 3; ++channel)
            difference = std::max(difference, std::abs(a.pixels[pixel + channel] - b.pixels[pixel + channel]));
        count += difference > 8;
    }
    return count;
}

TEST_F(KeptPicture, EqualsAFullyDrawnOneWhileGoodsFlyAndShelvesChange)
{
    for(const int map : {12, 30, 55, 64, 79, 109})
    {
        Level &game = Start(map);
        int moved = 0;
        Picture before;
        for(int frame = 0; frame < 100; ++frame)
        {
            if(frame % 12 == 0 && !game.isGameOver)
                if(const Goods front = game.board.FrontGoods(); !front.empty())
                    game.BlockClick(*front[std::size_t(frame) % front.size()]);
            Wait(1 / 60.f);
            const Picture kept = Draw(false);
            if(frame % 20 != 7)
                continue;
            const Picture full = Draw(true);
            const int different = CountDifferent(kept, full);
            EXPECT_LT(different, 20) << "map " << map << ", frame " << frame;
            if(different >= 20)
            {
                SavePicture(kept, Format("kept-{0}-{1}", map, frame));
                SavePicture(full, Format("full-{0}-{1}", map, frame));
            }
            moved += before.width && CountDifferent(full, before) > 1000;
            before = full;
        }
        EXPECT_GT(moved, 2) << "map " << map;
    }
}
