#pragma once
#include "game/board/Block.h"
#include <map>
#include <vector>

// A hanging shelf with its goods in several layers. It falls when a shelf below it disappears. Only the nearest layer that still has goods
// is visible.
struct ShelfLine
{
    int x = 0, y = 0, width = 0; // left column, row, columns; goods stand on the row above
    float angle = 0;
    int axis = 0;

    std::map<int, Goods> multiBlocks{}; // by layer, as dealt; includes goods that were taken
    std::vector<int> layerDepth{};      // layers that still have goods, the nearest first
    bool isMultiLayer = false;

    int Count() const;
    int UnclickedCount() const; // number of goods that have not been taken
    int UnRemovedCount(int layer) const;
    int LayerCount(const Block &block) const { return UnRemovedCount(LayerOf(block)); }
    Goods TotalBlocks() const;
    int LayerOf(const Block &block) const; // -1 if the good does not belong to this shelf
    int DepthOf(const Block &block) const; // 0 for the nearest layer, 6 for the next, ...; -6 when its layer is empty
    bool Contains(const Block &block) const { return LayerOf(block) >= 0; }
    bool IsAllBlockRemoved() const { return UnclickedCount() == 0; }

    void InitColor() { isMultiLayer = layerDepth.size() > 1; } // call once the goods are placed
    void Add(Block &block, int layer);
    void Remove(Block &block);
    void OnBlockRemoved(Block &block);
    void OnBlockRevert(Block &block);
    void Drop(int dropRow) { RiseUp(-dropRow); }
    void RiseUp(int row); // moves the shelf and its goods up

    Rect Ract() const { return {float(x), float(y), float(width), 1}; }
};
