#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include "game/view/GoodView.h"
#include <list>
#include <vector>

class GoodViews;
struct Block;
struct LevelStage;

// Magnets at work: one comes before the middle of the screen, the goods that it takes fly to it and stick, and it carries them off.
class MagnetViews
{
public:
    static constexpr float takeOffTime = 0.4f; // until the goods that it pulls have left their places

    MagnetViews(const LevelStage &stage, GoodViews &goods, const Event<Vec2> &collected) : stage(stage), goods(goods), collected(collected)
    {
    }

    void Call(Block &magnet); // one that stood on a shelf
    void Pull(Block &block);  // to the magnet that has just been called; else one comes from above
    void Step(float seconds);
    bool Settled() const { return magnets.empty(); }

private:
    struct Flier
    {
        GoodView view;
        Vec3 from; // in the world
        float fromScale;
    };
    struct Magnet
    {
        Flier itself;
        std::vector<Flier> load = {};
        float age = 0;
        bool isFull = false;
    };

    Flier Adopt(Block &block);
    Flier MakeMagnet() const;
    Vec3 Place() const; // of its poles
    void Pose(Magnet &magnet) const;

    const LevelStage &stage;
    GoodViews &goods;
    const Event<Vec2> &collected;
    std::list<Magnet> magnets;
};
