#pragma once
#include "engine/app/App.h"
#include "engine/graphics/Texture.h"
#include "tests/support/Drawing.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <functional>

// The window keeps its picture and draws only what has changed; what has come to rest has smooth edges. This compares the picture with ones
// that are drawn anew, with and without smooth edges.
class PictureCheck
{
public:
    explicit PictureCheck(std::function<void()> draw) : draw(std::move(draw)) {}
    explicit PictureCheck(App &app) // the whole window
        : PictureCheck([&app, canvas = std::make_shared<Canvas>()] {
              app.drawScene.Fire();
              app.stage.Draw(*canvas);
          })
    {
    }

    int CountWrongPixels(const Picture &kept, const std::string &name) const // saves the pictures if there are many
    {
        const Picture rough = DrawAnew(kept, 1), smooth = DrawAnew(kept, 4);
        Picture marked = kept;
        std::vector<bool> isWrong(kept.pixels.size() / 4);
        for(std::size_t pixel = 0; pixel < kept.pixels.size(); pixel += 4)
        {
            bool fits = true;
            for(std::size_t i = pixel; i < pixel + 3; ++i)
            {
                const auto [least, most] = std::minmax(rough.pixels[i], smooth.pixels[i]);
                fits = fits && kept.pixels[i] + rounding >= least && kept.pixels[i] <= most + rounding;
            }
            if(fits)
                continue;
            isWrong[pixel / 4] = true;
            marked.pixels[pixel] = marked.pixels[pixel + 2] = 255; // magenta
            marked.pixels[pixel + 1] = 0;
        }
        int wrong = 0; // without lines that are one pixel wide: an edge that is rounded to the next pixel
        const auto width = std::size_t(kept.width);
        for(std::size_t at = 0; at + width + 1 < isWrong.size(); ++at)
            wrong += isWrong[at] && isWrong[at + 1] && isWrong[at + width] && isWrong[at + width + 1];
        if(wrong > tolerated)
        {
            SavePicture(kept, "kept-" + name);
            SavePicture(rough, "fresh-" + name);
            SavePicture(marked, "wrong-" + name);
        }
        return wrong;
    }
    static constexpr int tolerated = 60; // single pixels on smooth edges, where something else moves

private:
    static constexpr int rounding = 8;

    Picture DrawAnew(const Picture &like, int samples) const
    {
        RenderTarget target(like.width, like.height, true, samples);
        target.Begin();
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        draw();
        target.End();
        return target.Read();
    }

    std::function<void()> draw;
};
