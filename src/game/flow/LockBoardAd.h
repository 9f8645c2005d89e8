#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameTypes.h"

class GameController;
struct ShelfLine;

// Plays the video that a locked shelf offers, then breaks all its planks with a hammer.
class LockBoardAd : public Trackable
{
public:
    explicit LockBoardAd(GameController &game) : game(game) {}

    static bool IsOffered(GameMode mode);
    void AdBreakBoardLock(ShelfLine &line, Vec2 label); // pixels, as in Hud
    void Stop();                                        // call when the level ends: a video that ends later has no effect

private:
    Task<> BreakBoardLock(Vec2 shelfPosition, ShelfLine *line);

    GameController &game;
    Scope routines;
};
