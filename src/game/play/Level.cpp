/*
 * Applies taps and props to the board, tray, shelves and belt at once and tells the listener as it
 * goes. A normal tap runs through TakeBatch, which takes the goods, and then Eliminate, which
 * removes triples from the tray, lets emptied shelves go and checks for the end of the level.
 * Goods that enter the tray wait in a list until FinishTakes, since their shelves still count
 * them. Winning and losing both go through Fail, and GetCurrentAllBlockNum tells them apart.
 */
#include "game/play/Level.h"
#include "data/tables/GameInfo.h"
#include "engine/base/Random.h"
#include "game/board/LevelCheckUtils.h"
#include "game/board/Mixing.h"
#include "game/play/LevelListener.h"
#include <algorithm>
#include <utility>

using Cover = LevelListener::Cover;

// The map is adjusted before the board is built from it, because IsDropBoardMode later reads
// overScreenRow. A stored 0 becomes 1 if a shelf hangs, and a stored 3 becomes 0 if none does.
static MapData Playable(MapData map, const GameInfo &levelInfo, const DealingRules &rules)
{
    LevelCheckUtils::RequirePlayable(map, levelInfo, rules);
    bool hangs = false;
    for(LogicBlock &shelf : map.logicMap[0].blocks)
    {
        if(!levelInfo.shelfMode.empty()) // one prebuilt shelf, which does not move
            shelf.type = LogicBlockType::ShelfBlock;
        hangs |= shelf.type != LogicBlockType::ShelfBlock;
    }
    // Rows above the screen mean that shelves hang: some files lack them, and others have them although no shelf hangs.
    map.overScreenRow = hangs ? std::max(1, map.overScreenRow) : 0;
    return map;
}

Level::Level(MapData map, const GameInfo &levelInfo, const DealingRules &rules, const LevelGroups &groups, Random &random,
             LevelListener &listener)
    : board(Playable(std::move(map), levelInfo, rules), rules.isFirstLevel), levelInfo(levelInfo), groups(groups), random(random),
      listener(listener)
{
    Dealing dealing(board, levelInfo, rules, random);
    dealing.Deal();
    conveyorTargets = std::move(dealing.conveyorTargets);
    regionLog = std::move(dealing.regionLog);
    board.CollapseBoxBlock();
    board.CollapseNormalBlock();

    // The shelf logic is built from the board after the goods are dealt and collapsed.
    // ShelfFunctions is given the shelves object, so that has to exist first.
    shelves = std::make_unique<GameDropLineLogicUtils>(board);
    functions = std::make_unique<ShelfFunctions>(board.mapData, *shelves, board.GetClickedHeightByMapSize(), listener);
    if(IsConveyorMode())
        belt = std::make_unique<Belt>(board, levelInfo.conveyorTimeSpace, random);
}

// ---- taps ----

bool Level::CanLift(const Block &block) const
{
    // A good on the belt skips the tests below for layers, ice and shelves.
    if(belt && belt->Holds(block))
        return true;
    const bool front = !board.blocks.empty() && std::find(board.blocks[0].begin(), board.blocks[0].end(), &block) != board.blocks[0].end();
    return (front || board.IsFirstBoxGood(block)) && !board.iceBlocks.Contains(const_cast<Block *>(&block)) && IsSeen(block) &&
           functions->CanLift(block);
}

bool Level::IsBlockCanClick(const Block &block) const
{
    // Ice and locks are not tested here, only whether the good is still within reach and the tray
    // has a free place.
    const bool there = board.GetBlockLevelIndex(block) == 0 || board.GetBlockInBoxIndex(block) >= 0 || (belt && belt->Holds(block));
    return there && int(tray.withdrawBlocks.size()) < GetGameOverNum();
}

bool Level::IsSeen(const Block &block) const
{
    return block.Row() < board.GetClickedHeightByMapSize() && (!block.shelfLine || block.shelfLine->DepthOf(block) == 0);
}

void Level::BlockClick(Block &block, bool isMagnet, bool refreshBottomBlock)
{
    TakeBatch(block, isMagnet);
    // Without the refresh, triples stay in the tray and the end of the level is not checked, so
    // both are left to the caller.
    if(refreshBottomBlock)
        RefreshBottomBlock();
    else
        FinishTakes();
    listener.OnPropsChanged();
}

void Level::TakeBatch(Block &block, bool isMagnet)
{
    listener.OnBlockClick();
    SetRevertPropEnable(true);
    const Goods batch = isMagnet ? Goods{&block} : functions->TakeLinked(block);
    // Bombs count down once per tap, however many tied goods come along, and before the goods
    // leave the front layer. A magnet takes just this good and leaves the bombs alone.
    if(!isMagnet)
        RefreshBombBlock(batch);
    for(Block *one : batch)
        Take(*one, isMagnet, one != &block);
    board.CollapseNormalBlock();
}

