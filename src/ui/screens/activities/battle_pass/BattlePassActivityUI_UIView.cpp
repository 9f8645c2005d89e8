/*
 * Draws the battle pass track and its progress bar from a copy of the state the player saw last,
 * so that the opening animation can start from there. InitUI takes that copy, marks the present
 * state as shown and fills the list, whose callbacks choose and draw a row for each index. The
 * Temp fields and litLevel hold what is drawn, while BattlePass() holds the real state; rows mix
 * the two on purpose.
 */
#include "ui/screens/activities/battle_pass/BattlePassActivityUI_UIView.h"
#include "data/tables/Activity_BPLvlInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Scheduler.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/RefreshCounters.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemAboveCom.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemBottomCom.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemBottomReachedCom.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassListItemCom.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/UIController.h"
#include <cmath>

using namespace GuiActivityBattlePass;

static const Screen<BattlePassActivityUI_UIView> screen(UISortingOrder::BattlePassActivityUI_UIView);

// ---- the frame ----

void BattlePassActivityUI_UIView::OnOpen()
{
    ui().m_ctrl_skin.Select(BattlePassSkin::Page());
    ui().m_TitleCom.SetUrl(BattlePassSkin::Current().titleUrl);
    ui().m_CloseBtn.OnClick([this] { Close(); });
    ui().m_TipBtn.OnClick([this] { OnClickTip(); });
    ui().m_Btn_Activate.OnClick([this] { OnActivateBattlePass(); });
    // Both callbacks must be in place before InitUI sets the row count, as the list makes and
    // fills its rows through them.
    ui().m_List_BattlePass.SetKinds([this](int index) { return GetListItemResource(index); });
    ui().m_List_BattlePass.SetRenderer([this](int index, gui::Component &row) { BattlePassListItemRenderer(index, row); });
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "通行证"}});
}

void BattlePassActivityUI_UIView::OnEnable()
{
    GameEntry::Event().Subscribe<UpdateBattlePassUIEventArg>(*this, &BattlePassActivityUI_UIView::InitUI);
    GameEntry::Event().Subscribe(*this, &BattlePassActivityUI_UIView::ActivityBattlePassEnd);
    gui::Stage::Current().AnyTouch().Add(this, [this](gui::Touch &) { CloseTipWindown(); });
    guideNeedClaimReward = guideNeedClickPB = guideNeedClickLocked = false;
    // Set before InitUI, because drawing the header already starts a highlight that takes its
    // phase from this time.
    highlightAniStartTime = Scheduler::Current().RealNow();
    BattlePass().PopWindow();
    SetTimeInfo();
    InitUI();
    // Comes after InitUI, since it animates away from the state just drawn.
    Run(PlayOpening());
}

void BattlePassActivityUI_UIView::OnLanguage() { ui().m_Text_BattlePassTitle.SetText(BattlePassSkin::Name()); }

// Claimed rewards do not fly home from here, so the home screen's counters catch up now.
void BattlePassActivityUI_UIView::OnDisable()
{
    // The handler captures `this` and sits on the stage, which outlasts the screen.
    gui::Stage::Current().AnyTouch().Remove(this);
    UIController::UpdateTimeUI();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    RefreshCounters();
}

void BattlePassActivityUI_UIView::SetTimeInfo() { ui().m_TimeText.SetText(TimeLeft(BattlePass().GetActivityEndTime())); }

// The pop-up queue then tells the player why the screen has closed.
void BattlePassActivityUI_UIView::ActivityBattlePassEnd(const ActivityEndEventArg &end)
{
    // The event is sent for other activities as well.
    if(end.ActivityType != ActivityType::BattlePass)
        return;
    // The tip is a screen of its own, so closing this one wouldn't take it along.
    GameEntry::UIManager().CloseUI(UISortingOrder::BattlePassTipUI_UIView);
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->StartAutoPopWindow();
    Close();
}

void BattlePassActivityUI_UIView::OnActivateBattlePass()
{
    // Owners of the premium pass get the other purchase window. The check for a showing window
    // keeps a second tap from opening it twice.
    const auto window = BattlePass().HasBuyVip() ? UISortingOrder::PurchaseCom_UIView : UISortingOrder::PurchaseBattlePassCom_UIView;
    if(BattlePass().ActivityCanShow() && !GameEntry::UIManager().GetShowingUI(window))
        GameEntry::UIManager().OpenUI(window);
}

