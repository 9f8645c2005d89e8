/*
 * Builds the tutorial lessons and decides which are due. Curriculum::DueAt picks a list by game
 * mode and moment; each entry holds a function that makes its lesson only when Guides is about to
 * begin it, since making one can take goods, rearrange them or open a window. An empty lesson
 * means that there is nothing to show now. The steps keep references to the game and pointers to
 * goods or shelves, and compute their looks from the current state whenever they are asked.
 */
#include "game/guides/Lessons.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "engine/base/Text.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/view/LevelScene.h"
#include "game/view/RunningLevel.h"
#include <algorithm>

using enum GuideTimeType;
using Tap = GuideStep::Tap;
using Hold = GuideStep::Hold;

template <class Key, class Value> static std::vector<Key> Keys(const OrderedMap<Key, Value> &map)
{
    std::vector<Key> keys;
    for(const auto &[key, value] : map)
        keys.push_back(key);
    return keys;
}

// The goods that are visible and can be taken.
static Goods InReach(const Level &level)
{
    Goods goods = level.board.FrontGoods();
    std::erase_if(goods,
                  [&](const Block *good) { return good->Row() >= level.board.GetClickedHeightByMapSize() || !level.CanLift(*good); });
    return goods;
}

static Rect TrayPlaces(const RunningLevel &game, int count)
{
    // SlotPlace gives the middle of a place, so the rectangle starts half a pitch before it. With
    // places at x 100 and 160, y 50 and a count of 3, the pitch is 60 and the result is {70, 20,
    // 180, 60}.
    const Vec2 first = game.picture->SlotPlace(0);
    const float pitch = game.picture->SlotPlace(1).x - first.x;
    return {first.x - pitch / 2, first.y - pitch / 2, pitch * float(count), pitch};
}

// ---- the very first level ----

// A good of the kind that is most frequent in the tray, or null if the tray is empty.
static const Block *NextOfTheTriple(const Level &level)
{
    const Goods &tray = level.tray.bottomBlocks;
    // Each good is rated by how many of its kind lie in the tray, and the first of the highest
    // wins: kinds A, B, B give B.
    const auto most =
        std::ranges::max_element(tray, {}, [&](Block *good) { return std::ranges::count(tray, good->blockId, &Block::blockId); });
    return most == tray.end() ? nullptr : level.board.GetBlockById((*most)->blockId);
}

static Lesson FirstLevel(RunningLevel &game)
{
    const Level &level = *game.level;
    // The count of goods is stored when the lesson is made. As long as it is unchanged, nothing
    // has been taken and the hand points at the first front good; after that it follows the tray.
    const auto lead = [&game, &level, all = level.board.Count()] {
        const Block *next = level.board.Count() == all ? level.board.FrontGoods().front() : NextOfTheTriple(level);
        return GuideLook{
            .tip = "第一关进入指引", .good = next ? std::optional(game.picture->ScreenPlace(*next)) : std::nullopt, .isDark = false};
    };
    const auto praise = [] { return GuideLook{.tip = "消除块指引", .isDark = false}; };
    return {.steps = {{.look = lead, .until = OnGoodEliminate, .hold = Hold::Nothing},
                      {.look = praise, .until = OnFirstLevelGuideOver, .tap = Tap::WhenTyped, .hold = Hold::Nothing}}};
}

// ---- props and boosters ----

// Makes sure that the prop has an effect now. Otherwise the guide would wait for it forever.
static bool MakeUsable(RunningLevel &game, PropType prop)
{
    Level &level = *game.level;
    switch(prop)
    {
    case PropType::Revert:
        // With an empty tray there is nothing to take back, so a random ordinary good is taken for
        // the player. Goods of boosters are left out, so that this does not use one up.
        if(Goods goods = InReach(level); level.tray.GetBottomBlockNum() == 0)
        {
            std::erase_if(goods, [](const Block *good) { return good->blockType != BlockType::normalBlock; });
            if(!goods.empty())
                level.BlockClick(*game.random.Pick(goods));
        }
        // Asked only now, so that the answer includes the good that was just taken.
        return level.IsRevertUsable();
    case PropType::StopTime:
        return game.clock.IsTimed() && !game.clock.IsFrozen();
    case PropType::AddOneTile:
        return !level.isAddOneZonePropUsed && game.entry.expandEliminateBarPropState == 0;
    default:
        return true;
    }
}