// Empty shelves are removed only now, so that a triple opens the lock that was lowest before any shelf fell.
void Level::FinishTakes()
{
    for(Block *block : std::exchange(leaving, {}))
        LeaveShelf(*block);
    CollapseAndRefreshNormalBlock();
}

void Level::Take(Block &block, bool isMagnet, bool isLink)
{
    board.bombBlocks.Remove(&block);
    const int box = board.GetBlockInBoxIndex(block);
    BreakCovers(block, box, isLink);
    if(block.blockType == BlockType::normalBlock && !isMagnet)
        functions->AfterClickBlock(block);
    for(auto *lists : {&board.blocks, &board.boxBlocks}) // also searches the deeper layers of a tied shelf
        for(Goods &list : *lists)
            std::erase(list, &block);
    if(belt)
        belt->Take(block);
    if(block.blockType == BlockType::normalBlock)
    {
        tray.Insert(block);
        leaving.push_back(&block);
        listener.OnTake(block, box);
    }
    else
    {
        // Special goods skip the tray and the waiting list, so their shelf is updated at once.
        listener.OnSpecialTake(block);
        LeaveShelf(block);
    }
}

void Level::LeaveShelf(Block &block)
{
    if(shelves->OnRemoveBlock(block))
        functions->RemoveCurtain(*block.shelfLine);
}

// Taking a good collects its own foil. All other visible covers wear off by one step: foil with each tap, ice with each good.
void Level::BreakCovers(Block &block, int box, bool isLink)
{
    if(board.goldBlocks.Remove(&block))
        listener.OnGoldCollected(block, ++collectGoldCount);
    board.iceBlocks.Remove(&block);
    // Three tied goods taken together wear foil down by one step but ice by three, since the ice
    // call below runs for each of them.
    if(!isLink)
        Shrink(board.goldBlocks, int(Cover::Gold), block, box);
    Shrink(board.iceBlocks, int(Cover::Ice), block, box);
}

void Level::Shrink(OrderedMap<Block *, int> &covers, int kind, const Block &taken, int box)
{
    if(covers.Empty())
        return;
    // The taken good has not been erased yet, so the good itself and the box it came from are
    // skipped.
    Goods seen;
    if(!board.blocks.empty())
        std::copy_if(board.blocks[0].begin(), board.blocks[0].end(), std::back_inserter(seen),
                     [&](const Block *block) { return IsSeen(*block); });
    for(int i = 0; i < int(board.boxBlocks.size()); ++i)
        if(i != box && !board.boxBlocks[i].empty())
            seen.push_back(board.boxBlocks[i][0]);
    for(Block *block : seen)
        if(int *left = block == &taken ? nullptr : covers.Find(block))
        {
            const int now = --*left;
            if(now < 1)
                covers.Remove(block);
            listener.OnCover(*block, Cover(kind), std::max(0, now));
        }
}

void Level::RefreshBombBlock(const Goods &taken)
{
    if(!board.IsBombMode() || board.blocks.empty())
        return;
    bool exploded = false;
    // Goods of the current batch are spared: a bomb at 1 that is being taken does not explode,
    // while a visible one left behind drops to 0 and does. Hidden bombs do not count down.
    for(Block *block : Goods(board.blocks[0]))
        if(int *left = board.bombBlocks.Find(block); left && IsSeen(*block) && std::find(taken.begin(), taken.end(), block) == taken.end())
        {
            const int now = --*left;
            if(now >= 1)
            {
                listener.OnCover(*block, Cover::Bomb, now);
                continue;
            }
            board.bombBlocks.Remove(block);
            listener.OnBombExplode(*block);
            exploded = true;
        }
    // Called after the loop, so the other bombs still count down.
    if(exploded)
        Fail(FailedType::BombExplode);
}

void Level::CollapseAndRefreshNormalBlock()
{
    board.CollapseNormalBlock();
    listener.OnBoardChanged();
}

// ---- the tray ----

void Level::RefreshBottomBlock() { Eliminate(tray.GetEliminateBlockGroups(), false); }

void Level::Eliminate(const std::vector<Tray::Triple> &triples, bool isRemind)
{
    // The listener gets the triples while their goods are still in the tray. The end is checked
    // last: with 7 places and none reserved, a seventh good that completes a triple leaves 4
    // goods, and play continues.
    listener.OnTrayChanged(triples, false, isRemind);
    RemoveLogicEliminateBlock(triples);
    FinishTakes();
    listener.OnProgress(GetCurrentAllBlockNum());
    CheckGameOver();
}

