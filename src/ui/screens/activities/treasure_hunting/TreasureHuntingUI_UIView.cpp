/*
 * Runs the main screen of the dig. A tap on a cell changes the record through Hunt().OnClick, then
 * Dig animates the blow; when the last blow has landed, OnRoundComplete flies the finished gems
 * and, once no gem area is left, ends the round through FinishRound. The next map does not follow
 * from there directly: the level-complete event starts BoxMoveTr, which redraws everything with
 * InitData. The counter strikes and the flag isCompleting keep these overlapping coroutines in
 * order.
 */
#include "ui/screens/activities/treasure_hunting/TreasureHuntingUI_UIView.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityTreasureHunting/UI_LatticeCom.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/RewardBubble.h"

using GuiActivityTreasureHunting::UI_TreasureHuntingBox;

static const Screen<TreasureHuntingUI_UIView> screen(UISortingOrder::TreasureHuntingUI_UIView);

static constexpr int boxes = 5;

static ActivityTreasureHunting &Hunt() { return GameEntry::DataManager().Get<ActivityTreasureHunting>(); }

UI_TreasureHuntingBox &TreasureHuntingUI_UIView::Box(int round) const
{
    return *TreasureCom().m_ProgressCom.Find<UI_TreasureHuntingBox>(Format("n{0}", round));
}

// ---- opening and closing ----

void TreasureHuntingUI_UIView::OnOpen()
{
    // A second open while the screen is up must not reset strikes or replace the map under a
    // running animation.
    if(IsShowing())
        return;
    ActivityTreasureHunting &hunt = Hunt();
    hunt.SetUIState(true);
    strikes = 0;
    isCompleting = closeFlag = false;
    for(const GemInfo &gem : hunt.gemInfos) // dug, but the screen closed before they had flown
        hunt.SetGemComplete(gem.name);

    // Has to come before InitData, which draws through map; until here the optional may be empty.
    map.emplace(TreasureCom(), hunt);
    InitUI();
    InitData();
    UpdateBySecond();
    // Subscribed before ToNextLevel is called below, or an event raised during that call would go
    // unheard.
    GameEntry::Event().Subscribe<TreasureHuntingLevelCompleteEventArg>(*this, &TreasureHuntingUI_UIView::OnRoundsComplete);
    // After the last round only the end text appears. A round with no gem area left was
    // interrupted before its ToNextLevel, so the call is made up for here. Otherwise the guide
    // starts, or resumes, until isGuild is set.
    if(hunt.IsMaxRound())
        Tr_appear();
    else if(hunt.RoundGemArea == 0)
    {
        TreasureCom().m_MapCom.m_RoundText.SetText(""); // the curtain stays shut until the next map is there
        hunt.ToNextLevel();
    }
    else if(!hunt.isGuild)
        Run(GuideStart());
}

void TreasureHuntingUI_UIView::InitUI()
{
    auto &com = TreasureCom();
    com.m_CloseBtn.OnClick([this] { OnClose(); });
    com.m_TipBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::TreasureHuntingDescriptionUI_UIView); });
    com.m_Figure.OnClick([&com] { com.m_Say_Eff.Play(); });
    com.m_PropCom.OnClick([this] { ShowTip("hammer", "寻宝新手引导3"); });
    com.m_TargetCom.OnClick([this] { ShowTip("target", "寻宝新手引导4"); });
    // A touch begins before its click is reported, so this hides the old tip first and ShowTip can
    // then open the new one.
    ui().TouchBegin().Set([&com](gui::Touch &) { com.m_Tip.Select("none"); });
    for(int round = 1; round <= boxes; ++round)
    {
        Box(round).m_OpenBrn.OnClick([this, round] { Run(Claim(round)); });
        Box(round).m_n1.OnClick([this, round] {
            if(const std::optional<RewardSetInfo> reward = Hunt().GetReward(round))
                ShowRewardBubble(ui(), Box(round).m_n1, *reward);
            if(round == 1)
                ShowTip("box", "寻宝宝箱介绍");
        });
    }
}

