#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameTypes.h"

class GameController;
struct ShelfLine;

// The video that the label of a locked shelf offers, and the hammer that then breaks all its planks.
class LockBoardAd : public Trackable
{
public:
    explicit LockBoardAd(GameController &game) : game(game) {}

    static bool IsOffered(GameMode mode);
    void AdBreakBoardLock(ShelfLine &line, Vec2 label); // pixels, as in Hud
    void Stop();                                        // the level is gone: a video that ends later breaks nothing

private:
    Task<> BreakBoardLock(Vec2 shelfPosition, ShelfLine *line);

    GameController &game;
    Scope routines;
};
