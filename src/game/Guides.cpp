#include "game/Guides.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/PlayerGameData.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UIManager.h"
#include "game/GameController.h"
#include "game/Hud.h"
#include "game/props/ShelfFunctions.h"
#include "platform/AnalysisHelper.h"
#include <algorithm>
#include <map>

namespace
{
struct PropGuide
{
    int guide;
    PropType prop;
    int GameConfigData::*level;
    const char *tip;
    bool isTraced = true;
};
}

static constexpr PropGuide propGuides[] = {
    {1, PropType::Tip, &GameConfigData::TipLevel, "提示道具指引"},
    {2, PropType::Revert, &GameConfigData::RetreatLevel, "撤回道具指引"},
    {3, PropType::Refresh, &GameConfigData::RemapLevel, "重排道具指引"},
    {4, PropType::StopTime, &GameConfigData::FreezeLevel, "冻结道具指引"},
    {11, PropType::AddOneTile, &GameConfigData::AddOneZoneLevel, "局内加一格道具指引", false},
};
// Goods that behave in their own way: in levels of the main road on the one that brings them, elsewhere when they are first met.
namespace
{
struct Explanation
{
    int guide;
    int GameConfigData::*level;
    const char *tip;
    bool (*isAbout)(const Level &level, const Block &block);
};
}

static bool IsLinked(const Level &level, const Block &block)
{
    return std::ranges::count(level.functions->linkBoards, block.shelfLine) > 0;
}
static bool IsIced(const Level &level, const Block &block) { return level.board.iceBlocks.Contains(const_cast<Block *>(&block)); }
static bool IsBomb(const Level &level, const Block &block) { return level.board.bombBlocks.Contains(const_cast<Block *>(&block)); }
static bool IsLocked(const Level &level, const Block &block) { return level.functions->IsBlockLocked(block); }
static bool IsCurtained(const Level &level, const Block &block) { return level.functions->curtainShelfDic.Contains(block.shelfLine); }

static constexpr Explanation explanations[] = {
    {9, &GameConfigData::LinkBlockLevel, "粘连货架指引", IsLinked},
    {10, &GameConfigData::IceBlockLevel, "冰块指引", IsIced},
    {17, &GameConfigData::LockBoardGuideLevel, "锁货架指引", IsLocked},
    {9, nullptr, "粘连货架指引", IsLinked},
    {10, nullptr, "冰块指引", IsIced},
    {13, nullptr, "柜门指引", IsCurtained},
    {14, nullptr, "炸弹指引", IsBomb},
    {15, nullptr, "锁货架指引", IsLocked},
};
static constexpr int magnetGuide = 5, tileGuide = 12, boxGuide = 18;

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

void Guides::OnGameStart()
{
    Stop();
    isLevelGuide = false;
    if(game.GetCurentGameMode() != GameMode::normal)
        return Explain();
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    if(game.GetPlayLevelIndex() == 1)
        ShowFirstLevel();
    else
        ShowProp();
    if(!shows)
        ShowMagnetGood();
    if(!shows)
        Explain();
    if(!shows && game.GetPlayLevelIndex() == config.BoxGuideLevel && !IsGuideTypeGuideOver(boxGuide) &&
       !game.GetLevel()->board.boxs.empty())
    {
        MakeGuideTypeGuideOver(boxGuide);
        GameEntry::UIManager().OpenUI(UISortingOrder::GameplayGuideCom_UIView); // the level waits for it
    }
}

// The hand leads to three equal goods.
void Guides::ShowFirstLevel()
{
    const Level &level = *game.GetLevel();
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
        const bool useless =
            (prop == PropType::StopTime && !game.Clock().IsTimed()) || (prop == PropType::AddOneTile && level.isAddOneZonePropUsed);
        if(game.GetPlayLevelIndex() != data.GameConfigData.*from || IsGuideTypeGuideOver(guide) || data.PlayerGameData.GetProp(prop) < 1 ||
           useless)
            continue;
        if(prop == PropType::Revert) // there has to be something to undo
        {
            const Goods front = level.board.FrontGoods();
            const auto good = std::find_if(front.begin(), front.end(), [&](const Block *block) { return level.IsBlockCanClick(*block); });
            if(good == front.end())
                continue;
            level.BlockClick(**good);
        }
        MakeGuideTypeGuideOver(guide);
        if(isTraced)
            Trace(tip);
        allowedProp = prop;
        return Show({.tip = tip, .prop = prop, .isDark = true});
    }
}