void TreasureHuntingUI_UIView::InitData()
{
    auto &com = TreasureCom();
    map->Render([this](int cell) { onClickItem(cell); });
    UpdataCount();
    InitProgressCom();
    com.m_PropCom.SetTouchable(!Hunt().IsMaxRound());
    com.m_TargetCom.SetTouchable(!Hunt().IsMaxRound());
    com.m_MapCom.m_RoundText.SetText(Hunt().IsMaxRound() ? "" : Format(GetLang("Round {0}"), Hunt().Rounds));
    com.m_MapCom.m_CurtainOpen.Play([&com] {
        if(!Hunt().IsMaxRound())
            com.m_Say_Eff.Play();
    });
}

void TreasureHuntingUI_UIView::InitProgressCom()
{
    // The bar counts finished rounds: during round 3 it stands at 2.
    TreasureCom().m_ProgressCom.SetValue(float(Hunt().Rounds - 1));
    for(int round = 1; round <= boxes; ++round)
    {
        Box(round).SetVisible(round <= Hunt().totalRounds);
        Box(round).m_ArriveType.Select(round == Hunt().Rounds && !Hunt().IsMaxRound());
        // The page is the box state plus one, so state 0 selects page 1. Claim uses the same
        // shift.
        Box(round).m_CollectType.Select(Hunt().GetBoxState(round) + 1);
    }
}

void TreasureHuntingUI_UIView::UpdataCount()
{
    const bool isFull = Hunt().IsFullProp() || Hunt().IsMaxRound();
    TreasureCom().m_PropCom.m_txt_count.SetText(isFull ? GetLang("寻宝道具已满") : ToText(Hunt().CurrentProgress));
}

void TreasureHuntingUI_UIView::OnLanguage()
{
    UpdataCount();
    for(int round = 1; round <= boxes; ++round)
        Box(round).m_BoxTitle.SetText(GetLang(Format("寻宝宝箱标签{0}", round)));
}

void TreasureHuntingUI_UIView::UpdateBySecond()
{
    const std::int64_t left = Hunt().ActivityEndTime - TimeComponent::Ts();
    TreasureCom().m_Txt_time.SetTitle(left > 0 ? TimeComponent::GetTimeStringLimitTime(double(left)) : GetLang("寻宝倒计时结束"));
}

void TreasureHuntingUI_UIView::Tr_appear()
{
    TreasureCom().m_MapCom.m_EndTxt.SetVisible(true);
    TreasureCom().m_MapCom.m_Tr_appear.Play();
}

void TreasureHuntingUI_UIView::ShowTip(const char *place, const std::string &key)
{
    TreasureCom().m_TipCom.m_tip_txt.SetText(GetLang(key));
    TreasureCom().m_Tip.Select(place);
    TreasureCom().m_TipCom.m_t0.Play();
}

// After the end, the first tap warns that closing gives up what is left.
void TreasureHuntingUI_UIView::OnClose()
{
    // The exchange is evaluated last, so closeFlag is set only if the dig has ended with
    // leftovers. The first such tap reads false and stops at the warning; the second reads true,
    // records the farewell and closes. Without a warning the flag stays false and no farewell is
    // recorded.
    if(Hunt().HasEnded() && Hunt().HasLeftovers() && !std::exchange(closeFlag, true))
    {
        TreasureCom().m_CloseTipCom.m_tip_txt.SetText(GetLang("寻宝关闭补发界面"));
        TreasureCom().m_Tip.Select("close");
        TreasureCom().m_CloseTipCom.m_t0.Play();
        return;
    }
    if(closeFlag)
        Hunt().SetSayGoodBye();
    Close();
}