static Lesson Prop(RunningLevel &game, PropType prop, const char *tip)
{
    // The stock is checked first because MakeUsable can take a good, which must not happen if the
    // guide cannot be shown.
    if(GameEntry::DataManager().PlayerGameData.GetProp(prop) < 1 || !MakeUsable(game, prop))
        return {};
    // The look is called long after this function has returned, so tip and prop are copied and
    // only the game is held by reference.
    const auto look = [=, &game] {
        GuideLook shown{.tip = tip, .prop = prop};
        if(prop == PropType::Revert) // what would go back
            shown.area = TrayPlaces(game, game.level->tray.GetBottomBlockNum());
        return shown;
    };
    return {.steps = {{.look = look, .until = OnPropUsed}}, .traced = prop == PropType::AddOneTile ? "" : tip};
}

// Offers more of a prop for watching a video. Whoever can pay gets none: the button would take the coins.
static Lesson WatchAD()
{
    const DataManager &data = GameEntry::DataManager();
    // The first prop that is used up and too expensive wins. With 50 coins, a price of 60 and no
    // stock it is offered; with 60 coins it is not.
    for(const PropType prop : {PropType::Tip, PropType::Revert, PropType::Refresh})
        if(data.PlayerGameData.GetProp(prop) == 0 && data.PlayerGameData.GoldCnt < data.GameConfigData.GetPropCost(prop) &&
           data.RegionData.IsInADRegion())
            return {.steps = {{.look = [prop] { return GuideLook{.tip = "看广告加道具指引", .prop = prop}; },
                               .until = OnWatchAD,
                               .tap = Tap::AtOnce}},
                    .countsAtItsEnd = true};
    return {};
}

// Brings a booster's good to the front of its box, in case a shuffle has moved it behind others.
static void UncoverInBox(Level &level, BlockType type)
{
    if(std::ranges::count(InReach(level), type, &Block::blockType))
        return;
    // Only one good is moved, the first found, because the guide needs just one to point at.
    for(const Goods &box : level.board.boxBlocks)
        if(const auto good = std::ranges::find(box, type, &Block::blockType); good != box.end())
            return level.BringToBoxHead(**good);
}

static Lesson BoosterGood(RunningLevel &game, BlockType type, const char *tip)
{
    Level &level = *game.level;
    UncoverInBox(level, type);
    // The chosen good is the only one that can be taken during this step. isOver also ends the
    // step once the good can no longer be lifted for another reason, or the player would wait for
    // a tap that cannot come.
    for(Block *good : InReach(level))
        if(good->blockType == type && level.IsBlockCanClick(*good))
            return {.steps = {{.look = [&game, good, tip] { return GuideLook{.tip = tip, .good = game.picture->ScreenPlace(*good)}; },
                               .until = OnNotNormalBlockClick,
                               .isOver = [&level, good] { return !level.CanLift(*good); },
                               .good = good}},
                    .traced = tip};
    return {};
}

// ---- the belt and the tray ----

// Two goods of a collect target go to the tray and the belt brings the third, so the player sees how it is counted.
static Lesson Conveyor(RunningLevel &game)
{
    Level &level = *game.level;
    const std::vector<int> wishes = Keys(level.conveyorTargets);
    const auto wish = std::ranges::find_if(wishes, [&](int id) { // magnets of a win streak may already have reduced the targets
        return level.conveyorTargets.Find(id)->logicNum > 0 && level.board.GetBlockById(id);
    });
    if(!level.belt || wish == wishes.end())
        return {};
    // Changes the level, so it comes after the checks that can still give up the lesson.
    Block &third = level.PrepareTripleOnBelt(*wish);
    const auto rides = [&level, &third] { return level.belt->Holds(third); };
    const auto band = [&game] {
        // x and width stay zero because a band reaches from edge to edge. With a bottom of 20 and
        // a top of 300, its height is 280.
        const float bottom = TrayPlaces(game, 1).y, top = game.picture->GetBottomPosition(true).y;
        return Rect{0, bottom, 0, top - bottom};
    };
    const auto announce = [band] { return GuideLook{.tip = "传送带指引1", .band = band()}; };
    const auto point = [&game, &third, band, rides] {
        return GuideLook{
            .tip = "传送带指引1-1", .good = rides() ? std::optional(game.picture->ScreenPlace(third)) : std::nullopt, .band = band()};
    };
    const auto count = [] { return GuideLook{.tip = "传送带指引2", .showsTargets = true}; };
    // A window that becomes narrower moves the good to the right, perhaps out of sight.
    const auto hasPassed = [&level, &third, rides] { return rides() && level.belt->HasPassed(third, level.BeltClock()); };
    // Ends the announcement when the third good is level with the second tray place, where the
    // hand can point at it, or when it has already passed. Whether it still rides is tested first,
    // as the belt is asked only about a good that it holds.
    const auto hasArrived = [&game, &third, rides, hasPassed] {
        return hasPassed() || (rides() && game.picture->ScreenPlace(third).x >= game.picture->SlotPlace(1).x);
    };
    // Also true if a magnet has taken the other two.
    const auto makesNoTriple = [&level, rides, hasPassed] { return hasPassed() || (!rides() && level.tray.GetBottomBlockNum() > 0); };
    return {.steps = {{.look = announce, .isOver = hasArrived, .hold = Hold::Finger},
                      {.look = point, .until = OnGoodEliminate, .isOver = makesNoTriple, .good = &third},
                      {.look = count, .until = OnConveyorModeGuideOver, .tap = Tap::AtOnce}},
            .countsAtItsEnd = true,
            .traced = game.entry.mode == GameMode::normal || game.entry.mode == GameMode::daily ? "传送带指引" : ""};
}

