#pragma once
#include "game/board/Block.h"
#include <map>
#include <vector>

// A shelf that hangs by itself and falls when one below it is gone, with the goods that stand on it, layer behind layer. Only the nearest
// layer that still has goods is seen.
struct ShelfLine
{
    int x = 0, y = 0, width = 0; // left column, row, columns; goods stand on the row above
    float angle = 0;
    int axis = 0;

    std::map<int, Goods> multiBlocks; // by layer, as dealt; goods stay listed when they are taken
    std::vector<int> layerDepth;      // layers that still hold goods, the nearest first
    bool isMultiLayer = false;

    int Count() const;
    int UnclickedCount() const; // of goods that still stand on it
    int UnRemovedCount(int layer) const;
    int LayerCount(const Block &block) const { return UnRemovedCount(LayerOf(block)); }
    Goods TotalBlocks() const;
    int LayerOf(const Block &block) const; // -1: it does not belong here
    int DepthOf(const Block &block) const; // 0 for the nearest layer, 6 for the next, ...; -6 when its layer is empty
    bool Contains(const Block &block) const { return LayerOf(block) >= 0; }
    bool IsAllBlockRemoved() const { return UnclickedCount() == 0; }

    void InitColor() { isMultiLayer = layerDepth.size() > 1; } // once its goods stand on it
    void Add(Block &block, int layer);
    void Remove(Block &block);
    void OnBlockRemoved(Block &block);
    void OnBlockRevert(Block &block);
    void Drop(int dropRow) { RiseUp(-dropRow); }
    void RiseUp(int row); // with its goods

    Rect Ract() const { return {float(x), float(y), float(width), 1}; }
};
