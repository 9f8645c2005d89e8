#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <vector>

struct LevelStage;
namespace scene
{
class Node;
}

// The tray itself: its seven or eight places, and the padlocks that hold the first of them until the wishes of the level are collected.
class TrayFrame
{
public:
    TrayFrame(const LevelStage &stage, scene::Node &plane, const char *lockModel);
    ~TrayFrame();

    void Refresh();                   // follows the rules: the eighth place, and no more locks than targets that are shown as open
    void PlayBottomUnLockAnimation(); // opens the rightmost lock, if there is one
    int Locked() const;               // places that goods may not use yet
    Vec3 GetBottomGameObjectWorldPosition(int slot) const; // in the world

    Event<> freed; // a lock has gone

private:
    float GetAddOneZoneScale() const; // of each place, to make room for an eighth
    void PlaceLock(scene::Node &lock, int slot, float time);
    void PlayAddOneZoneAnimation();
    void PulseEffect();

    const LevelStage &stage;
    scene::Node &holder, &places; // of the frame; of goods and locks
    std::vector<scene::Node *> bottomLocksGo;
    int held = 0; // locks that are seen, also those that are opening
    bool hasEight = false;
};
