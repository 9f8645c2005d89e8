/*
 * Keeps the goods of one hanging shelf by layer and tracks which layers still have goods. Taken
 * goods stay in multiBlocks with a flag, so that they can come back, while layerDepth lists in
 * ascending order the layers that count for depth.
 */
#include "game/board/ShelfLine.h"
#include <algorithm>

int ShelfLine::Count() const { return int(TotalBlocks().size()); }

int ShelfLine::UnclickedCount() const { return int(std::ranges::count(TotalBlocks(), false, &Block::isRemoved)); }

int ShelfLine::UnRemovedCount(int layer) const
{
    const auto goods = multiBlocks.find(layer);
    return goods == multiBlocks.end() ? 0 : int(std::ranges::count(goods->second, false, &Block::isRemoved));
}

Goods ShelfLine::TotalBlocks() const
{
    Goods all;
    for(const auto &[layer, goods] : multiBlocks)
        all.insert(all.end(), goods.begin(), goods.end());
    return all;
}

int ShelfLine::LayerOf(const Block &block) const
{
    for(const auto &[layer, goods] : multiBlocks)
        if(std::find(goods.begin(), goods.end(), &block) != goods.end())
            return layer;
    return -1;
}

int ShelfLine::DepthOf(const Block &block) const
{
    const auto at = std::find(layerDepth.begin(), layerDepth.end(), LayerOf(block));
    // With layers 0, 2 and 3 left, a good in layer 2 has depth 6; once layer 0 is empty, it has
    // depth 0.
    return at == layerDepth.end() ? -6 : 6 * int(at - layerDepth.begin());
}

void ShelfLine::Add(Block &block, int layer)
{
    // lower_bound keeps the list sorted, which DepthOf relies on.
    if(std::find(layerDepth.begin(), layerDepth.end(), layer) == layerDepth.end())
        layerDepth.insert(std::lower_bound(layerDepth.begin(), layerDepth.end(), layer), layer);
    multiBlocks[layer].push_back(&block);
}

void ShelfLine::Remove(Block &block)
{
    if(const auto layer = multiBlocks.find(LayerOf(block)); layer != multiBlocks.end())
        std::erase(layer->second, &block);
}

void ShelfLine::OnBlockRemoved(Block &block)
{
    // The flag must be set before LayerCount, which would otherwise still count this good.
    block.isRemoved = true;
    if(LayerCount(block) == 0)
        std::erase(layerDepth, LayerOf(block));
}

void ShelfLine::OnBlockRevert(Block &block)
{
    block.isRemoved = false;
    const int layer = LayerOf(block);
    // A good of another shelf has layer -1, which must not enter the list.
    if(layer >= 0 && std::find(layerDepth.begin(), layerDepth.end(), layer) == layerDepth.end())
        layerDepth.insert(std::lower_bound(layerDepth.begin(), layerDepth.end(), layer), layer);
}

void ShelfLine::RiseUp(int row)
{
    y += row;
    // Taken goods move too, so one that is put back later stands on its shelf.
    for(Block *block : TotalBlocks())
        block->ract.y += float(row);
}
