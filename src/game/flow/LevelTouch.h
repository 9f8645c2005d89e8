#pragma once
#include "engine/base/Geometry.h"

class Guides;
class LockBoardAd;
struct Block;
struct InputEvent;
struct RunningLevel;

// Takes the goods that the player touches. Pressing lifts a good and releasing takes it; moving the finger away cancels the tap.
class LevelTouch
{
public:
    LevelTouch(RunningLevel &game, Guides &guides, LockBoardAd &lockBoardAd) : game(game), guides(guides), lockBoardAd(lockBoardAd) {}

    void TakeInput(const InputEvent &event, float screenHeight); // call only while goods can be tapped
    void PutDown();                                              // ends the touch without taking the good
    void Step();                                                 // call every frame
    void Stop() { targetBlock = nullptr; }

private:
    Block *GoodInGuidesLight(Vec2 pixel) const;
    void Press(Vec2 pixel);
    void Release();
    bool IsUnderFinger() const; // the finger has not left the good; a moving shelf or belt does not count
    void TakeDeveloperKey(int key);

    RunningLevel &game;
    Guides &guides;
    LockBoardAd &lockBoardAd;
    Block *targetBlock = nullptr; // the good under the finger
    Vec2 finger{};                // last position of the finger in pixels
    Vec2 pressedPlace{};          // where that good was when the finger came down, or the finger itself if a guide had lit the good
};
