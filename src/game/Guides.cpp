/*
 * Picks at most one guide when a level starts, shows it through the Hud's GuideDisplay, and takes
 * it down when the player has done what was asked. Fixed tables tie a guide's number to its words,
 * the config field with its level, and a prop, a good or a finder for the goods to point at.
 * OnGameStart tries the candidates in order of priority, and most of them give way once `shows` is
 * set. From there OnTake, OnPropUsed and the tap that Step handles move the guide on or end it.
 * `holds`, `allowedGood` and `allowedProp` are what the header's queries answer from, so they have
 * to change together with the picture.
 */
#include "game/Guides.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/LevelData.h"
#include "data/PlayerGameData.h"
#include "data/RegionData.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "game/Hud.h"
#include "platform/AnalysisHelper.h"
#include <algorithm>
#include <map>

namespace
{
struct PropGuide
{
    int guide;
    PropType prop;
    // A pointer to the config field, not a number: the table can be constexpr while the level is
    // read from the loaded config each time.
    int GameConfigData::*level;
    const char *tip;
    bool isTraced = true;
};

struct SpecialGood
{
    int guide;
    BlockType type;
    int GameConfigData::*level;
    const char *tip;
};

struct Mechanic
{
    int guide;
    const char *tip;
    // Has to be tested before it is used with `.*`, since three rows leave it null.
    int GameConfigData::*level; // nothing: it stands in no level of the long road
    // Gives the goods to frame, or none when the level has nothing of the kind, which makes
    // ShowMechanic pass on to the next row.
    Goods (*find)(const Level &);
};
}

// ---- where each stands: the lowest one ----

static Goods Lowest(const Level &level, const std::function<bool(Block &)> &is)
{
    // Only goods at the front count, since the guide has to point at something visible. Of two at
    // the same height the first one stays, because the comparison is strict. The result is a list
    // of one or none, so that it fits Mechanic::find.
    const Goods front = level.board.FrontGoods();
    Block *lowest = nullptr;
    for(Block *block : front)
        if(is(*block) && (!lowest || block->ract.y < lowest->ract.y))
            lowest = block;
    return lowest ? Goods{lowest} : Goods();
}

// All that is seen on the lowest of these shelves
static Goods GoodsOf(const Level &level, const std::vector<ShelfLine *> &lines)
{
    Goods goods;
    // Compares the shelves by their y. An empty list gives end(), which must not be dereferenced,
    // and the result is then empty too.
    const auto lowest = std::ranges::min_element(lines, {}, [](const ShelfLine *line) { return line->y; });
    if(lowest != lines.end())
        std::ranges::copy_if(level.board.FrontGoods(), std::back_inserter(goods),
                             [&](Block *block) { return block->shelfLine == *lowest; });
    return goods;
}

template <class Value> static std::vector<ShelfLine *> Keys(const OrderedMap<ShelfLine *, Value> &shelves)
{
    std::vector<ShelfLine *> lines;
    for(const auto &[line, value] : shelves)
        lines.push_back(line);
    return lines;
}

static Goods Tied(const Level &level) { return GoodsOf(level, level.functions->linkBoards); }
static Goods Curtained(const Level &level) { return GoodsOf(level, Keys(level.functions->curtainShelfDic)); }
static Goods Locked(const Level &level) { return GoodsOf(level, Keys(level.functions->lockBoards)); }
static Goods Iced(const Level &level)
{
    return Lowest(level, [&](Block &block) { return level.board.iceBlocks.Contains(&block); });
}
static Goods Bombs(const Level &level)
{
    return Lowest(level, [&](Block &block) { return level.board.bombBlocks.Contains(&block); });
}