// The text suffix for the look of tray locks, which differs between dungeons.
static std::string GetSuffix(const RunningLevel &game) { return "_" + ToText(game.entry.GetLookSmallType()); }

static Lesson BottomLock(RunningLevel &game)
{
    // Stored once, so the bright area keeps its size even if a lock opens while the guide is
    // shown.
    const int locked = game.level->GetUnCollectedGoodShowNum();
    if(locked < 1)
        return {};
    const auto locks = [&game, locked] { return GuideLook{.tip = "下方锁指引1" + GetSuffix(game), .area = TrayPlaces(game, locked)}; };
    const auto keys = [&game] { return GuideLook{.tip = "下方锁指引2" + GetSuffix(game), .showsTargets = true}; };
    // A tap sends the moment in until, so tapping ends the first step as OnGoodEliminate although
    // no goods have vanished.
    return {.steps = {{.look = locks, .until = OnGoodEliminate, .tap = Tap::AtOnce},
                      {.look = keys, .until = OnBottomLockModeGuideOver, .tap = Tap::WhenTyped}},
            .countsAtItsEnd = true};
}

// ---- new things on the board: shows the lowest visible one ----

static Lesson Shelf(RunningLevel &game, const std::vector<ShelfLine *> &shelves, const char *tip, GuideTimeType over, Tap tap)
{
    const auto lowest = std::ranges::min_element(shelves, {}, &ShelfLine::y);
    // If even the lowest shelf is above the visible rows, all the others are too.
    if(lowest == shelves.end() || (*lowest)->y >= game.level->board.GetClickedHeightByMapSize())
        return {};
    const auto look = [&game, line = *lowest, tip] {
        return GuideLook{.tip = tip, .area = game.picture->ScreenArea({float(line->x), float(line->y), float(line->width), 8})};
    };
    return {.steps = {{.look = look, .until = over, .tap = tap}}};
}

// Prefers a good of the front layer, because the others are dimmed.
static Lesson Covered(RunningLevel &game, const Goods &goods, const char *tip, GuideTimeType over, Tap tap)
{
    const Board &board = game.level->board;
    const Goods front = board.FrontGoods();
    // The tuple is compared from left to right and false comes before true: visible rows first,
    // then the front layer, then the lowest row. With 10 visible rows, a front good in row 4 beats
    // a covered one in row 1, and both beat a front good in row 12.
    const auto best = std::ranges::min_element(goods, {}, [&](Block *good) {
        return std::tuple(good->Row() >= board.GetClickedHeightByMapSize(), std::ranges::count(front, good) == 0, good->Row());
    });
    if(best == goods.end() || (*best)->Row() >= board.GetClickedHeightByMapSize())
        return {};
    const auto look = [&game, good = *best, tip] { return GuideLook{.tip = tip, .area = game.picture->ScreenArea(Goods{good})}; };
    return {.steps = {{.look = look, .until = over, .tap = tap}}};
}

static Lesson Box(const Level &level)
{
    if(level.board.boxs.empty())
        return {};
    // The window does the explaining and the look stays empty. The step ends when the window is
    // gone, whoever closes it; Guides::Stop closes it if the lesson is cut short.
    GameEntry::UIManager().OpenUI(UISortingOrder::GameplayGuideCom_UIView);
    const auto isClosed = [] { return !GameEntry::UIManager().GetShowingUI(UISortingOrder::GameplayGuideCom_UIView); };
    return {.steps = {{.look = [] { return GuideLook{.isDark = false}; }, .until = OnBoxGuideOver, .isOver = isClosed}}};
}

// ---- the guides that are due ----

int Curriculum::LevelIndex(const RunningLevel &game)
{
    return game.entry.mode == GameMode::normal ? game.entry.id : GameEntry::DataManager().LevelData.levelIndex;
}

