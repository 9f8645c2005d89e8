#pragma once
#include "game/play/Tray.h"
#include <vector>

// Hears at once what a running level has decided, to show it in its own time. This one does nothing: automatic play and tests need no more.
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

    virtual void OnBlockClick() {}                          // a take begins, by a finger, a hint or a guide
    virtual void OnTake(Block &, int /*box*/) {}            // left the shelves for the tray; box: -1, or the one it was in
    virtual void OnSpecialTake(Block &) {}                  // a magnet or clock good, which never enters the tray
    virtual void OnCover(Block &, Cover, int /*left*/) {}   // changed; 0: gone
    virtual void OnGoldCollected(Block &, int /*count*/) {} // in this level so far
    virtual void OnBombExplode(Block &) {}
    virtual void OnBoardChanged() {} // goods came forward; shelves went, fell or came back; curtains changed
    virtual void OnTrayChanged(const std::vector<Tray::Triple> & /*triples*/, bool /*placesMoved*/, bool /*isRemind*/) {}
    virtual void OnTriple(const Tray::Triple &) {}       // gone for the rules; the picture vanishes later
    virtual void OnMagnet(Block &, bool /*fromTray*/) {} // flies to the automatic magnet
    virtual void OnRevert(Block &) {}                    // went back to where it came from
    virtual void OnRemap(const Goods & /*front*/) {}     // was mixed: these land anew
    virtual void OnTargetsChanged() {}
    virtual void OnLock(ShelfLine &, int /*left*/) {}
    virtual void OnLinkBreak(ShelfLine &) {} // all its goods come at once
    virtual void OnBelt(Block &) {}          // another one rides in
    virtual void OnProgress(int /*left*/) {}
    virtual void OnPropsChanged() {}
};
