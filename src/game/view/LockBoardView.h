#pragma once
#include <vector>

struct LevelStage;
namespace scene
{
class Node;
}

// The planks before a locked shelf, one for each lock, and the label that counts them. They break from the top down.
class LockBoardView
{
public:
    LockBoardView(const LevelStage &stage, scene::Node &board, int width, int locks, bool offersVideo);

    void RefreshLockBoardUI(int left);
    const scene::Node *ADIcon() const; // what offers to break them all; nothing where nothing does

private:
    void PlayBreakBoareAnimation(scene::Node &piece);

    const LevelStage &stage;
    std::vector<scene::Node *> lockBoardLines; // the lowest first
    scene::Node *label;                        // gone with the last plank
};