void Level::RemoveLogicEliminateBlock(const std::vector<Tray::Triple> &triples)
{
    for(const Tray::Triple &triple : triples)
    {
        LowerTarget(triple[0]->blockId);
        functions->AutoBreakBoardLock();
        for(Block *block : triple)
            tray.Remove(*block);
        // Unless N29 is set, a triple empties the undo list, which makes IsRevertUsable false.
        if(!groups.N29)
            SetRevertPropEnable(false);
        listener.OnTriple(triple);
    }
}

void Level::LowerTarget(int id)
{
    if(GameTargetRecord *target = conveyorTargets.Find(id))
        target->logicNum = std::max(0, target->logicNum - 3);
}

void Level::ShowTarget(int id)
{
    GameTargetRecord *const target = conveyorTargets.Find(id);
    if(!target || target->showNum == 0)
        return;
    // The shown number follows the logical one as the HUD catches up. After two quick triples on a
    // target of 6, logicNum is already 0, while showNum goes to 3 and on the next call to 0, which
    // frees the place.
    target->showNum = std::max(target->logicNum, target->showNum - 3);
    if(target->showNum == 0)
        listener.OnTrayChanged({}, true, false); // frees its place in the tray
}

void Level::SetRevertPropEnable(bool enable)
{
    if(!enable)
        tray.withdrawPropBlocks.clear();
    isRevertEnable = enable;
}

void Level::RunBelt(double clock)
{
    beltClock = clock;
    if(!belt || isGameOver)
        return;
    // The belt is offered the kinds on the board, in the tray and among the targets. Sorting comes
    // first because unique only drops equal neighbours: 5, 2, 5 becomes 2, 5.
    Block *const next = belt->GenerateConveyorBlock(clock, [this] {
        std::vector<int> ids = board.GetCurrentAllBlockId();
        for(const Block *block : tray.withdrawBlocks)
            ids.push_back(block->blockId);
        for(const auto &[id, target] : conveyorTargets)
            ids.push_back(id);
        std::sort(ids.begin(), ids.end());
        ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
        return ids;
    });
    if(next)
        listener.OnBelt(*next);
}

Block &Level::PrepareTripleOnBelt(int id)
{
    // Needs a belt. Both goods are taken as by a magnet, so they neither count bombs down nor
    // bring tied goods along.
    for(int count = 0; count < 2; ++count)
        if(Block *const block = DoRemoveBlock(id, true))
            BlockClick(*block, true);
    Block &third = board.NewBlock();
    third = board.IdFindBlock.at(id);
    belt->GiveBack(third);
    return third;
}

// ---- state ----

bool Level::IsConveyorMode() const { return levelInfo.conveyorTimeSpace > 0; }
int Level::GetBottomLockInitNum() const { return levelInfo.conveyorTargetNum; }

std::vector<int> Level::GetConveyorTargetNum() const
{
    std::vector<int> left;
    for(const auto &[id, target] : conveyorTargets)
        left.push_back(target.logicNum);
    return left;
}

int Level::GetConceyorBlockIndex(int id) const
{
    const auto target = std::find_if(conveyorTargets.begin(), conveyorTargets.end(), [id](const auto &t) { return t.first == id; });
    return target == conveyorTargets.end() ? -1 : int(target - conveyorTargets.begin());
}

// Counts kinds, not goods: with 3, 0 and 6 left the result is 2, so each unfinished target
// reserves one tray place.
static int CountOpen(const OrderedMap<int, GameTargetRecord> &targets, int GameTargetRecord::*left)
{
    return int(std::count_if(targets.begin(), targets.end(), [left](const auto &target) { return target.second.*left > 0; }));
}

int Level::GetUnCollectedGoodLogicNum() const { return IsBottomLockMode() ? CountOpen(conveyorTargets, &GameTargetRecord::logicNum) : 0; }
int Level::GetUnCollectedGoodShowNum() const { return IsBottomLockMode() ? CountOpen(conveyorTargets, &GameTargetRecord::showNum) : 0; }

int Level::GetCurrentAllBlockNum() const
{
    if(isSkipGame)
        return 0;
    int count = 0;
    if(IsConveyorMode())
    {
        for(const auto &[id, target] : conveyorTargets)
            count += target.logicNum;
        return count;
    }
    count = board.Count();
    // Tray goods with a y of 0 or more still count, so clearing the board alone does not win while
    // such goods remain.
    for(const Block *block : tray.withdrawBlocks)
        count += block->ract.y >= 0;
    return count;
}

Block *Level::GetBlockById(int id) const
{
    if(Block *block = board.GetBlockById(id))
        return block;
    const auto taken =
        std::find_if(tray.withdrawBlocks.begin(), tray.withdrawBlocks.end(), [&](const Block *b) { return b->blockId == id; });
    return taken == tray.withdrawBlocks.end() ? nullptr : *taken;
}

