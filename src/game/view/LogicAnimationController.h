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

// Animates the tray: goods fly to their places, make room, and three equal ones merge and vanish. The rules have already decided all of
// this. A flying good changes its course when its place moves.
class LogicAnimationController
{
public:
    void Start(LevelViews *ofLevel); // starts with an empty tray; null: no level is running
    void SetBottomAnimationClasss(const Goods &bottomBlocks, const std::vector<Tray::Triple> &triples, bool placesMoved, bool isRemind);
    void AimAll(); // directs each good to its current place in the row
    // Removes a good that leaves the tray without vanishing. The others close the gap after `gapTime` seconds.
    void RemoveBlockAnimation(const Block &block, float gapTime = 0);
    void UpdateLogicAnimations(float seconds);
    bool Settled() const; // nothing flies or vanishes
    float Time() const { return gameRunTime; }
    void DebugLogicAnimations() const; // for developers: logs the animations that are still running

    Event<> merging;             // three goods start to merge
    Event<Vec2, int> eliminated; // three goods of this kind vanished at this position of the screen

private:
    struct BottomGoodAnimationData // a good in the tray's display
    {
        static constexpr int nowhere = -4;

        Block *block;
        int slot = nowhere; // its place, or the place it flies to; -1 to -3 in front of the middle
        bool moving = false, canPlayScale = false;
        bool waits = false;     // until the ribbon of its tied shelf is gone or the lift has ended
        bool isOnClick = false; // its course was changed in flight: continues in a straight line
        float startTime = 0, time = 0, landTime = -1;
        Vec3 from{}, to{}; // relative to the tray, which moves when the window changes its size
        float fromScale = 1, toScale = 1;
        Quat fromRotation = Quat(1, 0, 0, 0);
        scene::Node *shadow = nullptr;
    };
    struct EliminateAnimation // three goods that are about to vanish
    {
        std::array<BottomGoodAnimationData *, 3> eliminateBlockGroup;
        bool isRemind = false, started = false;
        float startTime = 0;
        std::array<Vec3, 3> from; // relative to the tray
        Vec3 center3D;            // where they meet
    };

    int GetAnimationDataInsertIndex(int blockId) const;
    BottomGoodAnimationData *GetGoodAnimationDataInQueue(const Block &block);
    bool IsMerging(const BottomGoodAnimationData &good) const;
    void Aim(BottomGoodAnimationData &good, int slot, bool canPlayScale);
    void Move(BottomGoodAnimationData &good);
    void Rest(const BottomGoodAnimationData &good);
    bool Merge(EliminateAnimation &triple); // returns true when it has ended
    void StartMerge(EliminateAnimation &triple);
    void PoseMerge(const EliminateAnimation &triple, float passed);
    void Remove(BottomGoodAnimationData &good);
    Quat Turned(float time) const;

    LevelViews *views = nullptr;
    std::list<BottomGoodAnimationData> bottomGoodQueue; // from left to right, including goods that are about to vanish
    std::list<EliminateAnimation> eliminateAnimations;
    float gameRunTime = 0, gapCloses = 0; // gapCloses: until this time, the goods keep their places
};
