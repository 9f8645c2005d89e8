/*
 * Chooses a good to tap by narrowing a list of kinds and then looking up a good of the chosen
 * kind. GetBlockByPriority first rebuilds the two member lists, shelf goods and box heads, because
 * the counts and FirstToTap read them. The first filter drops kinds that cannot be tapped; the
 * later ones express wishes, and a wish that no kind meets is ignored. Kinds that are still equal
 * are decided at random.
 */
#include "game/play/GoodsSelection.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/play/Level.h"
#include <algorithm>

Block *GoodsSelection::GetBlockByPriority()
{
    extractWidthBlocks = ExtractWidthBlock(EXTRACT_LINES);
    BoxBlocksDisplayed.clear();
    for(const Goods &box : level.board.boxBlocks)
        if(!box.empty())
            BoxBlocksDisplayed.push_back(box[0]);

    const int id = SelectItemTypeByPriority();
    if(id == -1)
    {
        Log::Debug("获取种类失败");
        return nullptr;
    }
    Log::Debug("选择到的物品ID为{0}", id);
    return FirstToTap(id);
}

Goods GoodsSelection::ExtractWidthBlock(int lines) const
{
    constexpr int rowHeight = 8;
    OrderedMap<int, Goods> byWidth;
    // Layers are visited from front to back, so within one width FirstToTap meets the front goods
    // first. With 8 rows per line and 6 lines, rows 1 to 48 are included.
    for(const Goods &layer : level.board.blocks)
        for(Block *block : layer)
            if((block->Row() - 1) / rowHeight < lines && !level.functions->IsBlockLocked(*block))
                byWidth[block->Width()].push_back(block);
    Goods goods;
    for(const auto &[width, group] : byWidth)
        goods.insert(goods.end(), group.begin(), group.end());
    return goods;
}

Block *GoodsSelection::FirstToTap(int id) const
{
    // A kind is often counted through goods that are still covered, so CanLift decides here. A
    // shelf good is preferred to a box head.
    for(const Goods *area : {&extractWidthBlocks, &BoxBlocksDisplayed})
        for(Block *block : *area)
            if(block->blockId == id && level.CanLift(*block))
                return block;
    return nullptr;
}

int GoodsSelection::SelectItemTypeByPriority()
{
    // The innermost call runs first, so an earlier filter outweighs a later one: with A, A, B in
    // the tray and a triple possible for both, A is chosen even if B is more frequent on the
    // board.
    return SelectRandomBlockID(
        FilterBlockIDsByPriorityStep4(FilterBlockIDsByPriorityStep3(FilterBlockIDsByPriorityStep2(FilterBlockIDsByPriorityStep1()))));
}

static int CountOf(const std::vector<std::pair<int, int>> &counts, int id)
{
    const auto kind = std::find_if(counts.begin(), counts.end(), [&](const auto &entry) { return entry.first == id; });
    return kind == counts.end() ? 0 : kind->second;
}

// Returns all ids if the filter would remove every one.
template <class Keep> static std::vector<int> Filter(const std::vector<int> &ids, Keep keep)
{
    std::vector<int> kept;
    std::copy_if(ids.begin(), ids.end(), std::back_inserter(kept), keep);
    return kept.empty() ? ids : kept;
}

static std::vector<int> KeepMost(const std::vector<int> &ids, const std::vector<std::pair<int, int>> &counts)
{
    // If none of the kinds occurs in the counted areas, the maximum stays 0 and every id passes.
    int most = 0;
    for(const int id : ids)
        most = std::max(most, CountOf(counts, id));
    return Filter(ids, [&](int id) { return CountOf(counts, id) == most; });
}

// Kinds that can be tapped now.
GoodsSelection::Ids GoodsSelection::FilterBlockIDsByPriorityStep1() const
{
    Ids ids;
    for(const auto &[id, count] : GetBlockCountDic({AreaType::Recognition, AreaType::Box}))
        if(FirstToTap(id))
            ids.push_back(id);
    return ids;
}

// Kinds that can complete a triple together with the tray.
GoodsSelection::Ids GoodsSelection::FilterBlockIDsByPriorityStep2(const Ids &ids) const
{
    const Counts counts = GetBlockCountDic({AreaType::Recognition, AreaType::Box, AreaType::Below});
    // Two goods on the shelves and one in the tray give 3 and pass. Goods behind the head of a box
    // are not counted.
    return Filter(ids, [&](int id) { return CountOf(counts, id) > 2; });
}

// Kinds that are most frequent in the tray.
GoodsSelection::Ids GoodsSelection::FilterBlockIDsByPriorityStep3(const Ids &ids) const
{
    return KeepMost(ids, GetBlockCountDic({AreaType::Below}));
}

// Kinds that are most frequent on the board.
GoodsSelection::Ids GoodsSelection::FilterBlockIDsByPriorityStep4(const Ids &ids) const
{
    return KeepMost(ids, GetBlockCountDic({AreaType::Recognition, AreaType::Box}));
}

int GoodsSelection::SelectRandomBlockID(const Ids &ids) { return ids.empty() ? -1 : random.Pick(ids); }

GoodsSelection::Counts GoodsSelection::GetBlockCountDic(std::initializer_list<AreaType> areas) const
{
    Counts counts;
    for(const AreaType area : areas)
        for(const Block *block : GetBlocksInArea(area))
        {
            const auto kind = std::find_if(counts.begin(), counts.end(), [&](const auto &entry) { return entry.first == block->blockId; });
            if(kind == counts.end())
                counts.emplace_back(block->blockId, 1);
            else
                ++kind->second;
        }
    return counts;
}

const Goods &GoodsSelection::GetBlocksInArea(AreaType area) const
{
    return area == AreaType::Recognition ? extractWidthBlocks : area == AreaType::Box ? BoxBlocksDisplayed : level.tray.bottomBlocks;
}
