#pragma once
#include "game/play/Tray.h"
#include <vector>

// Is notified of every change in a level as soon as the rules have decided it, and displays it at its own pace. This base class does
// nothing, for automatic play and tests.
class LevelListener
{
public:
    enum class Cover
    {
        Gold,
        Ice,
        Bomb
    };

    virtual ~LevelListener() = default;

    virtual void OnBlockClick() {}                          // a good is about to be taken, by touch, a hint or a guide
    virtual void OnTake(Block &, int /*box*/) {}            // moved from the shelves to the tray; box: the box it was in, or -1
    virtual void OnSpecialTake(Block &) {}                  // a magnet or clock good was taken, which does not go into the tray
    virtual void OnCover(Block &, Cover, int /*left*/) {}   // left: remaining steps; 0: the cover is gone
    virtual void OnGoldCollected(Block &, int /*count*/) {} // count: total in this level
    virtual void OnBombExplode(Block &) {}
    virtual void OnBoardChanged() {} // goods moved forward, or shelves or curtains changed
    virtual void OnTrayChanged(const std::vector<Tray::Triple> & /*triples*/, bool /*placesMoved*/, bool /*isRemind*/) {}
    virtual void OnTriple(const Tray::Triple &) {}       // removed by the rules; the display follows later
    virtual void OnMagnet(Block &, bool /*fromTray*/) {} // taken by the automatic magnet
    virtual void OnRevert(Block &) {}                    // returned to its previous place
    virtual void OnRemap(const Goods & /*front*/) {}     // all goods were shuffled; `front` lists the visible ones
    virtual void OnTargetsChanged() {}
    virtual void OnLock(ShelfLine &, int /*left*/) {}
    virtual void OnLinkBreak(ShelfLine &) {} // all goods of a tied shelf are taken at once
    virtual void OnAllCurtainsClosed() {}    // no good could have been taken, so all curtains are open now
    virtual void OnBelt(Block &) {}          // a new good on the belt
    virtual void OnProgress(int /*left*/) {}
    virtual void OnPropsChanged() {}
};
