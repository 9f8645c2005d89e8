#pragma once
#include "engine/app/Window.h"
#include "engine/graphics/Picture.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>

// For tests that draw: one off-screen context per test program. The pictures are saved in the build's pictures/ folder.
inline Window &OffScreen(int width = 540, int height = 960) // the first call sets the size, unless SCREEN=640x960 is given
{
    if(const char *size = std::getenv("SCREEN"))
        std::sscanf(size, "%dx%d", &width, &height);
    static Window *const window =
        new Window({.title = "tests",
                    .width = width,
                    .height = height,
                    .offScreen = true}); // never deleted, because some drivers leak memory when a context is closed
    return *window;
}

inline void SavePicture(const Picture &picture, const std::string &name)
{
    std::filesystem::create_directories("pictures");
    picture.SavePng("pictures/" + name + ".png");
}
