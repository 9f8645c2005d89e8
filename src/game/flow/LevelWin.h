#pragma once
#include "engine/base/Task.h"

class GameController;

// Settles a won level: grants all rewards before the first animation starts, then celebrates and shows the result.
namespace LevelWin
{
Task<> Main(GameController &controller);     // on the main road; ends when the result shows
Task<> Activity(GameController &controller); // of any other mode; its activity shows the result on the home screen
}
