#pragma once
#include "engine/base/Space.h"

class GoodViews;
struct Block;
struct LevelStage;
namespace scene
{
class Node;
}

// The belt through the lowest row of the cupboard. It carries its goods by the level's belt clock, and drops those that have left the
// screen.
class BeltView
{
public:
    BeltView(const LevelStage &stage, GoodViews &goods, float conveyorTimeSpace);

    void InitConveyorBlockGameObject(Block &block);
    void PlayRevertConveyorBlockAnimation(Block &block); // from the tray to the belt's beginning, where it will come in again
    void UpdateConveyorBlockPosition();

private:
    Vec3 GetConveyorOffset() const; // of its beginning, left of every screen
    Vec3 Beginning() const;
    Vec3 GetConveyorBlockRealPosition(const Block &block) const;

    const LevelStage &stage;
    GoodViews &goods;
    scene::Node &belt;
    const float conveyorTimeSpace;
};
