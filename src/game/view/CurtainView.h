#pragma once
#include <functional>

struct LevelStage;
namespace scene
{
class Node;
}

// The curtain in front of a shelf, in two halves that open to the sides. Removed with this object.
class CurtainView
{
public:
    CurtainView(const LevelStage &stage, scene::Node &board, int width, bool open);
    ~CurtainView();
    CurtainView(const CurtainView &) = delete;

    // These return true if the curtain moves.
    bool SetOpen(bool open);
    bool Blink(); // an open curtain closes and opens again

private:
    void RefreshCurtainShelf(float time, bool open, std::function<void()> done = {});

    const LevelStage &stage;
    scene::Node &curtain;
    const float width;
    bool isOpen;
};