// In dungeons and instances, things are explained when they first appear.
static std::vector<Curriculum::Entry> Adventure(RunningLevel &game)
{
    const Board &board = game.level->board;
    const ShelfFunctions &shelves = *game.level->functions;
    constexpr Tap tap = Tap::WhenTyped;
    // The order is the priority, as Guides begins the first guide that is new and has something to
    // show. These functions run after this one has returned, so they may capture references to the
    // level's objects but no local values.
    return {
        {Guide::Conveyor, [&] { return Conveyor(game); }},
        {Guide::BottomLock, [&] { return BottomLock(game); }},
        {Guide::LinkBoard, [&] { return Shelf(game, shelves.linkBoards, "粘连货架指引", OnLinkBoardGuideOver, tap); }},
        {Guide::IceBlock, [&] { return Covered(game, Keys(board.iceBlocks), "冰块指引", OnIceBlockGuideOver, tap); }},
        {Guide::Curtain, [&] { return Shelf(game, Keys(shelves.curtainShelfDic), "柜门指引", OnCurtainBoardGuideOver, tap); }},
        {Guide::Bomb, [&] { return Covered(game, Keys(board.bombBlocks), "炸弹指引", OnBombBlockGuideOver, tap); }},
        {Guide::LockBoard, [&] { return Shelf(game, Keys(shelves.lockBoards), "锁货架指引", OnLockBoardGuideOver, tap); }},
    };
}

// On the main road, each guide belongs to a level.
static std::vector<Curriculum::Entry> MainRoad(GuideTimeType moment, RunningLevel &game)
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    const Level &level = *game.level;
    const ShelfFunctions &shelves = *level.functions;
    const int index = Curriculum::LevelIndex(game);
    std::vector<Curriculum::Entry> due;
    // Several guides can share a level number. All of them are added, and the earlier call below
    // has priority.
    const auto on = [&](int its, Guide guide, std::function<Lesson()> make) {
        if(index == its)
            due.push_back({guide, std::move(make)});
    };

    // This moment comes again after each good taken, so it offers only the boosters' guides, whose
    // goods may come into sight late.
    if(moment == OnNotNormalBlockGuide)
    {
        on(config.AutoMagnetLevel, Guide::AutoMagnet, [&] { return BoosterGood(game, BlockType::magnetBlock, "局前磁铁指引"); });
        on(config.AutoAddTimeLevel, Guide::AutoAddTime, [&] { return BoosterGood(game, BlockType::timeBlock, "局前加时指引"); });
        return due;
    }
    // The mode is checked because the index of other modes comes from LevelData and could also be
    // 1. Guide::None leaves the level unreserved, so another guide can still follow.
    if(game.entry.mode == GameMode::normal)
        on(1, Guide::None, [&] { return FirstLevel(game); });
    on(config.TipLevel, Guide::Tip, [&] { return Prop(game, PropType::Tip, "提示道具指引"); });
    on(config.RetreatLevel, Guide::Retreat, [&] { return Prop(game, PropType::Revert, "撤回道具指引"); });
    on(config.RemapLevel, Guide::Remap, [&] { return Prop(game, PropType::Refresh, "重排道具指引"); });
    on(config.FreezeLevel, Guide::FreezeTime, [&] { return Prop(game, PropType::StopTime, "冻结道具指引"); });
    on(config.AddOneZoneLevel, Guide::AddOneZone, [&] { return Prop(game, PropType::AddOneTile, "局内加一格道具指引"); });
    on(config.ConveyorLevel, Guide::Conveyor, [&] { return Conveyor(game); });
    on(config.LinkBlockLevel, Guide::LinkBoard,
       [&] { return Shelf(game, shelves.linkBoards, "粘连货架指引", OnLinkBoardGuideOver, Tap::AtOnce); });
    on(config.IceBlockLevel, Guide::IceBlock,
       [&] { return Covered(game, Keys(level.board.iceBlocks), "冰块指引", OnIceBlockGuideOver, Tap::AtOnce); });
    on(config.LockBoardGuideLevel, Guide::LockBoardNormal,
       [&] { return Shelf(game, Keys(shelves.lockBoards), "锁货架指引", OnLockBoardNormalGuideOver, Tap::WhenTyped); });
    on(config.BoxGuideLevel, Guide::Box, [&] { return Box(level); });
    // Added last, so it gets its turn only if no guide before it begins. The first level with it
    // is 16.
    if(index > 15)
        due.push_back({Guide::WatchAD, WatchAD});
    return due;
}

std::vector<Curriculum::Entry> Curriculum::DueAt(GuideTimeType moment, RunningLevel &game)
{
    // Other moments return an empty list: they can end a step but begin no lesson.
    if(game.entry.mode == GameMode::dungeon || game.entry.mode == GameMode::instance)
        return moment == OnGameStart ? Adventure(game) : std::vector<Entry>();
    return moment == OnGameStart || moment == OnNotNormalBlockGuide ? MainRoad(moment, game) : std::vector<Entry>();
}
