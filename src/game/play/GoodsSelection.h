#pragma once
#include "game/board/Block.h"
#include <initializer_list>
#include <utility>
#include <vector>

class Level;
class Random;

// Picks the next good to tap for automatic play. It is greedy for triples and counts the goods of every depth layer on the lowest shelf
// rows, but only picks one that a player could tap. It uses no props.
class GoodsSelection
{
public:
    GoodsSelection(const Level &level, Random &random) : level(level), random(random) {}

    static constexpr int EXTRACT_LINES = 6; // number of shelf rows that are considered

    Block *GetBlockByPriority(); // null if nothing can be tapped

private:
    enum class AreaType
    {
        Recognition = 0, // all goods on the lowest rows, except locked ones
        Below = 1,       // the tray
        Box = 2          // the first good of every box
    };
    using Ids = std::vector<int>;
    using Counts = std::vector<std::pair<int, int>>; // kind and number of goods, in order of first appearance

    Goods ExtractWidthBlock(int lines) const; // grouped by width, front layers first
    Block *FirstToTap(int id) const;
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