static constexpr PropGuide propGuides[] = {
    {1, PropType::Tip, &GameConfigData::TipLevel, "提示道具指引"},
    {2, PropType::Revert, &GameConfigData::RetreatLevel, "撤回道具指引"},
    {3, PropType::Refresh, &GameConfigData::RemapLevel, "重排道具指引"},
    {4, PropType::StopTime, &GameConfigData::FreezeLevel, "冻结道具指引"},
    {11, PropType::AddOneTile, &GameConfigData::AddOneZoneLevel, "局内加一格道具指引", false},
};
static constexpr SpecialGood specialGoods[] = {
    {5, BlockType::magnetBlock, &GameConfigData::AutoMagnetLevel, "局前磁铁指引"},
    {6, BlockType::timeBlock, &GameConfigData::AutoAddTimeLevel, "局前加时指引"},
};
static constexpr int roadLockGuide = 17;
// Guides 15 and 17 share words and finder but have a setting each, so seeing locked shelves in a
// dungeon or an instance does not use up the guide of the road.
static constexpr Mechanic mechanics[] = {
    {9, "粘连货架指引", &GameConfigData::LinkBlockLevel, Tied},
    {10, "冰块指引", &GameConfigData::IceBlockLevel, Iced},
    {13, "柜门指引", nullptr, Curtained},
    {14, "炸弹指引", nullptr, Bombs},
    {15, "锁货架指引", nullptr, Locked},
    {roadLockGuide, "锁货架指引", &GameConfigData::LockBoardGuideLevel, Locked},
};
static constexpr int beltGuide = 7, trayLockGuide = 8, tileGuide = 12, videoGuide = 16, boxGuide = 18;

// Guides count from 1 and the settings from 0, so guide 18 reads entry 17. There is no range check
// here: a number from outside goes through the two functions below, which have one.
static const PlayerSetting<bool> &Setting(int guide) { return PlayerSettingEnum::isPropGuide[guide - 1]; }

bool Guides::IsGuideTypeGuideOver(int guide)
{
    return guide >= 1 && guide <= 18 && GameEntry::PlayerSettingComponent().ReadSetting(Setting(guide));
}

void Guides::MakeGuideTypeGuideOver(int guide)
{
    if(guide >= 1 && guide <= 18)
        GameEntry::PlayerSettingComponent().SaveSetting(Setting(guide), true);
}

void Guides::Trace(const char *tip) const
{
    const PlayerGameData &wallet = GameEntry::DataManager().PlayerGameData;
    AnalysisHelper::TraceEventWithData("click_guide", {{"click_type", tip},
                                                       {"frozen_amount", wallet.StopTimeCnt},
                                                       {"hint_amount", wallet.TipCnt},
                                                       {"withdraw_amount", wallet.RevertCnt},
                                                       {"mess_amount", wallet.RefreshCnt}});
}

// ---- what begins one ----

int Guides::LevelIndex() const
{
    // Off the normal road the level being played is not the player's place on it, so the saved
    // progress is compared with the config instead.
    return game.GetCurentGameMode() == GameMode::normal ? game.GetPlayLevelIndex() : GameEntry::DataManager().LevelData.levelIndex;
}

void Guides::OnGameStart()
{
    // Clears what the level before may have left, a pending tap included, before the new level's
    // guides look at `shows`.
    Stop();
    isLevelGuide = false;
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    const GameMode mode = game.GetCurentGameMode();
    const bool isAdventure = mode == GameMode::dungeon || mode == GameMode::instance;
    if(isAdventure)
    {
        // The order is the priority: a belt guide that starts here keeps the tray locks and the
        // mechanics from showing over it.
        ShowBelt();
        ShowTrayLocks();
        return ShowMechanic(true);
    }
    if(mode == GameMode::normal && LevelIndex() == 1)
        ShowFirstLevel();
    else
        ShowProp();
    if(LevelIndex() == config.ConveyorLevel)
        ShowBelt();
    ShowMechanic(false);
    ShowSpecialGood();
    // The window does not set `shows`; its setting is saved before it opens, so it comes once even
    // if it is left early.
    if(!shows && LevelIndex() == config.BoxGuideLevel && !IsGuideTypeGuideOver(boxGuide) && !game.GetLevel()->board.boxs.empty())
    {
        MakeGuideTypeGuideOver(boxGuide);
        GameEntry::UIManager().OpenUI(UISortingOrder::GameplayGuideCom_UIView); // the level waits for it
    }
    else
        ShowVideo();
}

