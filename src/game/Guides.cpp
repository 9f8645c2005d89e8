#include "game/Guides.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/PlayerGameData.h"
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
        return;
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    if(game.GetPlayLevelIndex() == 1)
        ShowFirstLevel();
    else
        ShowProp();
    if(!shows)
        ShowMagnetGood();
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
    game.GetHud().SetUiOnClick([this] { Stop(); });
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
    if(!std::exchange(shows, false))
        return;
    game.GetHud().SetUiOnClick({});
    game.GetHud().HideGuide();
}
