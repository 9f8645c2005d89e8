#pragma once
#include "game/board/Board.h"
#include "game/board/Dealing.h"
#include "game/play/Tray.h"
#include "game/props/Belt.h"
#include "game/props/GameDropLineLogicUtils.h"
#include "game/props/ShelfFunctions.h"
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

// What the player's test groups change in the rules.
struct LevelGroups
{
    bool N28 = false; // the hint completes the kind that lacks least
    bool N29 = false; // a triple does not end what can be put back
    bool N30 = false; // mixing reaches shelves out of sight
};

// The rules of one level while it is played: what a tap, a prop or a magnet changes is decided here, at once and without a picture.
// Time, sounds, rewards and everything seen belong to others, who listen.
class Level
{
public:
    Level(MapData map, const GameInfo &levelInfo, const DealingRules &rules, const LevelGroups &groups, Random &random,
          LevelListener &listener);

    // Taps
    bool CanLift(const Block &block) const;         // a finger on it lifts it
    bool IsBlockCanClick(const Block &block) const; // and letting go takes it
    void BlockClick(Block &block, bool isMagnet = false, bool refreshBottomBlock = true);

    // Props and what else helps. False: nothing changed.
    bool IsRevertUsable() const { return isRevertEnable && !tray.withdrawPropBlocks.empty(); }
    bool RevertBlock(bool isRevive = false); // the last good goes back
    bool MagnetBlock(bool isDaily);          // the hint: completes a triple
    bool CanRefreshPropUse() const;
    void RemapBlock();                              // mixes all goods
    bool AddOneZone();                              // an eighth place
    void AutoMagnetBlock(int triples = 1);          // one magnet collects so many triples and chips one lock
    void ReviveRevertBlockCo();                     // collects two triples, and more until two places are free
    std::vector<int> KindsThatAReviveTakes() const; // from the tray as it is now
    void BringToBoxHead(Block &block);              // a good inside a box becomes its first

    // How it stands
    int GetGameOverNum() const { return isAddOneZonePropUsed ? 8 : 7; }
    int GetUnCollectedGoodLogicNum() const; // places that collect targets still hold
    int GetUnCollectedGoodShowNum() const;
    int GetCurrentAllBlockNum() const; // goods left to clear; 0: won
    Block *GetBlockById(int id) const;
    bool IsDropBoardMode() const { return board.mapData.overScreenRow > 0; } // its shelves hang by themselves
    bool IsConveyorMode() const;
    bool IsBottomLockMode() const { return GetBottomLockInitNum() > 0; }
    int GetBottomLockInitNum() const;              // places of the tray that were locked at first
    std::vector<int> GetConveyorTargetNum() const; // goods that each collect target still needs
    int GetConceyorBlockIndex(int id) const;       // of a kind among the collect targets; -1: it is none
    bool IsWon() const { return isGameOver && GetCurrentAllBlockNum() == 0; }
    int GetNeedRevertGoodCount() const; // goods that must leave the tray for three free places
    void CheckGameOver();               // marks the level over when it is
    void Fail(FailedType why);          // from outside: the clock
    void Continue() { isGameOver = false; }
    void Skip() { isSkipGame = isGameOver = true; } // as if all were cleared

    void LockBoardRestartGame(); // opens a shelf

    void LoadBelt();            // before the first RunBelt: the level opens with goods on the belt
    void RunBelt(double clock); // each frame, where there is one
    double BeltClock() const { return beltClock; }
    Block &PrepareTripleOnBelt(int id); // two of this kind go to the tray, and the belt brings the third
    void ShowTarget(int id);            // the player has seen three more of this kind collected

    Board board;
    std::unique_ptr<Belt> belt;                      // nothing on most levels
    std::unique_ptr<GameDropLineLogicUtils> shelves; // those that hang by themselves
    std::unique_ptr<ShelfFunctions> functions;
    Tray tray;
    OrderedMap<int, GameTargetRecord> conveyorTargets;
    bool isGameOver = false;
    FailedType failedType = FailedType::out_of_space;
    bool isAddOneZonePropUsed = false;
    int collectGoldCount = 0;
    std::string regionLog; // for developers: the kinds of each region; empty when the goods were not dealt by regions

private:
    void BreakCovers(Block &block, int box, bool isLink);
    void Shrink(OrderedMap<Block *, int> &covers, int kind, const Block &taken, int box);
    void RefreshBombBlock(const Goods &taken);
    void TakeBatch(Block &block, bool isMagnet);
    void Take(Block &block, bool isMagnet, bool isLink); // isLink: it only follows another one of its tied shelf
    void LeaveShelf(Block &block);
    void FinishTakes();
    bool IsSeen(const Block &block) const; // not above the screen, nor behind others of its shelf
    void CheckOutOfSpaceGameOver();
    void CheckLockBoardGameOver();
    bool GetUnlockBoardBlock() const; // a good stands behind no lock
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
    bool CollectTriple(); // false: no good was left to collect

    const GameInfo &levelInfo;
    LevelGroups groups;
    Random &random;
    LevelListener &listener;
    bool isRevertEnable = true, isSkipGame = false;
    double beltClock = 0;
    Goods leaving; // taken, and still counted by their shelves until the take is finished
};
