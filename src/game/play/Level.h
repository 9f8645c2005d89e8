#pragma once
#include "game/board/Board.h"
#include "game/board/Dealing.h"
#include "game/play/ShelfFunctions.h"
#include "game/play/Tray.h"
#include "game/props/Belt.h"
#include "game/props/GameDropLineLogicUtils.h"
#include <memory>

class LevelListener;
class Random;

enum class FailedType
{
    out_of_space = 0,
    BombExplode = 1,
    out_of_time = 2,
    lock_shelf = 3
};

// Test groups that change the rules.
struct LevelGroups
{
    bool N28 = false; // the hint prefers the kind that needs the fewest goods
    bool N29 = false; // undo remains possible after a triple
    bool N30 = false; // a shuffle includes shelves above the screen
};

// The rules of a running level: decides immediately what a tap, a prop or a magnet changes. Display, sounds, time and rewards are handled
// by the listener.
class Level
{
public:
    Level(MapData map, const GameInfo &levelInfo, const DealingRules &rules, const LevelGroups &groups, Random &random,
          LevelListener &listener);

    // Taps
    bool CanLift(const Block &block) const;         // pressing the finger on it lifts it
    bool IsBlockCanClick(const Block &block) const; // releasing the finger takes it
    void BlockClick(Block &block, bool isMagnet = false, bool refreshBottomBlock = true);

    // Props and other help. Functions that return a bool return false if nothing changed.
    bool IsRevertUsable() const { return isRevertEnable && !tray.withdrawPropBlocks.empty(); }
    bool RevertBlock(bool isRevive = false); // puts the last good back
    bool MagnetBlock(bool isDaily);          // the hint: collects a triple
    bool CanRefreshPropUse() const;
    void RemapBlock();                              // shuffles all goods
    bool AddOneZone();                              // adds the eighth slot
    void AutoMagnetBlock(int triples = 1);          // collects this many triples and opens one lock
    void ReviveRevertBlockCo();                     // collects two triples, and more until two places are free
    std::vector<int> KindsThatAReviveTakes() const; // based on the current tray
    void BringToBoxHead(Block &block);              // makes a good inside a box the first one

    // State
    int GetGameOverNum() const { return isAddOneZonePropUsed ? 8 : 7; }
    int GetUnCollectedGoodLogicNum() const; // tray places that are reserved for collect targets
    int GetUnCollectedGoodShowNum() const;
    int GetCurrentAllBlockNum() const; // goods left to clear; 0 means that the level is won
    Block *GetBlockById(int id) const;
    bool IsDropBoardMode() const { return board.mapData.overScreenRow > 0; } // the shelves hang
    bool IsConveyorMode() const;
    bool IsBottomLockMode() const { return GetBottomLockInitNum() > 0; }
    int GetBottomLockInitNum() const;              // initial number of locked tray places
    std::vector<int> GetConveyorTargetNum() const; // reserved: what is left of each collect target
    int GetConceyorBlockIndex(int id) const;       // index of this kind in the collect targets, or -1
    bool IsWon() const { return isGameOver && GetCurrentAllBlockNum() == 0; }
    int GetNeedRevertGoodCount() const; // goods that must leave the tray to free three places
    void CheckGameOver();               // ends the level if it is won or lost
    void Fail(FailedType why);          // for failures outside the rules, such as the timer
    void Continue() { isGameOver = false; }
    void Skip() { isSkipGame = isGameOver = true; } // wins the level immediately

    void LockBoardRestartGame(); // continues after a failure by opening a shelf

    void RunBelt(double clock); // call every frame
    double BeltClock() const { return beltClock; }
    Block &PrepareTripleOnBelt(int id); // puts two goods of this kind into the tray and the third on the belt
    void ShowTarget(int id);            // the HUD has counted three more goods of this kind

    Board board;
    std::unique_ptr<Belt> belt;                      // null on most levels
    std::unique_ptr<GameDropLineLogicUtils> shelves; // the hanging shelves
    std::unique_ptr<ShelfFunctions> functions;
    Tray tray;
    OrderedMap<int, GameTargetRecord> conveyorTargets;
    bool isGameOver = false;
    FailedType failedType = FailedType::out_of_space;
    bool isAddOneZonePropUsed = false;
    int collectGoldCount = 0;
    std::string regionLog; // for developers: the kinds in each region; empty if the goods were not dealt by regions

private:
    void BreakCovers(Block &block, int box, bool isLink);
    void Shrink(OrderedMap<Block *, int> &covers, int kind, const Block &taken, int box);
    void RefreshBombBlock(const Goods &taken);
    void TakeBatch(Block &block, bool isMagnet);
    void Take(Block &block, bool isMagnet, bool isLink); // isLink: taken together with another good of its tied shelf
    void LeaveShelf(Block &block);
    void FinishTakes();
    bool IsSeen(const Block &block) const; // not above the screen and not behind other goods of its shelf
    void CheckOutOfSpaceGameOver();
    void CheckLockBoardGameOver();
    bool GetUnlockBoardBlock() const; // whether any good is left that is not behind a lock
    void ThawWhenStuck();
    void RefreshBottomBlock();
    void Eliminate(const std::vector<Tray::Triple> &triples, bool isRemind);
    void RemoveLogicEliminateBlock(const std::vector<Tray::Triple> &groups);
    void LowerTarget(int id);
    void SetRevertPropEnable(bool enable);
    void CollapseAndRefreshNormalBlock();

    Block *FindGood(int id, bool lowestFirst);
    Block *RemoveConveyor(int id);
    Block *DoRemoveBlock(int id, bool lowestFirst);
    int GetDailyMaxNumBlockId() const;
    void RemoveRemindBlock(int id, int count, Goods remindBlocks, bool isDaily);
    bool AutoRemoveBlock(int id);
    bool CollectTriple(); // returns false if no goods are left to collect

    const GameInfo &levelInfo;
    LevelGroups groups;
    Random &random;
    LevelListener &listener;
    bool isRevertEnable = true, isSkipGame = false;
    double beltClock = 0;
    Goods leaving; // taken goods that their shelves still count until the take is complete
};
