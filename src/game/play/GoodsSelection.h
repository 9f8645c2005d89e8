#pragma once
#include "game/board/Block.h"
#include <initializer_list>
#include <utility>
#include <vector>

class Level;
class Random;

// Plays a level by itself: picks the good to tap next, greedy for triples and blind for all that stands behind others. It uses no props and
// taps nothing that a finger could not.
class GoodsSelection
{
public:
    GoodsSelection(const Level &level, Random &random) : level(level), random(random) {}

    Block *GetBlockByPriority(); // null: nothing can be tapped

private:
    enum class AreaType
    {
        Recognition = 0, // what can be taken from the shelves on the screen
        Below = 1,       // the tray
        Box = 2          // the first good of every box
    };
    using Ids = std::vector<int>;
    using Counts = std::vector<std::pair<int, int>>; // goods of each kind, in the order in which the kinds are met

    int SelectItemTypeByPriority(); // -1: none
    Ids FilterBlockIDsByPriorityStep1() const;
    Ids FilterBlockIDsByPriorityStep2(const Ids &ids) const;
    Ids FilterBlockIDsByPriorityStep3(const Ids &ids) const;
    Ids FilterBlockIDsByPriorityStep4(const Ids &ids) const;
    int SelectRandomBlockID(const Ids &ids);
    Counts GetBlockCountDic(std::initializer_list<AreaType> areas) const;
    const Goods &GetBlocksInArea(AreaType area) const;

    const Level &level;
    Random &random;
    Goods extractWidthBlocks, BoxBlocksDisplayed;
};
