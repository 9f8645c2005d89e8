#pragma once
#include <functional>

struct LevelStage;
namespace scene
{
class Node;
}

// The ribbon across a tied shelf, with its bow.
class LinkFlower
{
public:
    LinkFlower(const LevelStage &stage, scene::Node &board, int width);

    void LinkBoardBreakAnimation(std::function<void()> done); // the bow swells and flies apart, the ribbon snaps back, and both are removed

private:
    const LevelStage &stage;
    scene::Node &linkFlower;
};
