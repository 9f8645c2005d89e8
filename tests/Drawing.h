#pragma once
#include "engine/app/Window.h"
#include "engine/graphics/Picture.h"
#include <filesystem>

// For tests that draw: one off-screen context a test program, and the folder pictures/ of the build to look at what they drew.
inline Window &OffScreen()
{
    static Window window({.title = "tests", .width = 540, .height = 960, .offScreen = true});
    return window;
}

inline void SavePicture(const Picture &picture, const std::string &name)
{
    std::filesystem::create_directories("pictures");
    picture.SavePng("pictures/" + name + ".png");
}