void Guides::ShowMagnetGood()
{
    if(isLevelGuide || game.GetPlayLevelIndex() != GameEntry::DataManager().GameConfigData.AutoMagnetLevel ||
       IsGuideTypeGuideOver(magnetGuide))
        return;
    Level &level = *game.GetLevel();
    for(const Block *block : level.board.FrontGoods())
        if(block->blockType == BlockType::magnetBlock && level.IsBlockCanClick(*block))
        {
            MakeGuideTypeGuideOver(magnetGuide);
            Trace("局前磁铁指引");
            allowedGood = block;
            return Show({.tip = "局前磁铁指引", .place = game.PlaceOf(*block), .isDark = true});
        }
}

void Guides::Explain()
{
    const Level &level = *game.GetLevel();
    const bool isNormal = game.GetCurentGameMode() == GameMode::normal;
    Goods front = level.board.FrontGoods();
    std::ranges::sort(front, {}, [](const Block *block) { return block->ract.y; });
    for(const auto &[guide, from, tip, isAbout] : explanations)
    {
        const bool isDue = isNormal ? from && game.GetPlayLevelIndex() == GameEntry::DataManager().GameConfigData.*from
                                    : !from && game.GetCurentGameMode() != GameMode::daily;
        if(!isDue || IsGuideTypeGuideOver(guide))
            continue;
        const auto good = std::ranges::find_if(front, [&, about = isAbout](const Block *block) { return about(level, *block); });
        if(good == front.end())
            continue;
        MakeGuideTypeGuideOver(guide);
        explains = true;
        Show({.tip = tip, .place = game.PlaceOf(**good), .isDark = true});
        waiting = EndWithTap();
        return;
    }
}

// Not before there was time to see that there is something to read.
Task<> Guides::EndWithTap()
{
    co_await Seconds(0.7);
    game.GetHud().SetUiOnClick([this] { Stop(); });
}

void Guides::Show(const GuideLook &look)
{
    shows = true;
    game.GetHud().ShowGuide(look);
}

// ---- what ends one ----

void Guides::OnTake(const Block &block)
{
    if(HoldsClock())
    {
        isLevelGuide = true;
        Stop();
    }
    else if(game.GetPlayLevelIndex() == 1 && game.GetCurentGameMode() == GameMode::normal && !isLevelGuide)
        ShowFirstLevel();
    else if(!shows && block.blockType == BlockType::normalBlock) // it may have uncovered one
        ShowMagnetGood();
}

void Guides::OnGoodEliminate()
{
    if(game.GetPlayLevelIndex() != 1 || game.GetCurentGameMode() != GameMode::normal || isLevelGuide)
        return;
    isLevelGuide = true;
    Trace("新手游戏指引");
    Show({.tip = "消除块指引"});
    waiting = EndWithTap();
}

void Guides::OnPropUsed()
{
    if(game.GetLevel()->isAddOneZonePropUsed && game.GetPlayLevelIndex() == GameEntry::DataManager().GameConfigData.EliminateBarExtendLevel)
        MakeGuideTypeGuideOver(tileGuide);
    if(!HoldsClock())
        return;
    isLevelGuide = true;
    Stop();
}

void Guides::Stop()
{
    allowedGood = nullptr;
    allowedProp.reset();
    explains = false;
    waiting.Cancel();
    if(!std::exchange(shows, false))
        return;
    game.GetHud().SetUiOnClick({});
    game.GetHud().HideGuide();
}
