#pragma once
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/graphics/Texture.h"
#include "tests/support/Drawing.h"
#include <epoxy/gl.h>

inline int CountDifferent(const Picture &a, const Picture &b) // pixels
{
    constexpr int visible = 8;
    int count = 0;
    for(std::size_t pixel = 0; pixel < a.pixels.size(); pixel += 4)
    {
        int difference = 0;
        for(std::size_t channel = 0; channel < 3; ++channel)
            difference = std::max(difference, std::abs(a.pixels[pixel + channel] - b.pixels[pixel + channel]));
        count += difference > visible;
    }
    return count;
}

// The window keeps its picture and draws only what has changed. This compares it with a picture that is drawn anew.
class PictureCheck
{
public:
    explicit PictureCheck(App &app) : app(app) {}

    int CountWrongPixels(const std::string &name) // saves both pictures if there are many
    {
        app.Draw();
        const Picture kept = app.window.Read();
        RenderTarget target(kept.width, kept.height, true);
        target.Begin();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        app.drawScene.Fire();
        app.stage.Draw(canvas);
        target.End();
        const Picture fresh = target.Read();
        const int wrong = CountDifferent(kept, fresh);
        if(wrong > tolerated)
        {
            SavePicture(kept, "kept-" + name);
            SavePicture(fresh, "fresh-" + name);
        }
        return wrong;
    }
    static constexpr int tolerated = 30; // rounding

private:
    App &app;
    Canvas canvas;
};