// The hand leads to three equal goods.
void Guides::ShowFirstLevel()
{
    const Level &level = *game.GetLevel();
    // Counts the tray by blockId, and the front good with the highest count wins. With two of id 4
    // and one of id 7 in the tray, a front good of id 4 is chosen. With an empty tray all counts
    // are 0 and the first front good is taken. `holds` stays false, so the player may take another
    // one, and OnTake then points anew.
    std::map<int, int> held;
    for(const Block *block : level.tray.bottomBlocks)
        ++held[block->blockId];
    const Goods front = level.board.FrontGoods();
    const auto best =
        std::max_element(front.begin(), front.end(), [&](const Block *a, const Block *b) { return held[a->blockId] < held[b->blockId]; });
    if(best == front.end())
        return Stop();
    Show({.tip = "第一关进入指引", .place = game.PlaceOf(**best)});
}

void Guides::ShowProp()
{
    const DataManager &data = GameEntry::DataManager();
    Level &level = *game.GetLevel();
    for(const auto &[guide, prop, from, tip, isTraced] : propGuides)
    {
        // Asking for a prop that can do nothing would hold the level for a tap without effect:
        // stopping time needs a timed level, and the extra place can be added only while it has
        // not been used.
        const bool useless =
            (prop == PropType::StopTime && !game.Clock().IsTimed()) || (prop == PropType::AddOneTile && level.isAddOneZonePropUsed);
        if(LevelIndex() != data.GameConfigData.*from || IsGuideTypeGuideOver(guide) || data.PlayerGameData.GetProp(prop) < 1 || useless)
            continue;
        if(prop == PropType::Revert) // there has to be something to undo
        {
            const Goods front = level.board.FrontGoods();
            const auto good = std::find_if(front.begin(), front.end(), [&](const Block *block) { return level.IsBlockCanClick(*block); });
            if(good == front.end())
                continue;
            level.BlockClick(**good);
        }
        // Saved when it is shown, not when the prop is used, so leaving the level halfway does not
        // bring it back.
        MakeGuideTypeGuideOver(guide);
        if(isTraced)
            Trace(tip);
        // From here Allows refuses the goods and the other props, until OnPropUsed finishes the
        // guide.
        holds = true;
        allowedProp = prop;
        return Show({.tip = tip, .prop = prop, .isDark = true});
    }
}

// A third good of a kind comes on the belt, and the player takes it.
void Guides::ShowBelt()
{
    Level &level = *game.GetLevel();
    if(shows || IsGuideTypeGuideOver(beltGuide) || !level.belt || level.conveyorTargets.Empty())
        return;
    level.PrepareTripleOnBelt((*level.conveyorTargets.begin()).first);
    // With both flags set no good can be taken, but HoldsClock stays false and HurriesBelt is
    // true, so that the belt can bring the good. The setting is saved only after the last step in
    // OnTake.
    holds = waitsForBelt = true;
    Show({.tip = "传送带指引1"});
}

void Guides::ShowTrayLocks()
{
    const int locked = game.GetLevel()->GetUnCollectedGoodShowNum();
    if(shows || IsGuideTypeGuideOver(trayLockGuide) || !game.GetLevel()->IsBottomLockMode() || locked < 1)
        return;
    const Vec2 first = game.PlaceOfSlot(0);
    // The distance between two neighbouring slots serves as the size of one. With slot 0 at (100,
    // 50), slot 1 at x 140 and three locked, the area starts at (80, 30) and is 120 wide and 40
    // high.
    const float pitch = game.PlaceOfSlot(1).x - first.x;
    const Rect area = {first.x - pitch / 2, first.y - pitch / 2, pitch * float(locked), pitch};
    Explain({.tip = "下方锁指引1_0", .area = area, .isDark = true}, [this] {
        Explain({.tip = "下方锁指引2_0", .isDark = true, .showsTargets = true}, [this] {
            MakeGuideTypeGuideOver(trayLockGuide);
            Finish();
        });
    });
}

