/*
 * Checks a level against three sets of rules and collects a finding, made of the rule and a text,
 * for each breach. LayoutCheck reads the EditLevelInfo form, FileCheck the map data itself, and
 * ModelCheck compares the map with the models and the settings of the level. Each of them does all
 * its work in the constructor and leaves the result in `list`. Check joins the first two, and
 * RequirePlayable adds the third and throws at an unplayable finding. ExtractLevelMsg turns the
 * layout findings alone into texts, with warnings kept apart from errors.
 */
#include "game/board/LevelCheckUtils.h"
#include "data/levels/MapData.h"
#include "data/tables/GameInfo.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ToolTexts.h"
#include "engine/base/Text.h"
#include "game/board/Block.h"
#include "game/board/Dealing.h"
#include "game/board/LevelConverter.h"
#include "game/board/SortedKeyMultiDictionary.h"
#include <map>
#include <set>
#include <stdexcept>

using Weight = LevelRule::Weight;

namespace
{
// Base of the three checks. Each entry keeps a pointer to its rule, so a rule must outlive the
// findings; the constants below do.
class Findings
{
public:
    // The numbers replace {0}, {1} and so on in the text of the rule, so their order and count
    // must match it.
    template <class... Numbers> void Add(const LevelRule &rule, Numbers... numbers)
    {
        list.push_back({&rule, Format(English(rule.text), numbers...)});
    }
    std::vector<LevelFinding> list;
};

// ---- layout rules ----

namespace layout
{
constexpr LevelRule hasContainers{"HasContainers", Weight::Unplayable, "容器数量不能为0"};
constexpr LevelRule hasGoods{"HasGoods", Weight::Unplayable, "物品数量不能为0"};
constexpr LevelRule goodsInThrees{"GoodsInThrees", Weight::Unplayable, "宽度为:{0}的物品数量不为3的倍数"};
constexpr LevelRule threeOfEachKind{"ThreeOfEachKind", Weight::Error, "宽度为:{0}的宽度种类数超过该宽度物品的总和"};
constexpr LevelRule containerOnMap{"ContainerOnMap", Weight::Unplayable, "坐标为:{0},{1}的容器超出地图范围"};
constexpr LevelRule dropOnGround{"DropShelfOnGround", Weight::Error, "可下落容器最下一层板子应在地面上"};
constexpr LevelRule dropStep{"DropShelfStep", Weight::Error, "行数为{0}的下落货架与下方货架的距离应当是8"};
constexpr LevelRule dropSupport{"DropShelfSupport", Weight::Warning, "行数为{0}的可掉落架子下方没有支撑物体"};
constexpr LevelRule dropOverShelf{"DropShelfOverShelf", Weight::Warning, "行数为{0}的固定架子上方不能有可掉落货架"};
constexpr LevelRule dropOverBox{"DropShelfOverBox", Weight::Warning, "行数为{0},列数为{1}的箱子上方不能有可掉落货架"};
constexpr LevelRule goodsOnMap{"GoodsOnMap", Weight::Unplayable, "坐标为:{0},{1},层级为{2}的物品超出地图范围"};
constexpr LevelRule groupsAreKinds{"GroupsAreKinds", Weight::Error, "宽度为:{0}的固定组类别超过该宽度种类数"};
constexpr LevelRule goodsInContainer{"GoodsInContainer", Weight::Error, "坐标为:{0},{1},层级为{2}的物品未找到容器或者超出容器范围"};
constexpr LevelRule containerInUse{"ContainerInUse", Weight::Warning, "坐标为:{0},{1}的容器是空的"};
constexpr LevelRule lockCount{"LockCount", Weight::Error, "坐标为:{0},{1}的容器,锁数量不能为0"};
constexpr LevelRule bombCount{"BombCount", Weight::Error, "坐标为:{0},{1},层级为{2}的物品,炸弹块,炸弹数量不能为0"};
constexpr LevelRule stickyTogether{"StickyTogether", Weight::Error, "坐标为:{0},{1}的容器,粘连块,粘连块中间不能有其他块"};
constexpr LevelRule chainsLeaveOne{"ChainsLeaveOne", Weight::Error, "坐标为:{0},{1}的容器,一层全是锁链块"};
constexpr LevelRule plainGoodsInBox{"PlainGoodsInBox", Weight::Error, "坐标为:{0},{1}的箱子,不能有锁链、粘连、炸弹"};
}

class LayoutCheck : public Findings
{
public:
    // The order matters: byRow must be full before CheckDropShelves, and PlaceGoods fills the maps
    // that the last two steps read. CheckContainers must come before CheckSpecialGoods, which
    // reads goodsOf with [] and so adds empty entries for boxes without goods; after that, they
    // would count as in use.
    explicit LayoutCheck(const EditLevelInfo &level) : level(level)
    {
        if(level.containerInfos.empty())
            Add(layout::hasContainers);
        if(level.goodsInfos.empty())
            Add(layout::hasGoods);
        CheckCounts();
        for(const ContainerCell &container : level.containerInfos)
        {
            byRow[container.type].Add(container.y, &container);
            if(IsOverMap(container))
                Add(layout::containerOnMap, container.x / 2, container.y / 2);
        }
        CheckDropShelves();
        CheckGroups();
        PlaceGoods();
        CheckContainers();
        CheckSpecialGoods();
    }

private:
    using Rows = SortedKeyMultiDictionary<int, const ContainerCell *>;

