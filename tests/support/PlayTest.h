#pragma once
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Log.h"
#include "engine/gui/Component.h"
#include "engine/gui/Stage.h"
#include "game/flow/GameController.h"
#include "tests/support/TestGame.h"
#include "tools/play/SelfPlay.h"
#include <gtest/gtest.h>
#include <optional>

// The whole game, played by touch. Every helper is bounded and fails the test with a message when the game makes no progress.
//
//   PlayTest({.level = 30});  game.Start();
//   WinLevel();                                 // back at home, every window closed
//   WinLevel(UISortingOrder::RaceUI_UIView);    // stops as soon as this window shows
struct PlayTest : testing::Test
{
    using StopAt = std::optional<UISortingOrder>; // a screen that must appear on the way home, and is left open

    PlayTest();
    explicit PlayTest(const TestGame::Options &options);
    ~PlayTest() override;

    TestGame game;
    Hand hand{game.app, "pictures"};
    SelfPlay player{game.app, "pictures"};

    GameController &Levels() { return GameEntry::GameController(); }
    BaseUIView *Shows(UISortingOrder screen);
    gui::Object &Part(UISortingOrder screen, const std::string &path); // throws when there is none
    void Press(UISortingOrder screen, const std::string &path);
    bool WaitFor(const std::function<bool()> &condition, double atMost = 20);

    // From home through the next main level and back. Windows on the way are closed; a lost level is given up and costs its life.
    // The short forms do not tap the goods, but run the real start and ending, and a win earns real stars and golden goods.
    void WinLevel(StopAt stopAt = {});
    void LoseLevel(StopAt stopAt = {});
    void WinLevelByTouch(StopAt stopAt = {}); // uses free hints, so that it always wins
    void LoseLevelByTouch(StopAt stopAt = {});
    void ReturnHome(StopAt stopAt = {}); // from an ended level or from any window

    // In a running level of any mode. They return when the level is over, before its ending is shown.
    void Win();        // by touch, with free hints
    void Lose();       // by touch: fills the tray
    void ClearLevel(); // wins without taps
    void FailLevel();  // loses without taps, as by a full tray
    void Tap(const Block &block);
    Block *Next(); // the good that a careful player would take

    void Enter(int level); // this main level, from the game's first start, from home or from another level
};
