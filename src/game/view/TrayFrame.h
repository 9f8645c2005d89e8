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

// Displays the frame of the tray with its seven or eight places, and the padlocks on places that collect targets unlock.
class TrayFrame
{
public:
    TrayFrame(const LevelStage &stage, scene::Node &plane, const char *lockModel);
    ~TrayFrame();

    void Refresh();                   // updates the places and locks from the rules; locks of completed targets stay until their animation
    void PlayBottomUnLockAnimation(); // opens the rightmost lock, if any
    int Locked() const;               // number of places that are still locked
    Vec3 GetBottomGameObjectWorldPosition(int slot) const; // centre of the place
    Vec3 ToWorld(Vec3 onTray) const;                       // a place relative to the tray, which moves with the camera
    Vec3 FromWorld(Vec3 place) const;

    Event<> freed; // a lock has disappeared

private:
    float GetAddOneZoneScale() const; // scale of each place, so that eight fit
    void PlaceLock(scene::Node &lock, int slot, float time);
    void PlayAddOneZoneAnimation();
    void PulseEffect();

    const LevelStage &stage;
    scene::Node &holder, &places; // parents of the frame, and of goods and locks
    std::vector<scene::Node *> bottomLocksGo;
    int held = 0; // visible locks, including those that are opening
    bool hasEight = false;
};