    // Rows above the screen belong to the map here. Takes containers and goods alike.
    bool IsOverMap(const auto &cell) const
    {
        return LevelCheckUtils::IsOverMap(cell.x, cell.y, cell.width, cell.height, level.mapWidth, level.mapHeight + level.overScreenRow);
    }
    // Compares columns only, so the caller has to compare the rows. Shelves that merely touch at
    // the edge do not count as one above the other.
    static bool IsAbove(const ContainerCell &upper, const ContainerCell &lower) { return upper.IsXCross(lower.x, lower.width); }
    // Turns the position back into grid units and the layer into its index in logicMap, where
    // goods start at 2. Goods at 11,17 in layer 0 are reported at 5,9 in layer 2.
    void AddGoods(const LevelRule &rule, const GoodsCell &goods) { Add(rule, (goods.x - 1) / 2, (goods.y + 1) / 2, goods.layer + 2); }

    void CheckCounts()
    {
        OrderedMap<int, int> counts; // by width
        for(const auto &[width, height, count] : level.goodsSizeCounts)
            counts[width] += count;
        for(const auto &[width, count] : counts)
            if(count % 3)
                Add(layout::goodsInThrees, width / 2);
        // 9 goods are enough for 3 kinds but not for 4. A width without goods counts as 0, so
        // kinds asked for it are reported.
        for(const auto &[width, kinds] : level.widthGroups)
            if(counts[width] < 3 * kinds)
                Add(layout::threeOfEachKind, width / 2);
    }

    void CheckDropShelves()
    {
        const Rows &drop = byRow[ContainerCell::DropShelf];
        if(drop.Count() && drop.KeyOfIndex(0) != 0)
            Add(layout::dropOnGround);
        // From the top row down, each row is compared with the next lower one; the lowest has
        // none. 16 half units are the 8 rows of the message: with rows 0, 16 and 30, the last one
        // is reported as row 15.
        for(int i = drop.Count() - 1; i > 0; --i)
        {
            const int upper = drop.KeyOfIndex(i), lower = drop.KeyOfIndex(i - 1);
            if(upper - lower != 16)
                Add(layout::dropStep, upper / 2);
            for(const ContainerCell *shelf : drop[upper])
                if(std::none_of(drop[lower].begin(), drop[lower].end(),
                                [&](const ContainerCell *below) { return IsAbove(*shelf, *below); }))
                    Add(layout::dropSupport, upper / 2);
        }
        ForDropShelvesAbove(ContainerCell::Shelf, [this](const ContainerCell &shelf) { Add(layout::dropOverShelf, shelf.y / 2); });
        ForDropShelvesAbove(ContainerCell::Box, [this](const ContainerCell &box) { Add(layout::dropOverBox, box.y / 2, box.x / 2); });
    }

    // The lower container is reported once for each falling shelf over it, so one under two of
    // them appears twice. A falling shelf on the same row counts too.
    template <class Report> void ForDropShelvesAbove(ContainerCell::Type type, Report report)
    {
        for(const auto &[row, containers] : byRow[type])
            for(const auto &[dropRow, dropShelves] : byRow[ContainerCell::DropShelf])
                for(const ContainerCell *container : containers)
                    for(const ContainerCell *shelf : dropShelves)
                        if(dropRow >= row && IsAbove(*shelf, *container))
                            report(*container);
    }

