/*
 * Draws levels in the window and judges the pictures: while goods fly they are handed to a checker
 * that draws the scene itself, and at rest they must grow as smooth as a picture from a separate
 * render target. The window is drawn frame after frame, since a picture may depend on those before
 * it.
 */
#include "tests/game/MapScene.h"
#include "tests/support/PictureCheck.h"

struct LevelPicture : MapScene
{
    LevelPicture() { view.InitCamera({float(window.Width()), float(window.Height())}, false); }

    Picture Draw()
    {
        window.Begin();
        view.Draw();
        return window.Read();
    }

    Window &window = OffScreen();
    PictureCheck check{[this] { view.Draw(); }};
};

TEST_F(LevelPicture, StaysRightWhileGoodsFlyAndShelvesChange)
{
    for(const int map : {12, 30, 55, 64, 79, 109})
    {
        Level &game = Start(map);
        Picture before = Draw();
        for(int frame = 0; frame < 100; ++frame)
        {
            if(frame % 12 == 0 && !game.isGameOver)
                if(const Goods front = game.board.FrontGoods(); !front.empty())
                    game.BlockClick(*front[std::size_t(frame) % front.size()]);
            Wait(1 / 60.f);
            const Picture picture = Draw();
            if(frame % 20 != 7)
                continue;
            EXPECT_LE(check.CountWrongPixels(picture, Format("{0}-{1}", map, frame)), PictureCheck::tolerated)
                << "map " << map << ", frame " << frame;
            // Stores the new picture and compares it with the one it replaces, so a scene that
            // stands still cannot pass.
            EXPECT_NE(std::exchange(before, picture).pixels, picture.pixels);
        }
    }
}

TEST_F(LevelPicture, GetsSmoothEdgesAtRest)
{
    Start(12);
    Draw();
    const Picture rough = Draw();
    // No time passes in the scene here, so what changes over these draws is the smoothing alone.
    for(int frame = 0; frame < 100; ++frame)
        Draw();
    RenderTarget target(rough.width, rough.height, true, 4);
    target.Begin();
    view.Draw();
    target.End();
    const Picture resting = Draw(), smooth = target.Read();
    const auto difference = [&](const Picture &picture) {
        long sum = 0;
        for(std::size_t i = 0; i < smooth.pixels.size(); ++i)
            sum += std::abs(picture.pixels[i] - smooth.pixels[i]);
        return sum;
    };
    // The resting picture must be over twenty times closer to the smooth one: a rough difference
    // of 20000 allows less than 1000.
    EXPECT_LT(difference(resting) * 20, difference(rough));
}
