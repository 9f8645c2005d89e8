/*
 * Builds the board from a map and answers where its goods are. The constructor turns map layer 1
 * into boxes and the layers from 2 on into goods without a kind, which also wait in blockIndexs
 * for dealing. After dealing, CollapseBoxBlock moves goods from the layers into boxes, and
 * CollapseNormalBlock lets the rest advance. Index 0 is the front throughout, both among the
 * layers and within a box, and the queries rely on that.
 */
#include "game/board/Board.h"
#include <algorithm>
#include <tuple>

Board::Board(MapData map, bool isFirstLevel) : mapData(std::move(map))
{
    // Reads mapData and not map, which has been moved from. The map must have at least two layers.
    for(const LogicBlock &box : mapData.logicMap[1].blocks)
        boxs.push_back(box.ract);
    boxBlocks.resize(boxs.size());
    InitLogicMap(isFirstLevel);
}

// Row by row from the bottom, each from left to right.
static bool SortLogicBlock(const LogicBlock &a, const LogicBlock &b) { return std::tie(a.ract.y, a.ract.x) < std::tie(b.ract.y, b.ract.x); }

void Board::InitLogicMap(bool isFirstLevel)
{
    // Counts down, so a map of five layers gives blocks[0] from layer 4, blocks[1] from 3 and
    // blocks[2] from 2; 0 and 1 hold shelves and boxes.
    for(std::size_t i = mapData.logicMap.size(); i-- > 2;) // the file's last layer is the front one
    {
        std::vector<LogicBlock> &entries = mapData.logicMap[i].blocks;
        if(!isFirstLevel)
            std::ranges::stable_sort(entries, SortLogicBlock);
        Goods &layer = blocks.emplace_back();
        for(const LogicBlock &entry : entries)
        {
            // blockId stays 0 until dealing gives the place a kind, which is why it is also filed
            // under its width.
            Block &block = NewBlock();
            block.ract = entry.ract;
            block.blockFunctionType = entry.blockFunctionType;
            block.blockFunctionNum = entry.blockFunctionNum;
            block.fixedGroupId = entry.fixedGroupId;
            layer.push_back(&block);
            blockIndexs[block.Width()].push_back(&block);
            InitBlockFun(block);
        }
    }
}

// A bomb takes its count from the map, while ice starts at 3 whatever the map says.
void Board::InitBlockFun(Block &block)
{
    if(block.blockFunctionType == BlockFunctionType::BombBlock)
        bombBlocks[&block] = block.blockFunctionNum;
    else if(block.blockFunctionType == BlockFunctionType::IceBlock)
        iceBlocks[&block] = 3;
}

// The columns of r must lie wholly within the box, but of its rows just the lower edge is
// compared, with both ends included. Where boxes overlap, the first one wins.
int Board::IsRactInter(const Rect &r) const
{
    const auto box = std::find_if(boxs.begin(), boxs.end(),
                                  [&](const Rect &b) { return r.x >= b.x && r.y >= b.y && r.y <= Top(b) && r.Right() <= b.Right(); });
    return box == boxs.end() ? -1 : int(box - boxs.begin());
}

template <class List> static int IndexHolding(const List &lists, const Block &block)
{
    // Compares addresses, so two goods of the same kind are told apart.
    const auto holds = [&](const Goods &list) { return std::find(list.begin(), list.end(), &block) != list.end(); };
    const auto list = std::find_if(lists.begin(), lists.end(), holds);
    return list == lists.end() ? -1 : int(list - lists.begin());
}

int Board::GetBlockLevelIndex(const Block &block) const { return IndexHolding(blocks, block); }
int Board::GetBlockInBoxIndex(const Block &block) const { return IndexHolding(boxBlocks, block); }

bool Board::IsFirstBoxGood(const Block &block) const
{
    return std::any_of(boxBlocks.begin(), boxBlocks.end(), [&](const Goods &box) { return !box.empty() && box[0] == &block; });
}

