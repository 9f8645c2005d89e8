#pragma once
#include "engine/base/Space.h"

class GoodViews;
struct Block;
struct LevelStage;
namespace scene
{
class Node;
}

// Displays the belt in the lowest row of the cupboard. Moves its goods by the level's clock and removes those that have left the screen.
class BeltView
{
public:
    BeltView(const LevelStage &stage, GoodViews &goods, float conveyorTimeSpace);

    void InitConveyorBlockGameObject(Block &block);
    void PlayRevertConveyorBlockAnimation(Block &block); // moves the good from the tray to the belt's start, where it will return
    void UpdateConveyorBlockPosition();

private:
    void FitToScreen();             // the belt reaches beyond both edges of the screen
    Vec3 GetConveyorOffset() const; // position of the belt's start, left of the screen
    Vec3 Beginning() const;
    Vec3 GetConveyorBlockRealPosition(const Block &block) const;

    const LevelStage &stage;
    GoodViews &goods;
    scene::Node &belt;
    const float conveyorTimeSpace;
};
