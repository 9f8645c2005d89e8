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

// Animates magnets: a magnet moves to the middle of the screen, attracts its goods and carries them away.
class MagnetViews
{
public:
    static constexpr float takeOffTime = 0.4f; // until the attracted goods have left their places

    MagnetViews(const LevelStage &stage, GoodViews &goods, const Event<Vec2> &collected) : stage(stage), goods(goods), collected(collected)
    {
    }

    void Call(Block &magnet); // uses a magnet that stood on a shelf
    void Pull(Block &block);  // moves the good to the latest magnet, or to a new one from above
    void Step(float seconds);
    bool Settled() const { return magnets.empty(); }

private:
    struct Flier
    {
        GoodView view;
        Vec3 from; // in world coordinates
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
    Vec3 Place() const; // position of the magnet's poles
    void Pose(Magnet &magnet) const;

    const LevelStage &stage;
    GoodViews &goods;
    const Event<Vec2> &collected;
    std::list<Magnet> magnets;
};
