/*
 * Deals kinds to the goods of a board region by region, under the rules of a difficulty.
 * SetDifficulty looks these rules up and has to run first, since the number of entries in
 * shelfRegions is the number of shelf regions that SetBlockTypeNew makes. That method first groups
 * the goods, evens out triples and fixes the number of kinds for each width and region. It then
 * hands the kinds out, with those of the previous region as the first choice.
 */
#include "data/tables/BoxRegionDifficultyModConfig.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ShelfRegionDifficultyModConfig.h"
#include "engine/base/Contains.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "game/board/Board.h"
#include "game/board/Dealing.h"
#include <algorithm>

// The difficulty of a level depends on how many kinds are mixed in one place. A difficulty divides the goods into regions from front to
// back and sets the number of kinds in each. Each region also continues the kinds of the previous one.

namespace
{
struct LevelBlocksRegion
{
    Goods RegionBlockList;
    bool IsBoxRegion = false;
    OrderedMap<int, int> widthBlockTypeCountPairs{}; // kinds of each width

    OrderedMap<int, int> CalRegionWidthCnt() const
    {
        OrderedMap<int, int> counts;
        for(const Block *block : RegionBlockList)
            ++counts[block->Width()];
        return counts;
    }

    std::string GetRegionLogStr() const
    {
        std::string line;
        for(const auto &[width, count] : CalRegionWidthCnt())
            line += Format("宽度{0} 数量{1} 种类{2},", width, count, *widthBlockTypeCountPairs.Find(width));
        return line + (IsBoxRegion ? " 箱子区域\n" : "\n");
    }
};

bool SortBlock(const Block *a, const Block *b) { return a->ract.y != b->ract.y ? a->ract.y < b->ract.y : a->ract.x < b->ract.x; }

// Returns regionCnt shelf regions in the order of the layers, followed by one box region if there
// are goods in boxes. With regionCnt 0, the loop and its division are skipped.
std::vector<LevelBlocksRegion> GroupBlocksByRegion(const Board &board, int regionCnt)
{
    Goods shelfBlocksList, boxBlocksList;
    for(const Goods &layer : board.blocks)
        for(Block *block : layer)
            (board.IsRactInter(block->ract) >= 0 ? boxBlocksList : shelfBlocksList).push_back(block);

    std::vector<LevelBlocksRegion> regions;
    const int count = int(shelfBlocksList.size());
    for(int i = 0, from = 0; i < regionCnt; ++i)
    {
        // The remainder goes to the last regions, one each: 20 goods in 3 regions give 6, 7 and 7.
        const int size = count / regionCnt + (i >= regionCnt - count % regionCnt);
        regions.push_back({.RegionBlockList = Goods(shelfBlocksList.begin() + from, shelfBlocksList.begin() + from + size)});
        from += size;
    }
    if(!boxBlocksList.empty())
        regions.push_back({.RegionBlockList = boxBlocksList, .IsBoxRegion = true});
    return regions;
}

// Each region keeps complete triples and passes the remaining goods on to the next.
void ReCheckRegion(LevelBlocksRegion &region, LevelBlocksRegion &next)
{
    // The counts are made before the loop, so the list may shrink inside it. Going from the end, 8
    // goods of a width lose the last 2 and keep 6.
    for(auto [width, count] : region.CalRegionWidthCnt())
        for(std::size_t i = region.RegionBlockList.size(); i-- > 0 && count % 3;)
            if(Block *const block = region.RegionBlockList[i]; block->Width() == width)
            {
                region.RegionBlockList.erase(region.RegionBlockList.begin() + i);
                next.RegionBlockList.push_back(block);
                --count;
            }
    for(LevelBlocksRegion *one : {&region, &next})
        std::sort(one->RegionBlockList.begin(), one->RegionBlockList.end(), SortBlock);
}

// `count` random widths; -1: all widths.
std::vector<int> GetRandomWidth(const LevelBlocksRegion &region, int count, Random &random)
{
    std::vector<int> widths;
    for(const auto &[width, goods] : region.CalRegionWidthCnt())
        widths.push_back(width);
    random.Shuffle(widths);
    if(count >= 0 && count < int(widths.size()))
        widths.resize(count);
    return widths;
}

int CountKindsInBoxes(const BoxRegionDifficultyModConfig *rule, bool isRandom)
{
    if(!rule)
        return 1;
    return isRandom ? rule->RandomTypeCnt : rule->DefaultTypeCnt;
}

// Small amounts of goods get a fixed number of kinds, larger ones a number that grows with them.
// With BlockCntLevel1 12, BlockCntLevel2 6 and TypeDivisor 5, 4 goods give TypeCnt2, 8 give
// TypeCnt and 20 give 20 / 5 = 4, plus TypeCntMod if the width was drawn. The result may be 0,
// which ModTypeCnt raises to 1.
int CountKinds(const ShelfRegionDifficultyModConfig &rule, int goods, bool isRandom)
{
    if(goods < rule.BlockCntLevel1)
        return rule.BlockCntLevel2 == -1 || goods >= rule.BlockCntLevel2 ? rule.TypeCnt : rule.TypeCnt2;
    return (rule.TypeDivisor ? goods / rule.TypeDivisor : 0) + (isRandom ? rule.TypeCntMod : 0);
}
}

