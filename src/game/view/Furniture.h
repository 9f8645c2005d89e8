#pragma once
#include "engine/base/Space.h"
#include <span>
#include <vector>

class GoodViews;
struct GameInfo;
struct LevelStage;
struct LogicBlock;
namespace scene
{
struct Cupboard;
class Node;
}

// The fixed parts of a level: shelves (boards with their trim, or one prebuilt model), and boxes with the bar that shows how full they are.
class Furniture
{
public:
    Furniture(const LevelStage &stage, const GameInfo &levelInfo);

    void RefreshBoxBlock();
    void ChangeBoardTexture(int BoardTexture, int BoardLineTexture); // numbers from Models::FindTexture; -1 keeps the present one

    // Blocks taps on goods behind the HUD: covers the level's width from this height up to the last row. Replaces the previous one.
    void InitShelfCoverBoard(float y);

    // Hides boxes and front boards while hanging shelves come down. Afterwards they appear, followed by the goods in the boxes. Returns
    // false and hides nothing if no box contains goods.
    bool HideBoxes(GoodViews &goods);
    void ShowBoxesCo(GoodViews &goods);

private:
    struct Trim
    {
        const char *name;
        Vec3 at, scale, rotation;
    };
    scene::Cupboard Inside(bool isPrebuilt) const;
    void AddPrebuiltShelf(const GameInfo &levelInfo);
    void AddFrontBoard(const LogicBlock &shelf, const GameInfo &levelInfo);
    void AddBackBoard(const LogicBlock &shelf, const GameInfo &levelInfo);
    scene::Node &AddBoard(const LogicBlock &shelf, Vec3 position, Vec3 size, Vec4 tiling, const GameInfo &levelInfo);
    void InitShelfLine(scene::Node &board, std::span<const Trim> trims, const GameInfo &levelInfo);
    void AddBox(int index, const GameInfo &levelInfo);

    const LevelStage &stage;
    std::vector<scene::Node *> boxGameObjects, BoardGameObjects, BoardLineGameObjects;
    std::vector<scene::Node *> BoxBoardGameObjects; // the front boards
    scene::Node *cover = nullptr;
};
