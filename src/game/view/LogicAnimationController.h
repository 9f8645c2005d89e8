#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include "game/play/Tray.h"
#include <array>
#include <list>
#include <vector>

struct LevelViews;
namespace scene
{
class Node;
}

// Shows the tray as the player follows it: goods fly to their place, make room, and three equal ones pull together and vanish. The rules
// have decided all of it before; a good in the air is aimed anew when its place has moved meanwhile.
class LogicAnimationController
{
public:
    void Start(LevelViews *ofLevel); // with an empty tray; nothing: there is no level any more
    void SetBottomAnimationClasss(const Goods &bottomBlocks, const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind);
    void AimAll();                                 // each good towards the place that it has in the row now
    void RemoveBlockAnimation(const Block &block); // it left the tray without vanishing
    void Step(float seconds);
    bool Settled() const { return vanishing.empty() && flying == 0; }
    float Time() const { return gameRunTime; }

    Event<> merging;             // three goods begin to pull together
    Event<Vec2, int> eliminated; // three goods of this kind vanished at this point of the screen

private:
    struct Good
    {
        Block *block;
        int slot = -1; // where it stands or flies to
        bool arrived = false, moving = false, grows = false;
        bool waits = false;     // for the ribbon of its tied shelf to go, or for the finger's lift to end
        bool isOnClick = false; // aimed anew in the air: it flies on in a straight line
        float start = 0, time = 0;
        Vec3 from, to;
        float fromScale = 1, toScale = 1;
        Quat fromRotation = Quat(1, 0, 0, 0);
        scene::Node *shadow = nullptr;
    };
    struct Vanishing
    {
        std::array<Good *, 3> goods;
        bool isRemind = false, started = false;
        float start = 0;
        std::array<Vec3, 3> from;
        Vec3 center3D; // where they meet
    };

    int GetAnimationDataInsertIndex(int blockId) const;
    Good *Find(const Block &block);
    bool IsMerging(const Good &good) const;
    void Aim(Good &good, int slot, bool grows);
    void Move(Good &good);
    bool Merge(Vanishing &triple); // true: it is over
    void StartMerge(Vanishing &triple);
    void PoseMerge(const Vanishing &triple, float passed);
    void Remove(Good &good);
    Quat Turned() const;

    LevelViews *views = nullptr;
    std::list<Good> goods; // from left to right; with those that are about to vanish
    std::list<Vanishing> vanishing;
    float gameRunTime = 0;
    int flying = 0;
};
