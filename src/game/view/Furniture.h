#pragma once
#include <vector>

class GoodViews;
struct GameInfo;
struct LevelStage;
struct LogicBlock;
namespace scene
{
class Node;
}

// What stays in its place all through a level: built shelves, and boxes with the bar that tells how much is left in them.
class Furniture
{
public:
    Furniture(const LevelStage &stage, const GameInfo &levelInfo);

    void RefreshBoxBlock();

    // While hanging shelves come down the boxes are away; then they pop up, and after them their goods. False: there are none.
    bool HideBoxes(GoodViews &goods);
    void ShowBoxesCo(GoodViews &goods);

private:
    void AddBoard(const LogicBlock &shelf, const GameInfo &levelInfo);
    void AddBox(int index, const GameInfo &levelInfo);

    const LevelStage &stage;
    std::vector<scene::Node *> boxGameObjects;
};
