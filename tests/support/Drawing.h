#pragma once
#include "engine/app/Window.h"
#include "engine/graphics/Picture.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>

// For tests that draw: one off-screen context a test program, and the folder pictures/ of the build to look at what they drew.
inline Window &OffScreen(int width = 540, int height = 960) // the first call decides; SCREEN=640x960 overrules it
{
    if(const char *size = std::getenv("SCREEN"))
        std::sscanf(size, "%dx%d", &width, &height);
    static Window *const window =
        new Window({.title = "tests", .width = width, .height = height, .offScreen = true}); // for good: drivers forget memory when they go
    return *window;
}

inline void SavePicture(const Picture &picture, const std::string &name)
{
    std::filesystem::create_directories("pictures");
    picture.SavePng("pictures/" + name + ".png");
}
