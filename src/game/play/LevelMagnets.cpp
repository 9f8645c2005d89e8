#include "engine/base/Random.h"
#include "game/play/Level.h"
#include "game/play/LevelListener.h"
#include <algorithm>

// The operations of Level that collect whole triples: the hint, magnets and revives.

// The kind with the most visible goods. The first one wins a tie.
int Level::GetDailyMaxNumBlockId() const
{
    OrderedMap<int, int> counts;
    for(const auto *lists : {&board.blocks, &board.boxBlocks})
        for(const Goods &list : *lists)
            for(const Block *block : list)
                if(block->Row() < board.GetClickedHeightByMapSize() && block->blockType == BlockType::normalBlock)
                    ++counts[block->blockId];
    const auto most = std::max_element(counts.begin(), counts.end(), [](const auto &a, const auto &b) { return a.second < b.second; });
    return most == counts.end() ? 0 : most->first;
}

static OrderedMap<int, Goods> ByKind(const Goods &goods)
{
    OrderedMap<int, Goods> kinds;
    for(Block *block : goods)
        kinds[block->blockId].push_back(block);
    return kinds;
}

// The kind with the most goods. The first one wins a tie.
static auto MostCommon(const OrderedMap<int, Goods> &kinds)
{
    return std::max_element(kinds.begin(), kinds.end(), [](const auto &a, const auto &b) { return a.second.size() < b.second.size(); });
}

// The goods in the tray that a hint completes to a triple. Empty if there are none.
static Goods ChooseInTray(const OrderedMap<int, Goods> &kinds, bool needsFewest)
{
    Goods chosen;
    for(const auto &[id, goods] : kinds)
    {
        const std::size_t odd = goods.size() % 3, best = chosen.size() % 3;
        if(needsFewest ? odd > best : chosen.empty() || odd < best)
            chosen = goods;
    }
    return chosen;
}

bool Level::MagnetBlock(bool isDaily)
{
    if(const Goods chosen = ChooseInTray(ByKind(tray.bottomBlocks), groups.N28); !chosen.empty())
    {
        RemoveRemindBlock(chosen[0]->blockId, 3 - int(chosen.size()), chosen, isDaily);
        return true;
    }

    int id = 0;
    const std::vector<int> front = board.GetCurrentFirstLevelBlockId();
    if(!front.empty() && isDaily)
        id = random.Pick(front);
    else if(!front.empty() || board.Count() > 0)
        id = GetDailyMaxNumBlockId();
    if(!id)
        for(const auto &[kind, target] : conveyorTargets)
            if(!id && target.logicNum > 0)
                id = kind;
    if(!id)
        if(const std::vector<int> ids = board.GetCurrentAllBlockId(); !ids.empty())
            id = random.Pick(ids);
    if(!id)
        return false;
    RemoveRemindBlock(id, 3, {}, isDaily);
    return true;
}

// A good of this kind from the layers or boxes, which are searched in random order.
Block *Level::FindGood(int id, bool lowestFirst)
{
    const auto *first = &board.blocks, *second = &board.boxBlocks;
    if(random.Range(0, 2))
        std::swap(first, second);
    for(const auto *lists : {first, second})
    {
        Block *found = nullptr;
        for(const Goods &list : *lists)
            for(Block *block : list)
                if(block->blockId == id && (!found || (lowestFirst && block->ract.y < found->ract.y)))
                    found = block;
        if(found)
            return found;
    }
    return nullptr;
}

// The same, but also moves the good to the front so that it can be taken.
Block *Level::DoRemoveBlock(int id, bool lowestFirst)
{
    Block *const block = FindGood(id, lowestFirst);
    if(const int layer = block ? board.GetBlockLevelIndex(*block) : 0; layer > 0)
    {
        std::erase(board.blocks[layer], block);
        board.blocks[0].push_back(block);
    }
    return block;
}

// Takes a good of this kind from the belt, or creates one.
Block *Level::RemoveConveyor(int id)
{
    if(!belt || !board.IdFindBlock.contains(id))
        return nullptr;
    for(Block *block : belt->conveyorblocks)
        if(block->blockId == id && belt->IsConveyorBlockInScreen(*block, beltClock))
            return block;
    Block &block = belt->Make(id, beltClock);
    listener.OnBelt(block);
    return &block;
}

