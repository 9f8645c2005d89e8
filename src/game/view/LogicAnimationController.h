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

// Shows the tray as the player follows it: goods fly to their place, make room, and three equal ones pull together and vanish.
// The rules have decided all of it before; a good in the air is aimed anew when its place has moved meanwhile.
class LogicAnimationController
{
public:
    void Start(LevelViews *ofLevel); // with an empty tray; nothing: there is no level any more
    void SetBottomAnimationClasss(const Goods &bottomBlocks, const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind);
    void AimAll(); // each good towards the place that it has in the row now
    // It left the tray without vanishing. The others close the gap after so many seconds.
    void RemoveBlockAnimation(const Block &block, float gapTime = 0);
    void UpdateLogicAnimations(float seconds);
    bool Settled() const { return eliminateAnimations.empty() && flying == 0; }
    float Time() const { return gameRunTime; }
    void DebugLogicAnimations() const; // for developers: logs what still moves, if anything does

    Event<> merging;             // three goods begin to pull together
    Event<Vec2, int> eliminated; // three goods of this kind vanished at this point of the screen

private:
    struct BottomGoodAnimationData // one good as the tray shows it
    {
        Block *block;
        int slot = -1; // where it stands or flies to
        bool arrived = false, moving = false, canPlayScale = false;
        bool waits = false;     // for the ribbon of its tied shelf to go, or for the finger's lift to end
        bool isOnClick = false; // aimed anew in the air: it flies on in a straight line
        float startTime = 0, time = 0;
        Vec3 from, to;
        float fromScale = 1, toScale = 1;
        Quat fromRotation = Quat(1, 0, 0, 0);
        scene::Node *shadow = nullptr;
    };
    struct EliminateAnimation // three that are about to vanish
    {
        std::array<BottomGoodAnimationData *, 3> eliminateBlockGroup;
        bool isRemind = false, started = false;
        float startTime = 0;
        std::array<Vec3, 3> from;
        Vec3 center3D; // where they meet
    };

    int GetAnimationDataInsertIndex(int blockId) const;
    BottomGoodAnimationData *GetGoodAnimationDataInQueue(const Block &block);
    bool IsMerging(const BottomGoodAnimationData &good) const;
    void Aim(BottomGoodAnimationData &good, int slot, bool canPlayScale);
    void Move(BottomGoodAnimationData &good);
    bool Merge(EliminateAnimation &triple); // true: it is over
    void StartMerge(EliminateAnimation &triple);
    void PoseMerge(const EliminateAnimation &triple, float passed);
    void Remove(BottomGoodAnimationData &good);
    Quat Turned() const;

    LevelViews *views = nullptr;
    std::list<BottomGoodAnimationData> bottomGoodQueue; // from left to right; with those that are about to vanish
    std::list<EliminateAnimation> eliminateAnimations;
    float gameRunTime = 0, gapCloses = 0; // gapCloses: the goods keep their places until then
    int flying = 0;
};
