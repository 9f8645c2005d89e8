#include "game/board/ShelfLine.h"
#include <algorithm>

int ShelfLine::Count() const { return int(TotalBlocks().size()); }

int ShelfLine::UnclickedCount() const
{
    return int(std::ranges::count_if(TotalBlocks(), [](const Block *block) { return !block->isRemoved; }));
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
    return at == layerDepth.end() ? -6 : 6 * int(at - layerDepth.begin());
}

static bool HoldsGoods(const Goods &goods)
{
    return std::any_of(goods.begin(), goods.end(), [](const Block *block) { return !block->isRemoved; });
}

bool ShelfLine::IsAllBlockRemoved() const
{
    return std::none_of(multiBlocks.begin(), multiBlocks.end(), [](const auto &layer) { return HoldsGoods(layer.second); });
}

void ShelfLine::Add(Block &block, int layer)
{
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
    block.isRemoved = true;
    if(const int layer = LayerOf(block); layer >= 0 && !HoldsGoods(multiBlocks[layer]))
        std::erase(layerDepth, layer);
}

void ShelfLine::OnBlockRevert(Block &block)
{
    block.isRemoved = false;
    const int layer = LayerOf(block);
    if(layer >= 0 && std::find(layerDepth.begin(), layerDepth.end(), layer) == layerDepth.end())
        layerDepth.insert(std::lower_bound(layerDepth.begin(), layerDepth.end(), layer), layer);
}

void ShelfLine::Move(int rows)
{
    y += rows;
    for(Block *block : TotalBlocks())
        block->ract.y += float(rows);
}