// With 7 places, 5 goods and 2 reserved places give 5 + 2 - 4 = 3. The result is zero or negative
// if three places are already free.
int Level::GetNeedRevertGoodCount() const { return tray.GetBottomBlockNum() + GetUnCollectedGoodLogicNum() - (GetGameOverNum() - 3); }

void Level::CheckGameOver()
{
    CheckOutOfSpaceGameOver();
    CheckLockBoardGameOver();
    if(!isGameOver)
        ThawWhenStuck();
}

// Also ends the level, as won, when the board is cleared.
void Level::CheckOutOfSpaceGameOver()
{
    // Reserved places count as filled: with 7 places and 2 open targets, the fifth good ends the
    // level. After a win failedType has no meaning, as IsWon looks at the remaining count.
    if(tray.GetBottomBlockNum() + GetUnCollectedGoodLogicNum() >= GetGameOverNum() || GetCurrentAllBlockNum() == 0)
        Fail(FailedType::out_of_space);
}

void Level::CheckLockBoardGameOver()
{
    if(functions->GetUnlockBoardCnt() > 0 && !GetUnlockBoardBlock())
        Fail(FailedType::lock_shelf);
}

// Ice only melts while another good is taken, so it melts by itself when nothing else can be taken.
void Level::ThawWhenStuck()
{
    // Goods on the belt can be lifted regardless of ice, so a belt level is not treated as stuck.
    if(!board.IsIceBlockMode() || belt)
        return;
    const Goods front = board.FrontGoods();
    if(std::ranges::any_of(front, [this](const Block *block) { return CanLift(*block); }))
        return;
    // The ice goes completely, whatever number of steps was left. Goods that are also blocked by
    // something else keep theirs.
    for(Block *block : front)
        if(IsSeen(*block) && functions->CanLift(*block) && board.iceBlocks.Remove(block))
            listener.OnCover(*block, Cover::Ice, 0);
    listener.OnBoardChanged();
}

bool Level::GetUnlockBoardBlock() const
{
    const auto isFree = [this](const Block *block) { return !functions->IsBlockLocked(*block); };
    return std::ranges::any_of(board.boxBlocks, [](const Goods &box) { return !box.empty(); }) ||
           std::ranges::any_of(board.blocks, [&](const Goods &layer) { return std::ranges::any_of(layer, isFree); });
}

void Level::LockBoardRestartGame()
{
    if(ShelfLine *line = functions->FirstLocked())
        functions->BreakBoardLock(*line, true);
    // Cleared before the check, which could not record a new failure or thaw ice otherwise. The
    // level can end again right here if the tray is still full.
    isGameOver = false;
    CheckGameOver();
}

void Level::Fail(FailedType why)
{
    // The first reason stands: an exploded bomb is not replaced by out_of_space when the same tap
    // also fills the tray.
    if(isGameOver)
        return;
    isGameOver = true;
    failedType = why;
}

// ---- undo, shuffle, eighth slot ----

bool Level::RevertBlock(bool isRevive)
{
    if(tray.withdrawBlocks.empty() || (isGameOver && !isRevive))
        return false;
    Block &block = *tray.withdrawBlocks.back();
    tray.Remove(block);
    // The stored position decides where the good returns: to the belt, to the head of its box, or
    // to the shelves as a new front layer of its own.
    if(belt && block.Row() == Belt::Row)
        belt->GiveBack(block);
    else if(const int box = board.IsRactInter(block.ract); box >= 0)
        board.boxBlocks[box].insert(board.boxBlocks[box].begin(), &block);
    else
        board.blocks.insert(board.blocks.begin(), Goods{&block});
    shelves->OnRevertBlock(block);
    listener.OnRevert(block);
    // A revive skips the search for triples and the end check, and isGameOver stays set until it
    // is cleared elsewhere, as Continue does.
    if(isRevive)
        CollapseAndRefreshNormalBlock();
    else
        RefreshBottomBlock();
    listener.OnPropsChanged();
    return true;
}

bool Level::CanRefreshPropUse() const
{
    return (!board.blocks.empty() && !board.blocks[0].empty()) ||
           std::any_of(board.boxBlocks.begin(), board.boxBlocks.end(), [](const Goods &box) { return !box.empty(); });
}

void Level::RemapBlock()
{
    listener.OnRemap(IsDropBoardMode() ? RemapNormalBlockNew1(board, random, groups.N30) : RemapNormalBlockNew3(board, random));
    CollapseAndRefreshNormalBlock();
    // The shuffle can leave nothing but iced goods in front, and no take follows here that would
    // start the thaw.
    ThawWhenStuck();
}

bool Level::AddOneZone()
{
    if(isAddOneZonePropUsed)
        return false;
    // Set before the listener is told, so GetGameOverNum already returns 8 when it asks.
    isAddOneZonePropUsed = true;
    listener.OnTrayChanged({}, true, false);
    listener.OnPropsChanged();
    return true;
}