void TreasureHuntingUI_UIView::OnDisable()
{
    Hunt().SetUIState(false);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

// ---- digging ----

void TreasureHuntingUI_UIView::onClickItem(int cell)
{
    const bool isGuided = !Hunt().guideNeedClick && !Hunt().isGuild; // the guide's digs need no hammer
    // OnClick changes the record, so the checks that merely show a tip come first. A cell that
    // still looks covered but is already dug in the record is passed over without a tip.
    if(Hunt().CurrentProgress < 1 && !isGuided)
        TipUI_UIView::Tip(GetLang("寻宝没有锤子"));
    else if(map->Cells()[std::size_t(cell)]->m_latticeType.PageName() == "dug")
        TipUI_UIView::Tip(GetLang("寻宝点击已挖出区域"));
    else if(Hunt().OnClick(cell) != ActivityTreasureHunting::alreadyDug)
        Run(Dig(cell));
}

Task<> TreasureHuntingUI_UIView::Dig(int cell)
{
    UpdataCount();
    // After two quick taps strikes is 2. The first blow to land lowers it to 1 and stops there;
    // the second lowers it to 0 and checks the gems for both.
    ++strikes;
    co_await map->Strike(cell);
    if(--strikes == 0 && !isCompleting)
        co_await OnRoundComplete();
}

// Runs once the last of several quick digs has landed.
Task<> TreasureHuntingUI_UIView::OnRoundComplete()
{
    const InputLock lock(*this);
    isCompleting = true;
    for(int index = 0; index < int(Hunt().gemInfos.size()); ++index)
    {
        const GemInfo &gem = Hunt().gemInfos[std::size_t(index)];
        if(gem.isComplete || !gem.IsDug())
            continue;
        // Recorded before the flight, so that a screen closed in mid-air does not leave the gem
        // unfinished.
        Hunt().SetGemComplete(gem.name);
        co_await map->GemFlyToTarget(index);
    }
    if(Hunt().RoundGemArea == 0)
        co_await FinishRound();
    // Cleared only after the flights and FinishRound, because GuideDig waits for this flag before
    // it restores the map.
    isCompleting = false;
}

Task<> TreasureHuntingUI_UIView::FinishRound()
{
    co_await Seconds(1);
    // Must precede ToNextLevel: Rounds still names the finished round here, and so the box that
    // the gems belong to.
    co_await map->GemFlyToBox(Box(Hunt().Rounds));
    map->UncoverAll();
    co_await Seconds(0.3);
    TreasureCom().m_MapCom.m_RoundText.SetText("");
    co_await TreasureCom().m_MapCom.m_CurtainClose.Played();
    // With another round to come, the work continues in BoxMoveTr and the curtain stays closed
    // until then. After the last one the firework starts from the hammer counter and InitData
    // draws the final state.
    if(!Hunt().IsMaxRound())
    {
        Hunt().ToNextLevel();
        co_return;
    }
    GameEntry::UIManager().OpenUI(UISortingOrder::TreasureHuntingEffUI_UIView, TreasureCom().m_PropCom.Center());
    InitData();
}

// The bar moves on to the next box behind the closed curtain, which then opens on the new map.
Task<> TreasureHuntingUI_UIView::BoxMoveTr()
{
    const InputLock lock(*this);
    auto &bar = TreasureCom().m_ProgressCom;
    // Rounds has already moved on. When round 3 begins, Box(2) is the finished one and the bar
    // grows from 1 to 2.
    UI_TreasureHuntingBox &finished = Box(Hunt().Rounds - 1);
    finished.m_ArriveType.Select(0);
    finished.m_CollectType.Select("ready");
    finished.m_Revolve_Tr.Play();
    const float round = float(Hunt().Rounds);
    const gui::Tween growing = gui::Tween(bar, gui::Property::Value, {.x = round - 1}).In(0.5f);
    // InitData sets the bar to the same value that the tween ends on, so waiting here avoids a
    // jump.
    co_await growing.Done();
    InitData();
}

// Packs of cards are opened over the home screen, so a box that holds some closes this screen.
Task<> TreasureHuntingUI_UIView::Claim(int round)
{
    // The claim is made before any animation, and the box's page is then read back from the
    // record.
    const RewardCounts rewards = Hunt().ClaimBox(round);
    Box(round).m_CollectType.Select(Hunt().GetBoxState(round) + 1);
    const InputLock lock(*this);
    const Task<> flight = GameEntry::AnimationController().HomeUIFlyItems(rewards, Box(round).Center());
    const auto cardsShow = [] { return GameEntry::UIManager().GetShowingUI(UISortingOrder::CardDrewUI_UIView) != nullptr; };
    // Waits for whichever comes first, the landed items or the card window, since the cards can
    // appear while items are still flying.
    co_await Until([&flight, cardsShow] { return flight.Done() || cardsShow(); });
    if(cardsShow())
        Close();
}