void Guides::ShowMechanic(bool isAdventure)
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    for(const auto &[guide, tip, from, find] : mechanics)
    {
        // Dungeons and instances have no fixed level for a mechanic, so there the first unseen one
        // present in the level is explained. On the road a row needs a config field that names the
        // player's level; rows with null are skipped.
        const bool isNew = isAdventure ? guide != roadLockGuide : from && LevelIndex() == config.*from;
        if(shows || !isNew || IsGuideTypeGuideOver(guide))
            continue;
        const Goods goods = find(*game.GetLevel());
        if(goods.empty())
            continue;
        MakeGuideTypeGuideOver(guide);
        Explain({.tip = tip, .area = game.AreaOf(goods), .isDark = true}, [this] { Finish(); });
    }
}

// Whoever has run out of a prop gets more of it for watching a video.
void Guides::ShowVideo()
{
    const DataManager &data = GameEntry::DataManager();
    if(shows || isLevelGuide || LevelIndex() <= 15 || IsGuideTypeGuideOver(videoGuide) || !data.RegionData.IsInADRegion())
        return;
    // Only the first prop that has run out is pointed at. It is lit but not put into
    // `allowedProp`, so everything stays held and a tap anywhere ends the guide.
    for(const PropType prop : {PropType::Tip, PropType::Revert, PropType::Refresh})
        if(data.PlayerGameData.GetProp(prop) == 0)
            return Explain({.tip = "看广告加道具指引", .prop = prop, .isDark = true}, [this] {
                MakeGuideTypeGuideOver(videoGuide);
                Finish();
            });
}

void Guides::ShowSpecialGood()
{
    for(const auto &[guide, type, from, tip] : specialGoods)
    {
        if(shows || isLevelGuide || LevelIndex() != GameEntry::DataManager().GameConfigData.*from || IsGuideTypeGuideOver(guide))
            continue;
        Level &level = *game.GetLevel();
        const Goods front = level.board.FrontGoods();
        // The good must be at the front and clickable, because it becomes the only one allowed. If
        // none is found the setting stays unsaved, and OnTake can try again after a later move.
        const auto good =
            std::ranges::find_if(front, [&](Block *block) { return block->blockType == type && level.IsBlockCanClick(*block); });
        if(good == front.end())
            continue;
        MakeGuideTypeGuideOver(guide);
        Trace(tip);
        holds = true;
        allowedGood = *good;
        Show({.tip = tip, .place = game.PlaceOf(**good), .isDark = true});
    }
}

void Guides::Show(const GuideLook &look)
{
    shows = true;
    game.GetHud().GetGuideDisplay().ShowGuide(look);
}

void Guides::Explain(const GuideLook &look, std::function<void()> then)
{
    // Leaves `allowedGood` and `allowedProp` alone, so they have to be empty already for the whole
    // level to wait for the tap.
    holds = true;
    afterTap = std::move(then);
    Show(look);
    waiting = AwaitTap();
}

// Not before there was time to see that there is something to read; and the same tap takes nothing.
Task<> Guides::AwaitTap()
{
    co_await Seconds(0.7);
    // The tap only raises a flag. Step acts on it later, so `holds` is still set while this tap is
    // being handed round.
    game.GetHud().GetGuideDisplay().SetUiOnClick([this] { isTapped = true; });
}

