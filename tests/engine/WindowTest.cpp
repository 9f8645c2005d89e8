/*
 * Draws simple red shapes through a Canvas into an off-screen window and checks what can be read
 * back, how often the window really draws, and what the log says about drawing that goes around
 * the Canvas. A frame runs from Begin to Show, with the canvas begun and ended in between.
 */
#include "engine/base/Log.h"
#include "engine/graphics/Canvas.h"
#include "tests/support/Drawing.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

TEST(Window, ReadsWhatWasDrawnFromTheTop)
{
    Window &window = OffScreen();
    Canvas canvas;
    const auto draw = [&](float width) {
        const Canvas::Vertex corners[] = {{{0, 0}, {}}, {{width, 0}, {}}, {{width, 100}, {}}, {{0, 100}, {}}};
        static constexpr std::uint16_t indices[] = {0, 1, 2, 0, 2, 3};
        window.Begin();
        canvas.Begin(window.Width(), window.Height());
        canvas.color = {1, 0, 0};
        canvas.Triangles(nullptr, corners, indices, Canvas::Shading::Plain);
        canvas.End();
        // Read comes before Show, and the default framebuffer is looked at after it, so both the
        // kept picture and the shown one are checked.
        Picture picture = window.Read();
        window.Show();
        std::uint8_t shown[4];
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        // OpenGL counts rows from the bottom, so Height() - 1 is the top row; Picture counts from
        // the top.
        glReadPixels(int(width) - 1, window.Height() - 1, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, shown);
        EXPECT_EQ(shown[0], 255);
        glReadPixels(int(width), window.Height() - 1, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, shown);
        EXPECT_EQ(shown[0], 0);
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, shown);
        EXPECT_EQ(shown[0], 0);
        return picture;
    };
    // The same width twice checks a frame without changes, and the narrower one that nothing of
    // the wider is left.
    for(const int width : {50, 50, 20})
    {
        const Picture picture = draw(float(width));
        ASSERT_EQ(picture.width, 540);
        ASSERT_EQ(picture.height, 960);
        EXPECT_EQ(picture.At(width - 1, 99)[0], 255);
        EXPECT_EQ(picture.At(width, 99)[0], 0);
        EXPECT_EQ(picture.At(width - 1, 100)[0], 0);
    }
}

TEST(Window, IsNotDrawnAgainWhileNothingChanges)
{
    Window &window = OffScreen();
    Canvas canvas;
    const auto countDrawn = [&](float width) {
        static constexpr std::uint16_t indices[] = {0, 1, 2};
        const Canvas::Vertex corners[] = {{{0, 0}, {}}, {{width, 0}, {}}, {{0, 100}, {}}};
        const int before = window.Drawn();
        for(int frame = 0; frame < 10; ++frame)
        {
            window.Begin();
            canvas.Begin(window.Width(), window.Height());
            canvas.Triangles(nullptr, corners, indices, Canvas::Shading::Plain);
            canvas.End();
            window.Show();
        }
        return window.Drawn() - before;
    };
    // Only brings the window to a known picture; its count depends on what was drawn before.
    countDrawn(10);
    EXPECT_LE(countDrawn(10), 1); // with a graphics card once a second
    const int changed = countDrawn(20);
    EXPECT_GE(changed, 1);
    EXPECT_LE(changed, 2);
}

TEST(Window, NamesTheCureWhenSomethingIsDrawnPastItsFrame)
{
    Window &window = OffScreen();
    const Log::Watch log;
    window.Begin();
    window.Show();
    EXPECT_EQ(log.errors, 0);
    window.Begin();
    // Goes straight to OpenGL instead of through the Canvas, which the frame before it did not do
    // and so logged nothing.
    glClear(GL_COLOR_BUFFER_BIT);
    window.Show();
    EXPECT_NE(log.text.find("KeptFrame.h"), std::string::npos) << log.text;
}