// The rules are kept as pointers into the tables, so the tables must outlive them. A missing shelf
// rule empties the list again, so that no half-filled set is left.
bool DealingRules::SetDifficulty(const ConfigTables &tables, int difficultyLevel)
{
    shelfRegions.clear();
    const DifficultyLevelConfig *const difficulty = tables.DifficultyLevelConfigDic.OrEmpty().Find(difficultyLevel);
    if(!difficulty)
        return false;
    const std::vector<int> &ids = difficulty->RegionModID;
    const int count = std::min(difficulty->RegionCnt, 100);
    for(int i = 0; i < count && !ids.empty(); ++i) // the last rule also applies to all further regions
    {
        // With RegionCnt 4 and the ids 5 and 8, the regions use 5, 8, 8 and 8.
        const int id = ids[std::min<std::size_t>(i, ids.size() - 1)];
        shelfRegions.push_back(tables.ShelfRegionDifficultyModConfigDic.OrEmpty().Find(id));
        if(!shelfRegions.back())
        {
            Log::Error("DifficultyLevelConfig: row {0}: there is no rule {1} for shelves", difficultyLevel, id);
            shelfRegions.clear();
            return false;
        }
    }
    boxRegion = tables.BoxRegionDifficultyModConfigDic->Find(difficultyLevel);
    return true;
}

int Dealing::GetGoodModelCntByWidth(int width) const
{
    const auto pool = goodModelInfoListByWidth.find(width);
    return pool == goodModelInfoListByWidth.end() ? 0 : int(pool->second.size());
}

// Limits the number of kinds to 1 and to the available triples and models.
int Dealing::ModTypeCnt(int width, int typeCnt, int goods) const
{
    // 10 goods, 5 models and 4 wanted kinds give 3, as 10 / 3 is the smallest. The lower limit is
    // applied last, so even 0 models yield 1.
    return std::max(1, std::min({goods / 3, GetGoodModelCntByWidth(width), typeCnt}));
}

void Dealing::SetBlockTypeNew()
{
    std::vector<LevelBlocksRegion> regions = GroupBlocksByRegion(board, int(rules.shelfRegions.size()));
    // The order matters: what a region passes on is counted again when its neighbour's turn comes.
    // The last region has no neighbour and keeps its odd goods.
    for(std::size_t i = 0; i + 1 < regions.size(); ++i)
        ReCheckRegion(regions[i], regions[i + 1]);

    std::size_t shelf = 0;
    for(LevelBlocksRegion &region : regions)
    {
        // Shelf regions come before the box region and match rules.shelfRegions one to one, so the
        // index stays in range.
        const ShelfRegionDifficultyModConfig *const rule = region.IsBoxRegion ? nullptr : rules.shelfRegions[shelf++];
        const int randomWidths = rule ? rule->RandomWidthCnt : rules.boxRegion ? rules.boxRegion->RandomWidthCnt : 0;
        const std::vector<int> chosen = GetRandomWidth(region, randomWidths, random);
        for(const auto &[width, goods] : region.CalRegionWidthCnt())
        {
            const bool isRandom = Contains(chosen, width);
            const int kinds = rule ? CountKinds(*rule, goods, isRandom) : CountKindsInBoxes(rules.boxRegion, isRandom);
            region.widthBlockTypeCountPairs[width] = ModTypeCnt(width, kinds, goods);
        }
        regionLog += Format("区域{0}: {1}", int(&region - regions.data()), region.GetRegionLogStr());
    }

    using Kind = std::pair<int, const GoodModelInfo *>;
    std::map<int, std::vector<Kind>> previous;
    int nextId = 1;
    for(const LevelBlocksRegion &region : regions)
    {
        std::map<int, std::vector<Kind>> current;
        for(const auto &[width, kinds] : region.widthBlockTypeCountPairs)
        {
            Goods places; // in random order, in which they are filled
            for(Block *block : board.blockIndexs[width])
                if(std::find(region.RegionBlockList.begin(), region.RegionBlockList.end(), block) != region.RegionBlockList.end())
                    places.push_back(block);
            const int triples = int(places.size()) / 3;
            for(int slot = 0; slot < kinds; ++slot)
            {
                // Kinds of the previous region are taken over in their order before new ones are
                // made. If two regions have 2 and 3 kinds of a width, the second continues both
                // and adds one.
                std::vector<Kind> &carried = previous[width];
                const Kind kind = carried.empty() ? Kind{nextId++, &NextModel(width)} : carried.front();
                if(!carried.empty())
                    carried.erase(carried.begin());
                current[width].push_back(kind);
                board.modeNames[kind.first] = kind.second->modeName;
                // The last kind takes all that remains, including goods beyond full triples. The
                // others share the triples, the first ones with one more: 24 goods and 3 kinds
                // give 9, 9 and 6.
                const int last = slot + 1 == kinds ? int(places.size()) : 3 * (triples / kinds + (slot < triples % kinds));
                for(int i = 0; i < last && !places.empty(); ++i)
                {
                    GiveKind(*places.front(), kind.first, *kind.second);
                    places.erase(places.begin());
                }
            }
        }
        // Only the kinds used in this region go on: one that is left out here, or whose width is
        // missing here, does not return later.
        previous = std::move(current);
    }
    for(auto &[width, places] : board.blockIndexs)
        places.clear();
}