void BattlePassActivityUI_UIView::OnClickTip()
{
    GameEntry::UIManager().OpenUI(UISortingOrder::BattlePassTipUI_UIView);
    guideNeedClickPB = false;
}

void BattlePassActivityUI_UIView::InitUI()
{
    ServerActivityBattlePass &pass = BattlePass();
    // Must be read before SyncShowingData overwrites it, or the animation would find no difference
    // to show. A second call therefore draws the state that the first one marked as shown.
    litLevel = TempChestID = pass.Data().ShowingChestID;
    TempProgress = pass.Data().ShowingProgress;
    TempTotalCoinCnt = pass.Data().ShowingTotalCoinCnt;
    pass.SyncShowingData();

    ui().m_VipActivated.Select(pass.HasBuyVip() ? "yes" : "no");
    ShowLevelOnBar(TempChestID, TempProgress);
    gui::List &list = ui().m_List_BattlePass;
    // The header, level 0 and the levels up to the final one: a final index of 30 makes 32 rows.
    list.SetCount(pass.GetFinalRewardRowIndex() + 2);
    list.SetOffset({0, GetMidPosYByChestID(TempChestID)});
}

// There are two bars, and buying premium changes which one counts, so ask again instead of keeping
// the reference.
UI_PB_BattlePass &BattlePassActivityUI_UIView::dataProgressBar() const
{
    return BattlePass().HasBuyVip() ? ui().m_PB_ProgressBarVip : ui().m_PB_ProgressBar;
}

void BattlePassActivityUI_UIView::ShowLevelOnBar(int level, int progress)
{
    const ServerActivityBattlePass &pass = BattlePass();
    // From the final row on the bar belongs to the vault, and it is complete only when the vault
    // holds its maximum of coins.
    const bool inVault = level >= pass.GetFinalRewardRowIndex(), complete = inVault && TempTotalCoinCnt >= pass.MaxVaultCoins();
    UI_PB_BattlePass &bar = dataProgressBar();
    // The maximum goes first, because a complete bar takes its value from it.
    bar.SetMaximum(float(pass.GetMaxCntByID(level)));
    bar.SetValue(complete ? bar.Maximum() : float(progress));
    bar.m_Complete.Select(complete ? "yes" : "no");
    bar.m_JewlCom.m_type.Select(complete ? "complete" : inVault ? "vault" : "level");
    bar.m_JewlCom.m_Text_Index.SetText(ToText(level));
    bar.m_JewlCom.m_txt_CoinIndex.SetText(ToText(pass.AddCoinPerLevel()));
}

// ---- the rows: list index 0 is the header, and level n has list index n + 1 ----

gui::Component *BattlePassActivityUI_UIView::RowOf(int level) const { return ui().m_List_BattlePass.RowAt(level + 1); }

// The light is found by name, so this works for each kind of level row. Null if the row is out of
// view.
UI_BattlePassRowLight *BattlePassActivityUI_UIView::LightOf(int level) const
{
    return RowOf(level) ? RowOf(level)->Find<UI_BattlePassRowLight>("BGCur") : nullptr;
}

float BattlePassActivityUI_UIView::GetScrollPanePosYByChestID(int chestId) const { return ui().m_List_BattlePass.PlaceOf(chestId + 1).y; }

// With a row at 1200 that is 100 high and a list 900 high, the offset is 1200 - 400 = 800, which
// puts the row's centre at 1250, half way down the view.
float BattlePassActivityUI_UIView::GetMidPosYByChestID(int chestId) const
{
    const gui::List &list = ui().m_List_BattlePass;
    return GetScrollPanePosYByChestID(chestId) + (list.PlaceOf(chestId + 1).height - list.Height()) / 2;
}

// The vault's form follows the real level, so that the animation finds a vault to fill.
std::string BattlePassActivityUI_UIView::GetListItemResource(int index) const
{
    const ServerActivityBattlePass &pass = BattlePass();
    if(index == 0)
        return UI_BattlePassListItemAboveCom::URL;
    // Without final level info there is no vault, and the last row is an ordinary one.
    if(!pass.GetFinalBattlePassInfo() || index - 1 != pass.GetFinalBattlePassInfoIndex())
        return UI_BattlePassListItemCom::URL;
    return pass.IsReachFinal() ? UI_BattlePassListItemBottomReachedCom::URL : UI_BattlePassListItemBottomCom::URL;
}