    void CheckGroups()
    {
        // Holds the distinct group ids of a width: the ids 4, 4 and 7 are two kinds. The id 0
        // means that the goods belong to no group.
        std::map<int, std::set<int>> groups; // by width
        for(const GoodsCell &goods : level.goodsInfos)
        {
            if(IsOverMap(goods))
                AddGoods(layout::goodsOnMap, goods);
            if(goods.kindId)
                groups[goods.width].insert(goods.kindId);
        }
        for(const auto &[width, kinds] : level.widthGroups)
            if(int(groups[width].size()) > kinds)
                Add(layout::groupsAreKinds, width / 2);
    }

    // Gives each goods to the first container that can hold it, so none is counted twice. Goods
    // that fit nowhere are reported and are in neither map, which later steps have to allow for.
    void PlaceGoods()
    {
        for(const GoodsCell &goods : level.goodsInfos)
        {
            const auto container = std::find_if(level.containerInfos.begin(), level.containerInfos.end(), [&](const ContainerCell &c) {
                return c.CanPutGoods(goods.x, goods.y, goods.width, goods.height);
            });
            if(container == level.containerInfos.end())
            {
                AddGoods(layout::goodsInContainer, goods);
                continue;
            }
            // The keys are addresses of elements in the vectors of the level, which therefore must
            // not change during the check.
            goodsOf[&*container].push_back(&goods);
            containerOf[&goods] = &*container;
        }
    }

    void CheckContainers()
    {
        for(const ContainerCell &container : level.containerInfos)
            if(!goodsOf.contains(&container))
                Add(layout::containerInUse, container.x / 2, container.y / 2);
        for(const ContainerCell &container : level.containerInfos)
            if(container.attachment == int(ShelfFunctionType::LockShelf) && container.attachmentDetail == 0)
                Add(layout::lockCount, container.x / 2, container.y / 2);
    }

    void CheckSpecialGoods()
    {
        for(const GoodsCell &goods : level.goodsInfos)
        {
            const auto container = containerOf.find(&goods);
            if(goods.attachment == GoodsCell::Bomb && goods.attachmentDetail == 0)
                AddGoods(layout::bombCount, goods);
            if(container == containerOf.end())
                continue;
            if(goods.attachment == GoodsCell::Sticky)
                CheckSticky(*container->second, goods);
            // Each chained goods tests its whole layer, so a fully chained layer of three gives
            // three findings.
            if(goods.attachment == GoodsCell::Chain && IsChained(LayerOf(*container->second, goods.layer)))
                Add(layout::chainsLeaveOne, container->second->x / 2, container->second->y / 2);
        }
        // The range of attachments relies on the order of the enum: it covers Bomb, Sticky and
        // Chain, while ice is permitted in a box.
        for(const auto &[row, boxes] : byRow[ContainerCell::Box])
            for(const ContainerCell *box : boxes)
                for(const GoodsCell *goods : goodsOf[box])
                    if(goods->attachment >= GoodsCell::Bomb && goods->attachment <= GoodsCell::Chain)
                        Add(layout::plainGoodsInBox, box->x / 2, box->y / 2);
    }

    // True for an empty layer as well, but the caller passes a layer that holds at least the goods
    // it is looking at.
    static bool IsChained(const std::vector<const GoodsCell *> &layer)
    {
        return std::all_of(layer.begin(), layer.end(), [](const GoodsCell *goods) { return goods->attachment == GoodsCell::Chain; });
    }

    std::vector<const GoodsCell *> LayerOf(const ContainerCell &container, int layer)
    {
        std::vector<const GoodsCell *> goods;
        std::copy_if(goodsOf[&container].begin(), goodsOf[&container].end(), std::back_inserter(goods),
                     [&](const GoodsCell *g) { return g->layer == layer; });
        return goods;
    }