void Guides::Step()
{
    // The callback is moved out before it runs, because it may call Explain and store the next
    // one, as the first text about the tray locks does.
    if(std::exchange(isTapped, false) && afterTap)
        std::exchange(afterTap, {})();
    if(!waitsForBelt)
        return;
    // `belt` needs no null check: ShowBelt sets `waitsForBelt` only in a level that has one.
    const Goods &belt = game.GetLevel()->belt->conveyorblocks;
    // Waits until the first good has come as far as the tray's third slot. With that slot at x
    // 300, a good at 280 keeps waiting and one at 300 is shown.
    if(belt.empty() || game.PlaceOf(*belt[0]).x < game.PlaceOfSlot(2).x)
        return;
    // Clearing this stops the hurry and makes HoldsClock true, so time stands still while the
    // player looks for the good.
    waitsForBelt = false;
    allowedGood = belt[0];
    Show({.tip = "传送带指引1-1", .place = game.PlaceOf(*belt[0]), .isDark = true});
}

// ---- what ends one ----

void Guides::OnTake(const Block &block)
{
    if(holds && game.GetLevel()->belt && block.Row() == Belt::Row)
    {
        // The good has been taken, so it may no longer count as allowed; with nothing allowed the
        // closing text holds everything until a tap.
        allowedGood = nullptr;
        Explain({.tip = "传送带指引2", .isDark = true, .showsTargets = true}, [this] {
            MakeGuideTypeGuideOver(beltGuide);
            Trace("传送带指引");
            Finish();
        });
    }
    else if(holds)
        Finish();
    else if(game.GetPlayLevelIndex() == 1 && game.GetCurentGameMode() == GameMode::normal && !isLevelGuide)
        ShowFirstLevel();
    else if(!shows && block.blockType == BlockType::normalBlock && game.GetCurentGameMode() == GameMode::normal)
        ShowSpecialGood(); // it may have uncovered one
}

void Guides::OnGoodEliminate()
{
    if(game.GetPlayLevelIndex() != 1 || game.GetCurentGameMode() != GameMode::normal || isLevelGuide)
        return;
    // Set before the text shows, so that OnTake no longer calls ShowFirstLevel, which would
    // replace it.
    isLevelGuide = true;
    Trace("新手游戏指引");
    Show({.tip = "消除块指引"});
    // Set by hand instead of through Explain, which would hold the level: here the player may go
    // on while the text is up.
    afterTap = [this] { Stop(); };
    waiting = AwaitTap();
}

void Guides::OnPropUsed(PropType prop)
{
    const DataManager &data = GameEntry::DataManager();
    if(game.GetLevel()->isAddOneZonePropUsed && game.GetPlayLevelIndex() == data.GameConfigData.EliminateBarExtendLevel)
        MakeGuideTypeGuideOver(tileGuide);
    if(holds)
        return Finish();
    // Without gold for another of the same prop, the video is offered. With 40 gold that goes for
    // Tip at 50 but not for Revert at 30. ShowVideo still checks that one of its props is down to
    // 0.
    const int price = prop == PropType::Tip ? 50 : prop == PropType::Revert ? 30 : prop == PropType::Refresh ? 20 : 0;
    if(game.GetCurentGameMode() == GameMode::normal && data.PlayerGameData.GoldCnt < price)
        ShowVideo();
}

void Guides::Finish()
{
    // Must be set here and not in Stop, which OnGameStart also uses to make way for a new guide.
    isLevelGuide = true;
    Stop();
}

void Guides::Stop()
{
    holds = waitsForBelt = isTapped = false;
    allowedProp.reset();
    allowedGood = nullptr;
    // Otherwise a wait that is still running would ask for a tap after its guide is gone.
    waiting.Cancel();
    // With nothing on show the Hud is left untouched. `afterTap` may keep an old callback, but it
    // cannot run: `isTapped` is cleared and the display is told below to forget who waited.
    if(!std::exchange(shows, false))
        return;
    game.GetHud().GetGuideDisplay().SetUiOnClick({});
    game.GetHud().GetGuideDisplay().HideGuide();
}