void BattlePassActivityUI_UIView::BattlePassListItemRenderer(int index, gui::Component &row)
{
    const int level = index - 1;
    // The row's type tells which kind GetListItemResource chose. A new kind needs a branch here,
    // since the last one casts without a check.
    if(auto *header = dynamic_cast<UI_BattlePassListItemAboveCom *>(&row))
    {
        header->m_ldr_Btn_Vip.m_ctrl_skin.Select(BattlePassSkin::Page());
        header->m_ldr_Btn_Vip.OnClick([this] { OnActivateBattlePass(); });
        return PlayHighlight(header->m_ldr_Btn_Vip.m_Ef_HighLight);
    }
    if(auto *ordinary = dynamic_cast<UI_BattlePassListItemCom *>(&row))
        InitListItemByInfo(*ordinary, level);
    else if(auto *closed = dynamic_cast<UI_BattlePassListItemBottomCom *>(&row))
        InitListItemByInfo(*closed);
    else
        InitListItemByInfo(static_cast<UI_BattlePassListItemBottomReachedCom &>(row));
    // While the highlight moves, litLevel is -1 and lights no row: the header, whose level would
    // be -1, has already returned.
    row.Find("BGCur")->SetVisible(level == litLevel);
}

void BattlePassActivityUI_UIView::InitListItemByInfo(UI_BattlePassListItemCom &row, int level)
{
    auto &segment = row.m_PB_MiddleReal;
    // The segment leads on from this level, so with level 5 drawn, rows 0 to 4 are filled and row
    // 5 is still empty, though it is lit.
    const bool reached = level < TempChestID;
    segment.m_type.Select(reached ? "reached" : "ahead");
    segment.m_bar_v.SetScale({1, reached ? 1.f : 0.f});
    segment.m_Text_Index.SetText(level > 0 ? ToText(level) : "");
    // Level 0 is the start of the track and has a mark instead of a number.
    segment.m_Start.SetVisible(level == 0);
    SetBigBubble(row.m_Com_LeftBubble, GetBubbleInfo(level, PassSide::Free));
    SetBigBubble(row.m_Com_RightBubble, GetBubbleInfo(level, PassSide::Vip));
}

static void Shine(gui::Graph &place, float scale)
{
    place.SetScale(scale);
    // A row can be drawn again while its effect is still there; a second one must not be added.
    if(!place.GetGuest())
        gui::PlayEffect(place, "BattlePassShine");
}

void BattlePassActivityUI_UIView::InitListItemByInfo(UI_BattlePassListItemBottomCom &row)
{
    const ServerActivityBattlePass &pass = BattlePass();
    auto &chest = row.m_FinalReward;
    // Without reward info the description names 0 coins.
    const int coins = pass.GetFinalRewardInfo() ? pass.GetFinalRewardInfo()->GoldCnt : 0;
    GameUtils::SetLangFormat(chest.m_Text_Desc, coins, pass.GetMaxCntByID(pass.GetFinalBattlePassInfoIndex()));
    chest.m_locked.Select(pass.HasBuyVip() ? "no" : "yes");
    chest.OnClick([this, &chest] { OnClickFinalReward(chest.m_Loader_Chest, chest.m_ani_LockShake); });
    Shine(chest.m_ParticlePivot, 0.6f);
}

void BattlePassActivityUI_UIView::InitListItemByInfo(UI_BattlePassListItemBottomReachedCom &row)
{
    auto &vault = row.m_com_FinalReward;
    vault.m_locked.Select(BattlePass().HasBuyVip() ? "no" : "yes");
    vault.m_PB_ProgressBar.SetMaximum(float(BattlePass().MaxVaultCoins()));
    // Uses the drawn coin count, not the real one, so the vault can still fill up before the
    // player's eyes.
    vault.m_PB_ProgressBar.SetValue(float(TempTotalCoinCnt));
    Shine(vault.m_ParticlePivot, 0.7f);
}

// All premium highlights run in the same phase, whenever their rows were drawn.
void BattlePassActivityUI_UIView::PlayHighlight(gui::Transition &highlight) const
{
    // A redraw must not restart a highlight that is already in phase.
    if(highlight.Playing())
        return;
    // If the screen opened at 100 s, it is now 107.5 and the highlight lasts 3 s, it starts 1.5 s
    // in. When that first run ends, it repeats without end from the beginning.
    const auto phase = float(std::fmod(Scheduler::Current().RealNow() - highlightAniStartTime, highlight.Length()));
    highlight.Play({.from = phase}, [&highlight] { highlight.Play({.times = -1}); });
}
