/*
 * Compares two ways of drawing the same scene while it moves: the window, which may keep parts of
 * its last picture, and a cleared texture, where the scene is drawn whole. Goods are clicked every
 * twelfth frame so that there is something to redraw.
 */
#include "tests/game/MapScene.h"
#include "tests/support/PictureCheck.h"

namespace
{
struct KeptPicture : MapScene
{
    KeptPicture() { view.InitCamera({float(window.Width()), float(window.Height())}, false); }

    Picture DrawChanges()
    {
        window.Begin();
        view.Draw();
        return window.Read();
    }
    Picture DrawEverything() // as always in a texture
    {
        RenderTarget target(window.Width(), window.Height(), true);
        target.Begin();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        view.Draw();
        target.End();
        return target.Read();
    }

    Window &window = OffScreen();
};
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
            // The window is drawn in each frame, also when nothing is compared, because its
            // picture builds on the frames before.
            const Picture kept = DrawChanges();
            if(frame % 20 != 7)
                continue;
            const Picture full = DrawEverything();
            const int different = CountDifferent(kept, full);
            EXPECT_LT(different, 20) << "map " << map << ", frame " << frame;
            if(different >= 20)
            {
                SavePicture(kept, Format("kept-{0}-{1}", map, frame));
                SavePicture(full, Format("full-{0}-{1}", map, frame));
            }
            // Five frames are compared (7, 27, 47, 67, 87), which gives four pairs, as the first
            // has no picture before it. At least three pairs must differ clearly, or the test
            // would prove little.
            moved += before.width && CountDifferent(full, before) > 1000;
            before = full;
        }
        EXPECT_GT(moved, 2) << "map " << map;
    }
}
