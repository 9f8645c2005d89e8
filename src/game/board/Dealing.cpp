/*
 * Gives the empty places of a board their kinds, three goods or a multiple of three at a time. The
 * places wait in board.blockIndexs by width and the candidate models in goodModelInfoListByWidth;
 * dealing takes from the front of both, so their order decides what lands where. Deal therefore
 * orders the places and builds the model pools before it hands out kinds. Gold and magnets follow,
 * since they need goods that already have a kind.
 */
#include "game/board/Dealing.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/board/Board.h"
#include <algorithm>
#include <stdexcept>

bool DealingRules::Allow(const GoodModelInfo &model, const GameInfo &levelInfo) const
{
    // unuseMode has the last word, even when allModels is set.
    return (allModels || Contains(unlocked, model.id)) && !Contains(levelInfo.unuseMode, model.id);
}

Dealing::Dealing(Board &board, const GameInfo &levelInfo, const DealingRules &rules, Random &random)
    : board(board), levelInfo(levelInfo), rules(rules), random(random)
{
}

void Dealing::Deal()
{
    // PopupBlock takes the first fitting place, so shuffling here is what scatters a kind over the
    // board.
    if(rules.isFirstLevel)
        FirstLevelSet();
    else
        RemapBlockIndexs();
    GetModels();
    if(rules.shelfRegions.empty() || levelInfo.conveyorTimeSpace > 0 ||
       levelInfo.conveyorTargetNum > 0) // the kinds of collect targets must be spread over the whole board
        SetBloctType();
    else
        SetBlockTypeNew();
    // Must follow the dealing, because GiveKind collects the candidates for gold.
    SetGold();
    SetGainBlock();
}

// Swaps each entry with a random one.
template <class T> void Dealing::RemapList(std::vector<T> &list)
{
    // Pick has to return a reference for the swap to reach the list. An empty list never gets as
    // far as Pick.
    for(T &item : list)
        std::swap(item, random.Pick(list));
}

void Dealing::RemapBlockIndexs()
{
    for(auto &[width, places] : board.blockIndexs)
        RemapList(places);
}

// On the first level, equal goods stand side by side.
void Dealing::FirstLevelSet()
{
    for(auto &[width, places] : board.blockIndexs)
    {
        OrderedMap<int, Goods> rows;
        for(Block *block : places)
            rows[block->Row()].push_back(block);
        // The rows are copied out before the list is emptied and refilled, so places of one row
        // from different layers now follow each other.
        places.clear();
        for(const auto &[row, goods] : rows)
            places.insert(places.end(), goods.begin(), goods.end());
    }
}

void Dealing::GetModels()
{
    std::vector<int> series = levelInfo.modeSeries;
    RemapList(series);
    // Brings the race series to the front and keeps the order of the others: 3, 7, 5 with race
    // series 5 becomes 5, 3, 7.
    if(const auto race = std::find(series.begin(), series.end(), rules.raceSeries); rules.raceSeriesFirst && race != series.end())
        std::rotate(series.begin(), race, race + 1);

    // Models join the pools in the order of the series, so those of earlier series are used up
    // first.
    for(const int one : series)
    {
        std::map<int, std::vector<const GoodModelInfo *>> ofSeries;
        for(const GoodModelInfo *model : rules.models)
            if(model->modeSeries == one && rules.Allow(*model, levelInfo))
                ofSeries[model->modeWidth].push_back(model);
        for(auto &[width, models] : ofSeries)
        {
            if(rules.shuffleSeries || one == rules.raceSeries)
                RemapList(models);
            auto &pool = goodModelInfoListByWidth[width];
            pool.insert(pool.end(), models.begin(), models.end());
        }
    }

    // Special models go to the very front, which gets them dealt first. Of two with the same
    // width, the later one ends up ahead. Unknown or disallowed ones are skipped.
    for(const int id : levelInfo.specialMode)
    {
        const auto model = std::find_if(rules.models.begin(), rules.models.end(), [&](const GoodModelInfo *m) { return m->id == id; });
        if(model == rules.models.end() || !rules.Allow(**model, levelInfo))
            continue;
        auto &pool = goodModelInfoListByWidth[(*model)->modeWidth];
        // Removed first, so that a model already in the pool through its series does not appear
        // twice.
        std::erase(pool, *model);
        pool.insert(pool.begin(), *model);
    }
}

