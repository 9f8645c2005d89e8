#pragma once
#include <vector>

struct LevelStage;
namespace scene
{
class Node;
}

// The planks in front of a locked shelf, one for each lock, with a label that shows their number. They break from top to bottom.
class LockBoardView
{
public:
    LockBoardView(const LevelStage &stage, scene::Node &board, int width, int locks, bool offersVideo);

    void RefreshLockBoardUI(int left);
    const scene::Node *ADIcon() const; // the icon that offers a video; null if there is none

private:
    void PlayBreakBoareAnimation(scene::Node &piece);

    const LevelStage &stage;
    std::vector<scene::Node *> lockBoardLines; // lowest first
    scene::Node *label;                        // removed with the last plank
};