    // Reports every gap in the group, once for each member.
    void CheckSticky(const ContainerCell &container, const GoodsCell &member)
    {
        // Once sorted by x, neighbours in the list are neighbours on the shelf. Members at the
        // positions 0 and 2 report a gap, as 2 is not 0 + 1. Groups differ in attachmentDetail, so
        // goods of another sticky group in between are a gap too.
        auto goods = LayerOf(container, member.layer);
        std::sort(goods.begin(), goods.end(), [](const GoodsCell *a, const GoodsCell *b) { return a->x < b->x; });
        int last = -1;
        for(int i = 0; i < int(goods.size()); ++i)
            if(goods[i]->attachment == GoodsCell::Sticky && goods[i]->attachmentDetail == member.attachmentDetail)
            {
                if(last >= 0 && i != last + 1)
                    Add(layout::stickyTogether, container.x / 2, container.y / 2);
                last = i;
            }
    }

    const EditLevelInfo &level;
    std::map<int, Rows> byRow; // by type
    std::map<const ContainerCell *, std::vector<const GoodsCell *>> goodsOf;
    std::map<const GoodsCell *, const ContainerCell *> containerOf;
};

// ---- rules of the game ----

namespace file
{
constexpr LevelRule boardsApart{"BoardsApart", Weight::Error, "the boards on rows {0} and {1} leave no room between them"};
constexpr LevelRule goodsApart{"GoodsApart", Weight::Error, "two goods stand in one place at {0},{1} in layer {2}"};
constexpr LevelRule boxOnShelf{"BoxOnShelf", Weight::Error, "the box at {0},{1} needs a shelf below it"};
constexpr LevelRule roomAbove{"RoomAboveScreen", Weight::Error, "falling shelves need rows above the screen"};
constexpr LevelRule functionInSight{"FunctionInSight", Weight::Error,
                                    "the lock, tie or curtain at {0},{1} needs a falling shelf with goods"};
constexpr LevelRule shallowTie{"ShallowTie", Weight::Error, "the tied shelf at {0},{1} has more than three layers"};
constexpr LevelRule bombNumber{"BombNumber", Weight::Error, "the bomb at {0},{1} counts from {2}; two digits from 2 on can be shown"};
constexpr LevelRule groupInThrees{"GroupInThrees", Weight::Error, "fixed group {0} has {1} goods {2} wide: threes of one width are needed"};
constexpr LevelRule somethingToTake{"SomethingToTake", Weight::Unplayable, "ice, locks or curtains are on all goods in reach"};
constexpr LevelRule locksCanOpen{"LocksCanOpen", Weight::Error,
                                 "the shelf at {0},{1} opens after {2} triples, but there are goods for {3}"};
constexpr LevelRule tieFitsTray{"TieFitsTray", Weight::Error,
                                "the tied shelf at {0},{1} gives {2} goods at once, more than the tray holds"};
constexpr LevelRule beltRowFree{"BeltRowFree", Weight::Unplayable, "the board on row {0} stands in the way of the belt"};
constexpr LevelRule prebuiltInSight{"PrebuiltInSight", Weight::Unplayable, "the prebuilt shelf stands still, so row {0} is out of reach"};
constexpr LevelRule modelForEachKind{"ModelForEachKind", Weight::Unplayable, "{0} kinds of goods {1} wide are asked for, there are {2}"};
constexpr LevelRule wishOnShelves{"WishOnShelves", Weight::Unplayable, "the belt wants nothing that can be collected"};
constexpr LevelRule freeTray{"FreeTray", Weight::Unplayable, "{0} locks leave no room in the tray"};
}

// Checks the map data directly. Entry 0 of logicMap holds the boards, entry 1 the boxes, and goods
// start at 2, with the front layer last. shelfFunctionRecords runs parallel to the boards, and
// loops over both stop at the end of the shorter list.
class FileCheck : public Findings
{
public:
    // Entries 0 and 1 of logicMap must exist. The map is only referred to, so it must outlive this
    // object.
    explicit FileCheck(const MapData &map) : map(map), boards(map.logicMap[0].blocks)
    {
        CheckBoards();
        CheckFunctions();
        CheckLocks();
        CheckGoods();
        CheckReach();
    }

private:
    // Goods stand one row above the board and within its ends, edges included: on a board at row
    // 8, they are at row 9.
    static bool StandsOn(const LogicBlock &goods, const LogicBlock &board)
    {
        return goods.ract.y == board.ract.y + 1 && goods.ract.x >= board.ract.x && goods.ract.Right() <= board.ract.Right();
    }

