#include "ui/screens/level/LevelSuccessUIWin_UIView.h"
#include "data/ActivityAnswers.h"
#include "data/ClassifyData.h"
#include "data/DataManager.h"
#include "data/RewardAdInfo.h"
#include "data/RewardGetData.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "game/GameController.h"
#include "platform/AdHelper.h"
#include "platform/AdManager.h"
#include "platform/AnalysisHelper.h"
#include "ui/screens/level/GainUI_UIView.h"
#include "ui/screens/level/TipUI_UIView.h"
#include <algorithm>

using gui::Ease;
using gui::Property;
using gui::Tween;

static const Screen<LevelSuccessUIWin_UIView> screen(UISortingOrder::LevelSuccessUIWin_UIView);

static constexpr const char *moreStars = "安卓玩家通关结算后看视频获得额外星星奖励"; // the video's place

// ---- opening ----

void LevelSuccessUIWin_UIView::OnOpen(GameWinData win)
{
    gameWinData = win;
    isNoAd = isTurning = false;
    multiplyCount = 0;
    const DataManager &data = GameEntry::DataManager();
    const GameController &game = GameEntry::GameController();
    auto &window = ui().m_LevelSuccessCom;
    auto &counter = window.m_LevelSuccessUI;
    counter.m_Text_Num.SetText(ToText(win.starCount));
    for(GuiGameStage::UI_WinStarAnimationCom *star : {&counter.m_StarAni1, &counter.m_StarAni2, &counter.m_StarAni3})
        star->m_n1.SetAlpha(0); // until it lands
    window.m_Btn_Continue.OnClick([this] { ContinueGame(); });
    window.m_Btn_Cancel.OnClick([this] { ContinueGame(); });
    window.m_BtnBackHome.OnClick([this] { ContinueGame(); });
    window.m_BtnNext.OnClick([this] { NextLevel(false); });

    window.m_IsMustReturn.Select(game.GetDisposableLevelRewardInfo(0, true) || data.RewardGetData.NeedReturnToMainMenu());
    window.m_IsCollectShow.Select(win.collectMax > 0 && win.collectMax != win.collectCurent ? "True" : "False");
    window.m_CollectProgress.SetMaximum(float(win.collectMax));
    window.m_CollectProgress.SetValue(float(win.collectCurent - 1));
    const int tickets = data.activities->InstanceTickets(win.levelHard);
    window.m_ActInsShow.Select(tickets > 0);
    window.m_ActInsCom.m_Text_Cnt.SetVar("count", tickets);
    if(GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::GetMoreStars))
        SetUpWheel();
}

void LevelSuccessUIWin_UIView::OnShow()
{
    Run(Appear());
    Run(FlyStar());
}

Task<> LevelSuccessUIWin_UIView::Appear()
{
    const InputLock lock(*this);
    auto &window = ui().m_LevelSuccessCom;
    co_await Until([this] { return !ui().m_Open.Playing(); });
    window.m_LevelSuccessUI.m_t0.Play();
    window.m_CollectProgress.TweenValue(float(gameWinData.collectCurent), 0.5f);
}

// The star that rose over the board goes to its counter.
Task<> LevelSuccessUIWin_UIView::FlyStar()
{
    auto &counter = ui().m_LevelSuccessCom.m_LevelSuccessUI;
    counter.m_n27.SetVisible(false);
    counter.m_Text_Num.SetVisible(false);
    counter.m_Start.SetVisible(false);
    gui::Object &star = ui().m_FlyingStar;
    const Vec2 from = star.Position() + star.Size() / 2, to = star.Parent()->FromStage(counter.m_Start.Center());
    const float size = counter.m_Start.Width() / star.Width();
    gui::PlayEffect(ui().m_Eff.m_eff, "GameWinStarTailEff");
    Tween(star, Property::Rotation, {.x = 360}).In(0.6f, Ease::SineIn);
    Tween(star, Property::Scale, {.x = size, .y = size}).In(0.6f, Ease::QuartIn);
    Tween flight(star, Property::Position, {.x = to.x - star.Width() / 2, .y = to.y - star.Height() / 2});
    flight.Bezier(from + Vec2{-500, 500} - star.Size() / 2, to + Vec2{-500, -500} - star.Size() / 2).In(0.6f, Ease::SineIn);
    flight.OnStep([this, &star](float) { ui().m_Eff.SetPosition(star.Position() + star.Size() / 2 - ui().m_Eff.Size() / 2); });
    co_await flight.Done();
    if(auto *tail = dynamic_cast<gui::EffectGuest *>(ui().m_Eff.m_eff.GetGuest()))
        tail->effect.Stop();
    star.SetVisible(false);
    counter.m_Start.SetVisible(true);
    counter.m_Text_Num.SetVisible(true);
    counter.m_n27.SetVisible(true);
    counter.m_Open.Play();
    GameEntry::SoundComponent().PlaySound(SoundType::star);
    GameEntry::SoundComponent().PlaySound(SoundType::zaxingxing);
    PlayStarBurst();
}

void LevelSuccessUIWin_UIView::PlayStarBurst() { gui::PlayEffect(ui().m_LevelSuccessCom.m_LevelSuccessUI.m_EffectLoader, "WinStarEffect"); }

// ---- the wheel ----

