#pragma once

struct LevelStage;
namespace scene
{
class Node;
}

// The curtain before a shelf: two halves that gather at their outer edges. It goes with this object.
class CurtainView
{
public:
    CurtainView(const LevelStage &stage, scene::Node &board, int width, bool open);
    ~CurtainView();
    CurtainView(const CurtainView &) = delete;

    bool SetOpen(bool open); // true: it moves

private:
    void RefreshCurtainShelf(float time);

    const LevelStage &stage;
    scene::Node &curtain;
    const float width;
    bool isOpen;
};