    void CheckBoards()
    {
        // Each board claims 7 rows over its width. Boards in the same columns on rows 0 and 8 keep
        // apart, those on rows 0 and 5 do not.
        constexpr int room = 7;
        for(std::size_t i = 0; i < boards.size(); ++i)
            for(std::size_t k = 0; k < i; ++k)
                if(const Rect &a = boards[i].ract, &b = boards[k].ract; IsRectCross({a.x, a.y, a.width, room}, {b.x, b.y, b.width, room}))
                    Add(file::boardsApart, int(b.y), int(a.y));
        for(const LogicBlock &box : map.logicMap[1].blocks)
            if(std::none_of(boards.begin(), boards.end(), [&](const LogicBlock &board) { return StandsOn(box, board); }))
                Add(file::boxOnShelf, int(box.ract.x), int(box.ract.y));
        if(map.overScreenRow < 1 && std::any_of(boards.begin(), boards.end(), IsFalling))
            Add(file::roomAbove);
    }
    static bool IsFalling(const LogicBlock &board) { return board.type != LogicBlockType::ShelfBlock; }

    void CheckFunctions()
    {
        for(std::size_t i = 0; i < std::min(boards.size(), map.shelfFunctionRecords.size()); ++i)
        {
            const ShelfFunctionType type = map.shelfFunctionRecords[i].shelfFunctionType;
            const int x = int(boards[i].ract.x), y = int(boards[i].ract.y);
            if(type == ShelfFunctionType::NoFunction)
                continue;
            // Counts the layers with at least one goods on this board, not the goods.
            int layers = 0;
            for(std::size_t k = 2; k < map.logicMap.size(); ++k)
                layers += HasGoods(map.logicMap[k], boards[i]);
            if(!IsFalling(boards[i]) || layers == 0)
                Add(file::functionInSight, x, y);
            if(type == ShelfFunctionType::LinkShelf && layers > 3)
                Add(file::shallowTie, x, y);
            if(const int goods = CountGoods(&boards[i]); type == ShelfFunctionType::LinkShelf && goods > 7)
                Add(file::tieFitsTray, x, y, goods);
        }
    }

    // Each triple opens one lock, starting with the lowest shelf.
    void CheckLocks()
    {
        // Sorted by row so that the lowest shelf comes first. It is a multimap because several
        // locked shelves can share a row.
        std::multimap<float, std::size_t> locked; // by row
        // `free` starts with the goods on no locked shelf and grows with each shelf that opens;
        // `triples` adds up the locks so far.
        int free = CountGoods(nullptr), triples = 0;
        for(std::size_t i = 0; i < std::min(boards.size(), map.shelfFunctionRecords.size()); ++i)
            if(map.shelfFunctionRecords[i].shelfFunctionType == ShelfFunctionType::LockShelf)
            {
                locked.emplace(boards[i].ract.y, i);
                free -= CountGoods(&boards[i]);
            }
        for(const auto &[row, i] : locked)
        {
            // Say 12 goods are free and two locked shelves hold 6 each, with locks of 3 and 4. The
            // first opens, as 3 is not above 12 / 3, and `free` becomes 18. The second needs 3 + 4
            // = 7 triples, but 18 / 3 gives 6, so it is reported. The search ends there, because
            // shelves above it cannot count on its goods.
            if((triples += map.shelfFunctionRecords[i].shelfFunctionNum) > free / 3)
                return Add(file::locksCanOpen, int(boards[i].ract.x), int(row), triples, free / 3);
            free += CountGoods(&boards[i]);
        }
    }
    int CountGoods(const LogicBlock *board) const // null: count the goods of all shelves
    {
        int count = 0;
        for(std::size_t layer = 2; layer < map.logicMap.size(); ++layer)
            for(const LogicBlock &goods : map.logicMap[layer].blocks)
                count += !board || StandsOn(goods, *board);
        return count;
    }
    static bool HasGoods(const LogicLevel &layer, const LogicBlock &board)
    {
        return std::any_of(layer.blocks.begin(), layer.blocks.end(), [&](const LogicBlock &goods) { return StandsOn(goods, board); });
    }