double LevelSuccessUIWin_UIView::Multiplier(float x)
{
    static constexpr std::pair<float, double> segments[] = {{118, 1.5}, {252, 2}, {386, 3}, {520, 2}, {638, 1.5}};
    for(const auto &[end, times] : segments)
        if(x >= 0 && (x < end || (x == end && end == 638)))
            return times;
    return 0;
}

void LevelSuccessUIWin_UIView::SetUpWheel()
{
    auto &window = ui().m_LevelSuccessCom;
    isTurning = true;
    window.m_IsAndroidSuccess.Select("true");
    window.m_SuccessCompletedBtn.m_starCount.SetText(ToText(gameWinData.starCount));
    window.m_SuccessCompletedBtn.OnClick([this] { Finish(); });
    window.m_SuccessReceiveBtn.OnClick([this] { OnClickReceive(); });
    window.m_SuccessHomeBtn.OnClick([this] { ContinueGame(); });
    window.m_CloseMask.OnClick([this] { nowStarNum = targetStarCount; });
    const int digits = gameWinData.starCount ? int(ToText(gameWinData.starCount).size()) : 1;
    window.m_SuccessReceiveBtn.m_icon.SetX(float(152 - 17 * digits) - 34);
    window.m_SuccessCompletedBtn.m_icon.SetX(float(152 - 17 * digits) - 17);
}

void LevelSuccessUIWin_UIView::Update()
{
    if(!isTurning)
        return;
    auto &window = ui().m_LevelSuccessCom;
    if(const double times = Multiplier(window.m_Pointer.X() - window.m_Turntable.X()); times > 0)
        multiplyCount = times;
    targetStarCount = std::max(gameWinData.starCount, int(multiplyCount * gameWinData.starCount));
    window.m_SuccessReceiveBtn.m_multiply.SetText(Format("x{0}", multiplyCount));
    window.m_SuccessReceiveBtn.m_starCount.SetText(ToText(targetStarCount));
}

void LevelSuccessUIWin_UIView::StopWheel()
{
    isTurning = false;
    ui().m_LevelSuccessCom.m_pointer_move.SetPaused(true);
}

void LevelSuccessUIWin_UIView::OnClickReceive()
{
    StopWheel();
    if(!AdHelper::CanPlayRewardAD(moreStars))
        return TipUI_UIView::Tip(GetLang("广告正在加载提示"));
    AnalysisHelper::TraceEventWithData("ads_request", {{"ad_type", "ads_reward"}, {"ad_positon", moreStars}});
    const auto earned = [self = Weak<LevelSuccessUIWin_UIView>(*this), more = targetStarCount - gameWinData.starCount] {
        const DataManager &data = GameEntry::DataManager();
        if(data.activities->FillsStarChest())
            data.RewardGetData.AddStarChestCnt(more);
        if(self)
            self->Run(self->CountUp());
    };
    AdManager::ShowRewardedAd(earned, moreStars);
}

Task<> LevelSuccessUIWin_UIView::CountUp()
{
    auto &window = ui().m_LevelSuccessCom;
    auto &counter = window.m_LevelSuccessUI;
    isNoAd = true;
    window.m_CloseMask.SetVisible(true);
    counter.m_Multiply_Num.SetText(Format("x{0}", multiplyCount));
    counter.m_Multiply_Num.SetVisible(true);
    Tween(counter.m_Multiply_Num, Property::Alpha, {.x = 1}).From({.x = 0}).In(0.4f);
    Tween(counter.m_Multiply_Num, Property::Scale, {.x = 1, .y = 1}).From({.x = 1.5f, .y = 1.5f}).In(0.4f, Ease::BackOut);
    nowStarNum = gameWinData.starCount;
    float step = 0.25f;
    for(int more = 1; nowStarNum < targetStarCount; ++more)
    {
        step = std::max(step - 0.02f, 0.1f);
        nowStarNum = std::min(nowStarNum + more, targetStarCount);
        counter.m_Text_Num.SetText(ToText(nowStarNum));
        const float size = more % 2 ? 1.2f : 1;
        Tween(counter.m_Start, Property::Scale, {.x = size, .y = size}).In(step);
        co_await Seconds(step);
    }
    counter.m_Text_Num.SetText(ToText(targetStarCount));
    Tween(counter.m_Start, Property::Scale, {.x = 1, .y = 1}).In(step);
    PlayStarBurst();
    co_await Seconds(1);
    Finish();
}

// ---- on ----

void LevelSuccessUIWin_UIView::Finish()
{
    if(ui().m_LevelSuccessCom.m_IsMustReturn.Page())
        ContinueGame();
    else
        NextLevel(isNoAd);
}

void LevelSuccessUIWin_UIView::ContinueGame()
{
    GameController &game = GameEntry::GameController();
    if(isTurning)
        StopWheel();
    if(isNoAd || GameEntry::DataManager().ClassifyData.IsNormalInterAdVariation())
        game.CloseGame();
    else
        game.StartLevelInterstitialAd([&game] { game.CloseGame(); });
    Close();
}

void LevelSuccessUIWin_UIView::NextLevel(bool starsCounted)
{
    if(isTurning)
        StopWheel();
    if(!GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, starsCounted ? GainState::AfterStars : GainState::NextTry))
        GameEntry::GameController().CloseGame();
    Close();
}
