#pragma once
#include "frame/start/ChangeSceneUIPram.h"
#include <vector>

class BaseUIView;
namespace gui
{
class Loader;
}

// The curtain starts to open on the new scene.
struct CurtainOpensEventArg
{
    float seconds; // that it takes
};

// Runs a change of scene on a curtain screen: shows `picture` in the loaders, plays the screen's transition "StartAni", awaits the close
// action, plays "EndAni" and closes the screen. The actions run to their end even if the screen is closed first.
Task<> PlayCurtain(BaseUIView &screen, ChangeSceneUIPram pram, std::string picture, std::vector<gui::Loader *> loaders);
