#pragma once
#include "game/view/BeltView.h"
#include "game/view/Furniture.h"
#include "game/view/GoodViews.h"
#include "game/view/LevelLook.h"
#include "game/view/LevelStage.h"
#include "game/view/MagnetViews.h"
#include "game/view/ShelfViews.h"
#include "game/view/TrayFrame.h"

// The views of one level. Created and destroyed with it.
struct LevelViews
{
    LevelViews(LevelStage shared, const GameInfo &levelInfo, const LevelLook &look, scene::Node &plane, const Event<Vec2> &collected);

    const LevelStage stage;
    const LevelLook look;
    Furniture furniture;
    ShelfViews shelves;
    GoodViews goods;
    MagnetViews magnets;
    TrayFrame frame;
    std::optional<BeltView> belt;
    bool hidesBoxes = false;     // until the shelves have come down
    bool goodsAreRaised = false; // until they drop in
};
