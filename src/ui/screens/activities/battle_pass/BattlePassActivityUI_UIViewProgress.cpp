// The pass screen's animation from the state that was shown last to the present one.
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemBottomReachedCom.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemCom.h"
#include "ui/screens/activities/battle_pass/BattlePassActivityUI_UIView.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/common/AnimationController.h"

using namespace GuiActivityBattlePass;

static constexpr float stepTime = 0.5f; // seconds for the bar to fill, the trail to fly, the vault to count up
static constexpr float rowTime = 0.42f; // seconds that the list takes to pass one row

Task<> BattlePassActivityUI_UIView::PlayOpening()
{
    ServerActivityBattlePass &pass = BattlePass();
    const bool firstVisit = !pass.Data().BattlePassTipPropted;
    if(IsStateChanged())
    {
        if(!firstVisit)
            co_await ProgressChange();
        InitUI();
    }
    if(pass.IsReachFinal() && !pass.Data().IsNotFirstTimeReachFinal)
        pass.UpdateIsNotFirstTimeReachFinal(true);
    if(pass.IsAllFinish() && !pass.Data().IsNotFirstTimeFinish)
        pass.UpdateIsNotFirstTimeFinish(true);
    if(firstVisit)
    {
        co_await GuideStart();
        pass.UpdateTipPropted(true);
    }
}

bool BattlePassActivityUI_UIView::IsStateChanged() const
{
    const auto &season = BattlePass().Data();
    return season.CurrentChestID != TempChestID || season.CurrentProgress != TempProgress || season.CurTotalCoinCnt != TempTotalCoinCnt;
}

Task<> BattlePassActivityUI_UIView::ProgressChange()
{
    const gui::InputLock lock;
    const ServerActivityBattlePass &pass = BattlePass();
    co_await Until([this] { return !ui().m_Open.Playing(); });
    co_await AnimateLevels();
    if(!pass.IsReachFinal())
        co_await FillBar(pass.Data().CurrentProgress);
    if(TempChestID < pass.Data().CurrentChestID)
        co_await AnimateRows();
    co_await AnimateVault();
    if(pass.IsReachFinal() && !pass.IsAllFinish())
        co_await FillBar(pass.Data().CurrentProgress);
}

Task<> BattlePassActivityUI_UIView::FillBar(int keys)
{
    dataProgressBar().TweenValue(float(keys), stepTime);
    co_await Seconds(stepTime);
    co_await NextFrame(); // the tween writes its last value after the routines of its frame
}

void BattlePassActivityUI_UIView::BurstAtJewel()
{
    const Vec2 jewel = dataProgressBar().m_JewlCom.Center();
    for(const Vec2 offset : {Vec2{-40, 25}, Vec2{40, 25}, Vec2{0, -45}})
        GameEntry::AnimationController().sky.Burst("CoinFX", jewel + offset);
    GameEntry::SoundComponent().PlaySound(SoundType::get_star);
}

Task<> BattlePassActivityUI_UIView::AnimateLevels()
{
    for(int level = TempChestID; level < BattlePass().Data().CurrentChestID; ++level)
    {
        co_await FillBar(BattlePass().GetMaxCntByID(level));
        ShowLevelOnBar(level + 1, 0);
        dataProgressBar().m_ani_LevelAchieve.Play();
        BurstAtJewel();
    }
}

// The highlight leaves the old row, the list rolls on while each passed row becomes claimable, and the highlight enters the new row. Rows
// that are out of view are skipped.
Task<> BattlePassActivityUI_UIView::AnimateRows()
{
    gui::List &list = ui().m_List_BattlePass;
    if(UI_BattlePassRowLight *light = LightOf(litLevel))
    {
        co_await light->m_Ef_Leave.Played();
        light->m_Ef_Enter.Play();
        light->m_Ef_Enter.Stop(); // the row goes back to the pool with its highlight whole
    }
    litLevel = -1;
    list.Refresh();

    while(TempChestID < BattlePass().Data().CurrentChestID)
    {
        if(auto *row = dynamic_cast<UI_BattlePassListItemCom *>(RowOf(TempChestID)))
            row->m_PB_MiddleReal.m_Ef_Fill.Play();
        list.SetOffset({0, GetMidPosYByChestID(TempChestID + 1)}, rowTime);
        co_await Seconds(rowTime);
        TempChestID = std::min(TempChestID + 1, BattlePass().Data().CurrentChestID);
        list.Refresh();
    }

    litLevel = TempChestID;
    list.Refresh();
    if(UI_BattlePassRowLight *light = LightOf(litLevel))
        co_await light->m_Ef_Enter.Played();
}

Task<> BattlePassActivityUI_UIView::AnimateVault()
{
    const ServerActivityBattlePass &pass = BattlePass();
    while(TempTotalCoinCnt < pass.Data().CurTotalCoinCnt)
    {
        co_await FillBar(pass.GetMaxCntByID(TempChestID));
        TempTotalCoinCnt = std::min(TempTotalCoinCnt + std::max(pass.AddCoinPerLevel(), 1), pass.Data().CurTotalCoinCnt);
        dataProgressBar().m_ani_CoinAchieve.Play();
        BurstAtJewel();
        co_await InitBattlePassParticleSystem();
        ShowLevelOnBar(TempChestID, 0);
    }
}

// A trail of coins flies from the jewel into the vault, if the vault is in view.
Task<> BattlePassActivityUI_UIView::InitBattlePassParticleSystem()
{
    auto *row = dynamic_cast<UI_BattlePassListItemBottomReachedCom *>(RowOf(TempChestID));
    if(!row)
        co_return;
    const Weak<UI_BattlePassFinalRewardReached> vault = row->m_com_FinalReward;
    gui::Graph &trail = ui().m_TrailPivot;
    const Vec2 end = ui().FromStage(vault->m_Loader_Chest.Center());
    trail.SetPosition(ui().FromStage(dataProgressBar().m_JewlCom.Center()));
    gui::PlayEffect(trail, "Trailing");
    gui::Tween flight(trail, gui::Property::Position, {.x = end.x, .y = end.y});
    co_await flight.In(stepTime).Done();

    gui::PlayEffect(trail, "Boom Stars");
    GameEntry::SoundComponent().PlaySound(SoundType::get_coins);
    if(!vault)
        co_return;
    vault->m_ani_ChestShake.Play();
    vault->m_PB_ProgressBar.TweenValue(float(TempTotalCoinCnt), stepTime);
    co_await Seconds(stepTime);
}