// If the level's series have too few goods of a width, a model of another series is used, preferably one that the player has unlocked.
const GoodModelInfo &Dealing::NextModel(int width)
{
    auto &pool = goodModelInfoListByWidth[width];
    if(pool.empty())
    {
        const auto unused = [&](const GoodModelInfo &model) {
            // modeNames holds the models dealt so far, which keeps two kinds from looking the
            // same.
            return std::none_of(board.modeNames.begin(), board.modeNames.end(),
                                [&](const auto &kind) { return kind.second == model.modeName; });
        };
        // The first round accepts unlocked models, the second others too. The test for an empty
        // pool ends the search at the first hit.
        for(const bool owned : {true, false})
            for(const GoodModelInfo *model : rules.models)
                if(pool.empty() && model->modeWidth == width && unused(*model) && (!owned || Contains(rules.unlocked, model->id)))
                    pool.push_back(model);
        if(pool.empty())
            throw std::runtime_error(Format("level file {0}: there are not enough goods {1} wide", levelInfo.mapDataIndex, width));
        Log::Warning("level file {0}: its series have too few goods of width {1}, using {2}", levelInfo.mapDataIndex, width,
                     pool[0]->modeName);
    }
    const GoodModelInfo &model = *pool.front();
    // The pool holds pointers, so the reference taken above outlives this erase. Removing the
    // model keeps it from being drawn again for another kind.
    pool.erase(pool.begin());
    return model;
}

void Dealing::SetBloctType()
{
    std::map<int, OrderedMap<int, int>> groups; // number of goods in each fixed group, by width
    // Counted from the map's own entries, starting at layer 2 where the goods begin.
    for(std::size_t i = 2; i < board.mapData.logicMap.size(); ++i)
        for(const LogicBlock &entry : board.mapData.logicMap[i].blocks)
            if(entry.fixedGroupId)
                ++groups[int(entry.ract.width)][entry.fixedGroupId];

    int nextId = 1;
    // A copy, so that adding widths below leaves the map data unchanged.
    OrderedMap<int, int> kindsOf = board.mapData.blockTypeKinds;
    for(const auto &[width, places] : board.blockIndexs)
        kindsOf[width]; // widths without an entry in the file get one kind for every three goods
    for(const auto &[width, kindCount] : kindsOf)
    {
        if(!board.blockIndexs.contains(width))
            continue;
        // Example: 30 places make 10 triples. If the file asks for 4 kinds and one fixed group has
        // 6 goods, that group takes 2 triples and 1 kind, leaving 8 triples for 3 kinds: 3, 3 and
        // 2.
        int triples = int(board.blockIndexs[width].size()) / 3;
        int kinds = kindCount ? kindCount : triples;
        std::vector<std::pair<int, int>> pairs; // fixed group, number of triples
        for(const auto &[group, count] : groups[width])
        {
            // Rounds up, so a group of 4 goods counts as 2 triples.
            pairs.emplace_back(group, (count + 2) / 3);
            triples -= pairs.back().second;
            --kinds;
        }
        // Fixed groups may have used up the kinds while triples remain; those then get one kind of
        // their own. If kinds is 0 or less after this, the next loop does not run and nothing is
        // divided by it.
        if(triples > 0) // includes goods for which the file sets no kind
            kinds = std::max(1, kinds);
        for(int j = 0; j < kinds; ++j)
            pairs.emplace_back(0, triples / kinds + (j < triples % kinds));
        // nextId runs on across the widths, so a kind's ID is unique on the whole board. The fixed
        // groups come first in pairs, ahead of the kinds for free places.
        for(const auto &[group, count] : pairs)
            DistributionModel(width, nextId++, NextModel(width), group, count);
    }
}

void Dealing::DistributionModel(int width, int modelId, const GoodModelInfo &model, int groupId, int triples)
{
    const bool belt = levelInfo.conveyorTimeSpace > 0;
    // Without a belt, the first kinds dealt become collect targets until the wanted number is
    // reached.
    if(!belt && int(conveyorTargets.Size()) < levelInfo.conveyorTargetNum && triples > 0)
    {
        // Bounds in triples: up to 3 allow 1 to all of them, 4 or 5 allow 2 to one less than all,
        // more allow the last three values below the total. With 8 triples, 5 to 7 are drawn, so
        // 15 to 21 goods.
        const int from = triples <= 3 ? 1 : triples <= 5 ? 2 : triples - 3, to = triples <= 3 ? triples : triples - 1;
        const int count = 3 * random.Range(from, to + 1);
        conveyorTargets[modelId] = {count, count};
    }
    // Runs after the random choice, so a count set for a special model replaces the drawn one. The
    // two lists are paired by index, and what the longer one has beyond the shorter is ignored.
    if(belt || levelInfo.conveyorTargetNum > 0)
        for(std::size_t k = 0; k < std::min(levelInfo.specialMode.size(), levelInfo.targetEliminate.size()); ++k)
            if(const int count = levelInfo.targetEliminate[k]; levelInfo.specialMode[k] == model.id && count >= 1)
                conveyorTargets[modelId] = {count, count};

    board.modeNames[modelId] = model.modeName;
    for(int i = 0; i < 3 * triples; ++i)
        DistributionModelToBlock(width, modelId, model, groupId);
}

void Dealing::DistributionModelToBlock(int width, int modelId, const GoodModelInfo &model, int groupId)
{
    if(board.blockIndexs[width].empty()) // the size of a fixed group was rounded up
        return;
    GiveKind(PopupBlock(width, groupId), modelId, model);
}

