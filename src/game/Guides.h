#pragma once
#include "engine/base/Task.h"
#include "frame/GameTypes.h"
#include <optional>

class GameController;
struct Block;
struct GuideLook;

// Shows a new player what there is to tap, each thing once and on the level where it is new. A guide may hold up the clock, the goods and
// the props until the player has done what it asks for; it never outlives its level, and whatever it pointed at ends it.
class Guides
{
public:
    explicit Guides(GameController &game) : game(game) {}

    // Guides by number, with a setting each that says whether they were shown
    static bool IsGuideTypeGuideOver(int guide);
    static void MakeGuideTypeGuideOver(int guide);

    void OnGameStart();
    void OnTake(const Block &block); // by the player's finger
    void OnGoodEliminate();
    void OnPropUsed(); // or tried
    void Stop();

    // What the player may do now
    bool HoldsClock() const { return allowedGood || allowedProp || explains; }
    bool Allows(const Block &block) const { return !HoldsClock() || allowedGood == &block; }
    bool Allows(PropType prop) const { return !HoldsClock() || allowedProp == prop; }
    const Block *AskedGood() const { return allowedGood; } // the only thing that can be tapped, if there is one
    std::optional<PropType> AskedProp() const { return allowedProp; }

private:
    void ShowFirstLevel();
    void ShowProp();
    void ShowMagnetGood();
    void Explain();
    Task<> EndWithTap();
    void Show(const GuideLook &look);
    void Trace(const char *tip) const;

    GameController &game;
    bool isLevelGuide = false; // one has ended in this level: no other begins
    bool shows = false;
    bool explains = false; // something to be read: any tap ends it
    std::optional<PropType> allowedProp;
    const Block *allowedGood = nullptr;
    Task<> waiting;
};