bool Board::IsRactCross(const Goods &layer, const Rect &ract) const
{
    return std::any_of(layer.begin(), layer.end(), [&](const Block *block) { return IsRectCross(block->ract, ract); });
}

void Board::CollapseBoxBlock()
{
    // Starts from empty boxes. A second call would lose the goods already moved, as they are no
    // longer in the layers.
    boxBlocks.assign(boxs.size(), {});
    for(Goods &layer : blocks)
        for(std::size_t i = layer.size(); i-- > 0;)
            if(const int box = IsRactInter(layer[i]->ract); box >= 0)
            {
                // Layers are visited from the front, so a box's first good comes from the foremost
                // layer. Running backwards within a layer keeps the indexes still to be visited
                // valid after the erase.
                boxBlocks[box].push_back(layer[i]);
                layer.erase(layer.begin() + i);
            }
    boxBlockMaxCounts.clear();
    for(const Goods &box : boxBlocks)
        boxBlockMaxCounts.push_back(int(box.size()));
}

void Board::CollapseNormalBlock()
{
    // A good advances at most one layer per pass, because the layer it enters has already been
    // visited. With four layers, a good at the back and nothing before it needs three passes to
    // reach layer 0.
    for(std::size_t pass = 1; pass < blocks.size(); ++pass)
        for(std::size_t k = 1; k < blocks.size(); ++k)
            for(std::size_t i = blocks[k].size(); i-- > 0;)
            {
                Block *const block = blocks[k][i];
                if(IsRactCross(blocks[k - 1], block->ract) || IsRactInter(block->ract) >= 0)
                    continue;
                // Joins the front layer at once, so the next good is tested against it and two
                // cannot take the same place.
                blocks[k - 1].push_back(block);
                blocks[k].erase(blocks[k].begin() + i);
            }
    // Dropping empty layers keeps blocks[0] the foremost one that holds goods.
    std::erase_if(blocks, [](const Goods &layer) { return layer.empty(); });
}

// A good in a deeper layer is left alone and yields false. The Block itself stays owned by the
// board, so pointers to it remain valid, and its gold, ice or bomb entry is not touched.
bool Board::Remove(Block &block)
{
    if(!blocks.empty() && std::erase(blocks[0], &block))
        return true;
    return std::any_of(boxBlocks.begin(), boxBlocks.end(), [&](Goods &box) { return std::erase(box, &block) > 0; });
}

// Every good of the layers, then of the boxes.
template <class Visit> static void ForEach(const Board &board, Visit visit)
{
    for(const auto *lists : {&board.blocks, &board.boxBlocks})
        for(const Goods &list : *lists)
            for(Block *block : list)
                visit(*block);
}

int Board::Count() const
{
    int count = 0;
    ForEach(*this, [&](const Block &block) { count += block.blockType == BlockType::normalBlock; });
    return count;
}

std::vector<int> Board::GetCurrentAllBlockId() const
{
    std::vector<int> ids;
    ForEach(*this, [&](const Block &block) {
        if(block.blockType == BlockType::normalBlock && std::find(ids.begin(), ids.end(), block.blockId) == ids.end())
            ids.push_back(block.blockId);
    });
    return ids;
}

Block *Board::GetBlockById(int id) const
{
    Block *found = nullptr;
    // The visit cannot stop early, so the test for found keeps the first match, in the foremost
    // layer that has one. Magnets are matched too, by their own ID.
    ForEach(*this, [&](Block &block) {
        if(!found && block.blockId == id)
            found = &block;
    });
    return found;
}

Goods Board::FrontGoods() const
{
    Goods front = blocks.empty() ? Goods() : blocks[0];
    for(const Goods &box : boxBlocks)
        if(!box.empty())
            front.push_back(box[0]);
    return front;
}

std::vector<int> Board::GetCurrentFirstLevelBlockId() const
{
    std::vector<int> ids;
    for(const Block *block : FrontGoods())
        if(block->blockType == BlockType::normalBlock && std::ranges::find(ids, block->blockId) == ids.end())
            ids.push_back(block->blockId);
    return ids;
}
