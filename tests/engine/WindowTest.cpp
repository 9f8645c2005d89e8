#include "tests/support/Drawing.h"
#include <epoxy/gl.h>
#include <gtest/gtest.h>

TEST(Window, ReadsWhatWasDrawnFromTheTop)
{
    Window &window = OffScreen();
    window.Begin();
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, window.Height() - 100, 50, 100); // the upper left corner
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    const Picture picture = window.Read();
    window.Show();
    ASSERT_EQ(picture.width, 540);
    ASSERT_EQ(picture.height, 960);
    EXPECT_EQ(picture.At(49, 99)[0], 255);
    EXPECT_EQ(picture.At(50, 99)[0], 0);
    EXPECT_EQ(picture.At(49, 100)[0], 0);
}
