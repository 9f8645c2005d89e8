#pragma once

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

    bool SetOpen(bool open); // returns true if it moves

private:
    void RefreshCurtainShelf(float time);

    const LevelStage &stage;
    scene::Node &curtain;
    const float width;
    bool isOpen;
};