    void CheckGoods()
    {
        // The pair as key keeps the entries of one group id side by side, sorted by width, which
        // the check at the end depends on.
        std::map<std::pair<int, int>, int> groups; // by group id and width
        for(std::size_t layer = 2; layer < map.logicMap.size(); ++layer)
        {
            const auto &goods = map.logicMap[layer].blocks;
            for(std::size_t i = 0; i < goods.size(); ++i)
            {
                const int x = int(goods[i].ract.x), y = int(goods[i].ract.y), number = goods[i].blockFunctionNum;
                if(std::any_of(goods.begin(), goods.begin() + i, [&](const LogicBlock &b) { return IsRectCross(b.ract, goods[i].ract); }))
                    Add(file::goodsApart, x, y, layer);
                if(goods[i].blockFunctionType == BlockFunctionType::BombBlock && (number < 2 || number > 99))
                    Add(file::bombNumber, x, y, number);
                if(goods[i].fixedGroupId)
                    ++groups[{goods[i].fixedGroupId, int(goods[i].ract.width)}];
            }
        }
        // A group breaks the rule if its count is no multiple of 3 or if the next entry has the
        // same id, that is, another width. Group 5 with 3 goods of width 2 and 3 of width 3 is
        // reported once, at width 2.
        for(const auto &[group, count] : groups)
            if(const auto next = groups.upper_bound(group); count % 3 || (next != groups.end() && next->first.first == group.first))
                Add(file::groupInThrees, group.first, count, group.second);
    }

    // Ice only melts while another good is taken.
    void CheckReach()
    {
        // Without layers of goods, back() would be the boxes or the boards.
        if(map.logicMap.size() < 3)
            return;
        const auto &front = map.logicMap.back().blocks;
        // Goods are free if they have no ice and neither a lock nor a curtain closes their shelf.
        // A lock closes it while its number is not 0, a curtain while its number is 0. The first
        // board under the goods decides, and goods on no board count as free.
        const auto isFree = [this](const LogicBlock &goods) {
            if(goods.blockFunctionType == BlockFunctionType::IceBlock)
                return false;
            for(std::size_t i = 0; i < std::min(boards.size(), map.shelfFunctionRecords.size()); ++i)
                if(const auto &[type, number] = map.shelfFunctionRecords[i]; StandsOn(goods, boards[i]))
                    return type == ShelfFunctionType::LockShelf ? number == 0 : type != ShelfFunctionType::CurtainShelf || number != 0;
            return true;
        };
        if(!front.empty() && std::none_of(front.begin(), front.end(), isFree))
            Add(file::somethingToTake);
    }

    const MapData &map;
    const std::vector<LogicBlock> &boards;
};

// Checks that enough models exist for the goods of the level.
class ModelCheck : public Findings
{
public:
    ModelCheck(const MapData &map, const GameInfo &levelInfo, const DealingRules &rules)
    {
        std::map<int, int> goods, models; // by width
        for(std::size_t layer = 2; layer < map.logicMap.size(); ++layer)
            for(const LogicBlock &block : map.logicMap[layer].blocks)
                ++goods[int(block.ract.width)];
        for(const GoodModelInfo *model : rules.models)
            ++models[model->modeWidth];
        for(const auto &[width, count] : goods)
        {
            // Without a requested number, or with 0, each triple counts as a kind of its own: 12
            // goods need 4 models of their width.
            const int *asked = map.blockTypeKinds.Find(width);
            if(const int kinds = asked && *asked ? *asked : count / 3; kinds > models[width])
                Add(file::modelForEachKind, kinds, width, models[width]);
        }

        // A wanted model counts only if the rules allow it and the level has goods of its width.
        const auto isThere = [&](int id) {
            return std::any_of(rules.models.begin(), rules.models.end(), [&](const GoodModelInfo *model) {
                return model->id == id && goods.contains(model->modeWidth) && rules.Allow(*model, levelInfo);
            });
        };
        // The two lists run in parallel. One target that can be met is enough, and it must ask for
        // at least 3, the goods of one triple.
        bool wish = false;
        for(std::size_t i = 0; i < std::min(levelInfo.specialMode.size(), levelInfo.targetEliminate.size()); ++i)
            wish |= levelInfo.targetEliminate[i] >= 3 && isThere(levelInfo.specialMode[i]);
        if(levelInfo.conveyorTimeSpace > 0 && !wish)
            Add(file::wishOnShelves);
        for(const LogicBlock &board : map.logicMap[0].blocks)
        {
            if(levelInfo.conveyorTimeSpace > 0 && board.ract.y < 7)
                Add(file::beltRowFree, int(board.ract.y));
            if(!levelInfo.shelfMode.empty() && int(board.ract.y) >= map.GetClickedHeightByMapSize())
                Add(file::prebuiltInSight, int(board.ract.y));
        }
        // The tray holds 7 goods, the limit also used in CheckFunctions, so 6 locks leave one
        // place.
        if(levelInfo.conveyorTargetNum > 6)
            Add(file::freeTray, levelInfo.conveyorTargetNum);
    }
};
}