void Dealing::GiveKind(Block &block, int modelId, const GoodModelInfo &model)
{
    block.blockId = modelId;
    // The width already fits, because places and models are matched by it; the height is known
    // just now.
    block.ract.height = model.modeHeight;
    Block sample;
    sample.blockId = modelId;
    // Row -1 lies below the board. emplace keeps the first sample of a kind and ignores later
    // ones.
    sample.ract = {block.ract.x, -1, block.ract.width, block.ract.height};
    board.IdFindBlock.emplace(modelId, sample);
    if(model.isCanGold == 1 && IsBlockCanGold(block))
        board.canGoldBlocks.push_back(&block);
}

// Needs at least one place of this width, which DistributionModelToBlock checks beforehand. If no
// place of the group is left, the first of the list is taken whatever its group.
Block &Dealing::PopupBlock(int width, int groupId)
{
    Goods &places = board.blockIndexs[width];
    auto place = std::find_if(places.begin(), places.end(), [&](const Block *block) { return block->fixedGroupId == groupId; });
    if(place == places.end())
    {
        Log::Error("未找到固定id的方块,不应走到这一步");
        place = places.begin();
    }
    Block &block = **place;
    places.erase(place);
    return block;
}

bool Dealing::IsBlockCanGold(const Block &block) const { return block.blockFunctionType == BlockFunctionType::NoFunction; }

void Dealing::SetGold()
{
    // Ends early when there are fewer candidates than golden goods wanted.
    for(int i = 0; i < levelInfo.goldGoodNum && !board.canGoldBlocks.empty(); ++i)
    {
        Block *const block = random.Pick(board.canGoldBlocks);
        // Taken off the list so that no good is drawn twice.
        std::erase(board.canGoldBlocks, block);
        board.goldBlocks[block] = 4;
    }
}

// Places the magnets from the pre-level window in front of other goods, where the board has room.
void Dealing::SetGainBlock()
{
    constexpr int width = 4, height = 5;
    // The names are entered before the early return, so they are known on levels without magnets
    // too.
    board.modeNames[Block::MagnetId] = "08_xitieshi_5×4_redblue";
    board.modeNames[Block::TimeId] = "08_miaobiao_4×4_purple";
    if(rules.magnets <= 0)
        return;

    struct Span
    {
        int row, left, right;
    };
    // Free stretches of columns in the row directly above a shelf; right is exclusive.
    std::vector<Span> spans;
    for(const LogicBlock &shelf : board.mapData.logicMap[0].blocks)
        if(shelf.ract.y > rules.magnetRowsFrom && shelf.ract.y < rules.magnetRowsTo)
            spans.push_back({int(shelf.ract.y) + 1, int(shelf.ract.x), int(shelf.ract.Right())});
    // A stretch that spans a whole box starting in the same row is dropped entirely, so no magnet
    // stands before the box.
    for(const Rect &box : board.boxs)
        std::erase_if(spans, [&](const Span &s) { return s.row == int(box.y) && s.left <= int(box.x) && s.right >= int(box.Right()); });

    Goods magnets;
    for(int i = 0; i < rules.magnets; ++i)
    {
        std::vector<std::size_t> wide;
        for(std::size_t k = 0; k < spans.size(); ++k)
            if(spans[k].right - spans[k].left > width)
                wide.push_back(k);
        if(wide.empty())
            break;
        const std::size_t at = random.Pick(wide);
        // A copy, since the erase below would invalidate a reference.
        const Span span = spans[at];
        const int x = random.Range(span.left, span.right - width);
        spans.erase(spans.begin() + at);
        // What remains on either side is kept if a magnet's width fits. From 0 to 12 with x = 5,
        // the left rest 0 to 5 stays, while 9 to 12 is too narrow and is dropped.
        if(x - span.left >= width)
            spans.push_back({span.row, span.left, x});
        if(span.right - (x + width) >= width)
            spans.push_back({span.row, x + width, span.right});

        Block &magnet = board.NewBlock();
        magnet.blockId = Block::MagnetId;
        magnet.blockType = BlockType::magnetBlock;
        magnet.ract = {float(x), float(span.row), width, height};
        magnets.push_back(&magnet);
    }
    // Marks goods just in the foremost layer that the magnet overlaps, then stops. The |= keeps a
    // mark set by an earlier magnet.
    for(const Block *magnet : magnets)
        for(const Goods &layer : board.blocks)
            if(board.IsRactCross(layer, magnet->ract))
            {
                for(Block *block : layer)
                    block->isExtrusion |= IsRectCross(block->ract, magnet->ract);
                break;
            }
    // The magnets form a new front layer of their own. It is inserted after the marking, so they
    // are not compared with themselves, and the former front layer becomes blocks[1].
    if(!magnets.empty())
        board.blocks.insert(board.blocks.begin(), magnets);
}
