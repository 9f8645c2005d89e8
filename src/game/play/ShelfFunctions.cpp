/*
 * Keeps the locks, ties and curtains of the hanging shelves, and changes them as triples are
 * collected and goods are taken. The constructor matches the level's records to shelves that
 * already carry goods, so the goods must be placed before it runs. A shelf without an entry is
 * free of that obstacle. AutoBreakBoardLock works on one remembered shelf until it is open,
 * whereas curtains flip together and are compared with all shelves in view, which is why the
 * removal of a plain shelf matters too.
 */
#include "game/play/ShelfFunctions.h"
#include "game/play/LevelListener.h"
#include "game/props/GameDropLineLogicUtils.h"
#include <algorithm>

ShelfFunctions::ShelfFunctions(const MapData &map, const GameDropLineLogicUtils &shelves, int visibleRows, LevelListener &listener)
    : shelves(shelves), visibleRows(visibleRows), listener(listener)
{
    const std::vector<LogicBlock> &boards = map.logicMap[0].blocks;
    // Records belong to boards by index, and the shorter list sets the limit.
    for(std::size_t i = 0; i < std::min(boards.size(), map.shelfFunctionRecords.size()); ++i)
    {
        const ShelfFunctionRecord &record = map.shelfFunctionRecords[i];
        ShelfLine *const line = shelves.GetShelfLineByRact(boards[i]);
        if(!line)
            continue;
        // A lock without a positive count gets no entry. A curtain is entered either way, because
        // its number only tells whether it starts open.
        if(record.shelfFunctionType == ShelfFunctionType::LockShelf && record.shelfFunctionNum > 0)
            lockBoards[line] = record.shelfFunctionNum;
        else if(record.shelfFunctionType == ShelfFunctionType::LinkShelf)
            linkBoards.push_back(line);
        else if(record.shelfFunctionType == ShelfFunctionType::CurtainShelf)
            curtainShelfDic[line] = record.shelfFunctionNum != 0;
    }
}

// ---- locks ----

bool ShelfFunctions::IsBlockLocked(const Block &block) const
{
    // An opened shelf keeps its entry with a count of 0, so being in lockBoards does not by itself
    // mean locked.
    const int *left = block.shelfLine ? lockBoards.Find(block.shelfLine) : nullptr;
    return left && *left > 0;
}

int ShelfFunctions::GetUnlockBoardCnt() const
{
    int count = 0;
    for(const auto &[line, left] : lockBoards)
        count += shelves.Stands(*line) ? left : 0;
    return count;
}

// Sorted by row, lowest first; within a row, the last shelf comes first.
std::vector<ShelfLine *> ShelfFunctions::GetShelfLinePriorityIndexs() const
{
    std::vector<ShelfLine *> lines;
    for(const auto &[line, left] : lockBoards)
        if(shelves.Stands(*line))
            lines.insert(lines.begin(), line);
    // Inserting at the front has reversed the entries, and the stable sort keeps that reversal
    // within a row.
    std::stable_sort(lines.begin(), lines.end(), [](const ShelfLine *a, const ShelfLine *b) { return a->y < b->y; });
    return lines;
}

ShelfLine *ShelfFunctions::FirstLocked() const
{
    for(ShelfLine *line : GetShelfLinePriorityIndexs())
        if(*lockBoards.Find(line) > 0)
            return line;
    return nullptr;
}

void ShelfFunctions::AutoBreakBoardLock()
{
    if(lastTarget && !shelves.Stands(*lastTarget)) // magnets have emptied the shelf
        lastTarget = nullptr;
    // The target is kept until its last lock is open. With 2 locks on the lower shelf and 1 on the
    // upper, the third call reaches the upper one. If no other shelf qualifies, the opened target
    // stays and BreakBoardLock returns early.
    const int *left = lastTarget ? lockBoards.Find(lastTarget) : nullptr;
    if(!left || *left == 0)
        for(ShelfLine *line : GetShelfLinePriorityIndexs())
            if(*lockBoards.Find(line) > 0 && IsSeen(*line))
            {
                lastTarget = line;
                break;
            }
    if(lastTarget)
        BreakBoardLock(*lastTarget, false);
}

void ShelfFunctions::BreakBoardLock(ShelfLine &line, bool isBreakAll)
{
    int *const left = lockBoards.Find(&line);
    if(!left || *left == 0 || (!isBreakAll && !IsSeen(line)))
        return;
    *left = isBreakAll ? 0 : *left - 1;
    listener.OnLock(line, *left);
}

// ---- ties ----

Goods ShelfFunctions::Linked(Block &block) const
{
    Goods batch = {&block};
    if(std::ranges::find(linkBoards, block.shelfLine) != linkBoards.end())
        for(Block *other : block.shelfLine->TotalBlocks())
            if(other != &block && !other->isRemoved)
                batch.push_back(other);
    return batch;
}

Goods ShelfFunctions::TakeLinked(Block &block)
{
    // The batch must be built before the tie is erased, since Linked looks the shelf up in
    // linkBoards.
    const Goods batch = Linked(block);
    if(std::erase(linkBoards, block.shelfLine))
        listener.OnLinkBreak(*block.shelfLine);
    return batch;
}

// ---- curtains ----

bool ShelfFunctions::IsCurtainOpen(const Block &block) const
{
    for(const auto &[line, open] : curtainShelfDic)
        if(line->Contains(block))
            return open;
    return true;
}

void ShelfFunctions::AfterClickBlock(const Block &block)
{
    if(!IsCurtainMode())
        return;
    for(auto &[line, open] : curtainShelfDic)
        if(!line->Contains(block) && IsSeen(*line))
            open = !open;
    // With its last good the shelf itself goes, and RemoveCurtain checks after the others have fallen.
    if(!block.shelfLine || block.shelfLine->UnclickedCount() >= 2)
        CheckAllShelfLineIsCurtainAndClosed();
}

void ShelfFunctions::RemoveCurtain(ShelfLine &line)
{
    // Erased before the check, or the closed curtain of a shelf that no longer stands would still
    // be counted. With 3 shelves in view and 2 curtains closed, removing the plain shelf makes
    // both counts 2, and the curtains open.
    curtainShelfDic.Remove(&line);
    CheckAllShelfLineIsCurtainAndClosed();
}

// Opens all curtains if no good could be taken otherwise.
void ShelfFunctions::CheckAllShelfLineIsCurtainAndClosed()
{
    const auto &standing = shelves.Standing();
    const auto shelvesSeen = std::count_if(standing.begin(), standing.end(), [&](const ShelfLine *line) { return IsSeen(*line); });
    const auto closed =
        std::count_if(curtainShelfDic.begin(), curtainShelfDic.end(), [&](const auto &c) { return !c.second && IsSeen(*c.first); });
    // One plain or open shelf in view keeps the counts apart.
    if(shelvesSeen != closed)
        return;
    for(auto &[line, open] : curtainShelfDic)
        open = true;
    listener.OnAllCurtainsClosed();
}