// Removes the triple even if its goods are not next to each other. A good from the belt counts as a tap: bombs count down and curtains
// change.
void Level::RemoveRemindBlock(int id, int count, Goods remindBlocks, bool isDaily)
{
    for(; count > 0; --count)
    {
        Block *const fromBoard = DoRemoveBlock(id, !isDaily), *const block = fromBoard ? fromBoard : RemoveConveyor(id);
        if(!block)
            break;
        remindBlocks.push_back(block);
        TakeBatch(*block, fromBoard != nullptr);
    }
    std::vector<Tray::Triple> triples;
    if(remindBlocks.size() >= 3)
        triples.push_back({remindBlocks[0], remindBlocks[1], remindBlocks[2]});
    Eliminate(triples, true);
    listener.OnPropsChanged();
}

bool Level::AutoRemoveBlock(int id)
{
    Block *const block = FindGood(id, false);
    if(!block)
        return false;
    for(auto *lists : {&board.blocks, &board.boxBlocks})
        for(Goods &list : *lists)
            std::erase(list, block);
    board.bombBlocks.Remove(block);
    if(board.goldBlocks.Remove(block))
        listener.OnGoldCollected(*block, ++collectGoldCount);
    board.iceBlocks.Remove(block);
    listener.OnMagnet(*block, false);
    LeaveShelf(*block);
    CollapseAndRefreshNormalBlock();
    return true;
}

// Collects a triple of the kind that is most frequent in the tray, or of a random kind if the tray is empty.
bool Level::CollectTriple()
{
    const OrderedMap<int, Goods> kinds = ByKind(tray.bottomBlocks);
    const auto most = MostCommon(kinds);
    const Goods fromTray = most == kinds.end() ? Goods() : most->second;
    const std::vector<int> ids = board.GetCurrentAllBlockId();
    if(fromTray.empty() && ids.empty())
        return false;
    const int id = fromTray.empty() ? random.Pick(ids) : most->first;
    for(Block *block : fromTray)
    {
        tray.Remove(*block);
        if(!groups.N29)
            SetRevertPropEnable(false);
        listener.OnMagnet(*block, true);
    }
    for(std::size_t count = fromTray.size(); count < 3 && AutoRemoveBlock(id);)
        ++count;
    if(const GameTargetRecord *target = conveyorTargets.Find(id); target && target->logicNum > 0)
    {
        LowerTarget(id);
        listener.OnTargetsChanged();
    }
    return true;
}

void Level::AutoMagnetBlock(int triples)
{
    while(triples > 0 && CollectTriple())
        --triples;
    functions->AutoBreakBoardLock();
    RefreshBottomBlock();
    listener.OnPropsChanged();
}

// Checks for the end of the level only once, afterwards: it may be won by then, or only locked shelves may be left.
void Level::ReviveRevertBlockCo()
{
    isGameOver = false;
    for(int triples = 0; (triples < 2 || GetNeedRevertGoodCount() > 1) && CollectTriple();)
        ++triples;
    functions->AutoBreakBoardLock();
    functions->AutoBreakBoardLock();
    RefreshBottomBlock();
    listener.OnPropsChanged();
}

std::vector<int> Level::KindsThatAReviveTakes() const
{
    std::vector<int> taken;
    Goods left = tray.bottomBlocks;
    while(!left.empty() && (taken.size() < 2 || int(left.size()) + GetUnCollectedGoodLogicNum() > GetGameOverNum() - 2))
    {
        const OrderedMap<int, Goods> kinds = ByKind(left);
        taken.push_back(MostCommon(kinds)->first);
        std::erase_if(left, [&](const Block *block) { return block->blockId == taken.back(); });
    }
    return taken;
}

void Level::BringToBoxHead(Block &block)
{
    Goods &box = board.boxBlocks.at(std::size_t(board.GetBlockInBoxIndex(block)));
    std::erase(box, &block);
    box.insert(box.begin(), &block);
    CollapseAndRefreshNormalBlock();
}
