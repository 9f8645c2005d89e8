#pragma once
#include "engine/base/Task.h"
#include "frame/GameTypes.h"
#include <functional>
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
    void OnPropUsed(PropType prop); // or tried
    void Step();
    void Stop();

    // What the player may do now
    bool HoldsClock() const { return holds && !waitsForBelt; }
    bool HurriesBelt() const { return waitsForBelt; }
    bool Allows(const Block &block) const { return !holds || allowedGood == &block; }
    bool Allows(PropType prop) const { return !holds || allowedProp == prop; }
    const Block *AskedGood() const { return allowedGood; } // the only thing that can be tapped, if there is one
    std::optional<PropType> AskedProp() const { return allowedProp; }
    bool HoldsAll() const { return holds && !allowedGood && !allowedProp; } // until a tap anywhere, or the belt has brought something

private:
    int LevelIndex() const; // of the player
    void ShowFirstLevel();
    void ShowProp();
    void ShowBelt();
    void ShowTrayLocks();
    void ShowMechanic(bool isAdventure);
    void ShowVideo();
    void ShowSpecialGood();
    void Show(const GuideLook &look);
    void Explain(const GuideLook &look, std::function<void()> then); // until the next tap
    Task<> AwaitTap();
    void Finish();
    void Trace(const char *tip) const;

    GameController &game;
    bool isLevelGuide = false; // one has ended in this level: no other begins
    bool shows = false, holds = false, waitsForBelt = false, isTapped = false;
    std::optional<PropType> allowedProp;
    const Block *allowedGood = nullptr;
    std::function<void()> afterTap;
    Task<> waiting;
};