LevelMessages LevelCheckUtils::ExtractLevelMsg(const MapData &currentMapData)
{
    // A copy, as the added layers must not show in the caller's map. They also make sure that the
    // conversion gives a record, which is dereferenced at once.
    MapData map = currentMapData;
    map.logicMap.resize(std::max<std::size_t>(3, map.logicMap.size())); // without goods, the shelves are still checked
    return ExtractLevelMsg(*LevelConverter::ConvertToLevelInfo(map));
}

LevelMessages LevelCheckUtils::ExtractLevelMsg(const EditLevelInfo &level)
{
    LevelMessages messages;
    for(const auto &[rule, text] : CheckLayout(level))
        (rule->weight == Weight::Warning ? messages.warnings : messages.errors) += text + '\n';
    return messages;
}

bool LevelCheckUtils::TryPopupDialog(const std::string &, bool) { return false; }

// All values must be in the same unit. Reaching the edge is allowed: on a map 30 wide, x 20 with
// width 10 fits and x 21 does not.
bool LevelCheckUtils::IsOverMap(int x, int y, int width, int height, int mapWidth, int mapHeight)
{
    return x < 0 || y < 0 || x + width > mapWidth || y + height > mapHeight;
}

// Copies the goods layer by layer, from the back to the front. A map with fewer than three layers
// gives an empty list.
std::vector<LogicBlock> LevelCheckUtils::FindAllGoodsBlock(const MapData &map)
{
    std::vector<LogicBlock> goods;
    for(std::size_t layer = 2; layer < map.logicMap.size(); ++layer)
        goods.insert(goods.end(), map.logicMap[layer].blocks.begin(), map.logicMap[layer].blocks.end());
    return goods;
}

OrderedMap<int, int> LevelCheckUtils::CalculateBlockWidthCount(const std::vector<LogicBlock> &goods)
{
    OrderedMap<int, int> counts;
    for(const LogicBlock &block : goods)
        ++counts[int(block.ract.width)];
    return counts;
}

// The outer key is the width, the inner one the group id. Goods without a group are left out, so a
// width without groups has no entry.
OrderedMap<int, OrderedMap<int, int>> LevelCheckUtils::CalculateFixedWidthCount(const std::vector<LogicBlock> &goods)
{
    OrderedMap<int, OrderedMap<int, int>> counts;
    for(const LogicBlock &block : goods)
        if(block.fixedGroupId)
            ++counts[int(block.ract.width)][block.fixedGroupId];
    return counts;
}

std::vector<LevelFinding> LevelCheckUtils::CheckLayout(const EditLevelInfo &level) { return LayoutCheck(level).list; }

std::vector<LevelFinding> LevelCheckUtils::Check(const MapData &map)
{
    // Without a layer of goods, an empty record is checked.
    std::vector<LevelFinding> findings = CheckLayout(LevelConverter::ConvertToLevelInfo(map).value_or(EditLevelInfo()));
    const std::vector<LevelFinding> more = FileCheck(map).list;
    findings.insert(findings.end(), more.begin(), more.end());
    return findings;
}

// Both lists are complete before the loop starts. The first unplayable finding is thrown, in the
// order layout, file, models; findings of other weights are passed over.
void LevelCheckUtils::RequirePlayable(const MapData &map, const GameInfo &levelInfo, const DealingRules &rules)
{
    for(const auto &findings : {Check(map), ModelCheck(map, levelInfo, rules).list})
        for(const auto &[rule, text] : findings)
            if(rule->weight == Weight::Unplayable)
                throw std::runtime_error(Format("level file {0}: {1}: {2}", levelInfo.mapDataIndex, rule->name, text));
}
