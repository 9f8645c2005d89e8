/*
 * Runs the window of a won level: a star flies from the level to the counter, and the player then
 * goes on to the next level or home. If a rewarded video is available, a pointer moves over a
 * wheel of multipliers; stopping it fixes targetStarCount, and after the video CountUp raises the
 * counter to that number and leaves through Finish. The exits stop the wheel first, and isNoAd,
 * set once the video has paid out, tells them to skip the interstitial or open the next screen in
 * its after-stars state.
 */
#include "ui/screens/level/LevelSuccessUIWin_UIView.h"
#include "activities/core/LevelHosts.h"
#include "activities/core/Roles.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/RewardAdInfo.h"
#include "data/player/RewardGetData.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/LevelAds.h"
#include "platform/ads/AdManager.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/screens/level/GainUI_UIView.h"
#include "ui/screens/level/GameStageUI_UIView.h"
#include <algorithm>

using gui::Ease;
using gui::Property;
using gui::Tween;

static const Screen<LevelSuccessUIWin_UIView> screen(UISortingOrder::LevelSuccessUIWin_UIView);

static constexpr const char *moreStars = "安卓玩家通关结算后看视频获得额外星星奖励"; // name of the video's placement

// ---- opening ----

void LevelSuccessUIWin_UIView::OnOpen(GameWinData win)
{
    // The window's state is reset on each opening, so a multiplier or the ad flag from an earlier
    // win does not carry over.
    gameWinData = win;
    starCount = gameWinData.starCount;
    isNoAd = isTurning = false;
    multiplyCount = 0;
    auto &window = ui().m_LevelSuccessCom;
    window.m_LevelSuccessUI.m_Text_Num.SetText(ToText(starCount));
    // A full collection hides the bar. With 3 of 5 it is shown starting at 2, and Appear then
    // moves it to 3, so the player sees the step just gained.
    window.m_IsCollectShow.Select(win.collectMax > 0 && win.collectMax != win.collectCurent ? "True" : "False");
    window.m_CollectProgress.SetMaximum(float(win.collectMax));
    window.m_CollectProgress.SetValue(float(win.collectCurent - 1));
    for(gui::Button *home : std::initializer_list<gui::Button *>{&window.m_Btn_Continue, &window.m_Btn_Cancel, &window.m_BtnBackHome})
        home->OnClick([this] { Run(ContinueGame()); });
    window.m_BtnNext.OnClick([this] { NextLevel(); });
    const int tickets = ActivityBase::Ask<InstanceHost>().InstanceTickets(win.levelHard);
    window.m_ActInsShow.Select(tickets > 0);
    window.m_ActInsCom.m_Text_Cnt.SetVar("count", tickets);
    ShowGold();
    if(GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::GetMoreStars))
        SetUpWheel();
    Run(FlyStar()); // before the window grows, while its counter is at its final position
}

// Beside the stars, below the tickets if there are any.
void LevelSuccessUIWin_UIView::ShowGold()
{
    auto &window = ui().m_LevelSuccessCom;
    if(gameWinData.goldCollect < 1)
        return;
    window.m_GoldCom.SetVisible(true);
    window.m_GoldCom.m_Text_Cnt.SetVar("count", gameWinData.goldCollect);
    // Page 0 means that there are no tickets, so the gold moves up into their place. This relies
    // on OnOpen having selected the page before calling ShowGold.
    if(window.m_ActInsShow.Page() == 0)
        window.m_GoldCom.SetY(window.m_ActInsCom.Y());
    window.m_LevelSuccessUI.m_Tickets.Select("yes");
}

void LevelSuccessUIWin_UIView::OnShow()
{
    const DataManager &data = GameEntry::DataManager();
    auto &window = ui().m_LevelSuccessCom;
    // Finish reads this page later: a level with a first-win reward, or a reward waiting in the
    // main menu, leads home instead of to the next level.
    window.m_IsMustReturn.Select(GameEntry::GameController().GetDisposableLevelRewardInfo(0, true) ||
                                 data.RewardGetData.NeedReturnToMainMenu());

    if(const auto reached = ActivityBase::Ask<StreakTowerRole>().GetReachedFloor())
    {
        ui().m_Ctrl_StreakClimb.Select("yes");
        ui().m_ResultStreakClimbCom.m_SkinType.Select(reached->skinType);
        GameUtils::SetLangFormat(ui().m_ResultStreakClimbCom.m_Text_Level, reached->floor);
    }
    Run(Appear());
}

Task<> LevelSuccessUIWin_UIView::Appear()
{
    // Input stays locked until this coroutine ends, which covers the whole opening animation.
    const InputLock lock(*this);
    auto &window = ui().m_LevelSuccessCom;
    co_await Until([this] { return !ui().m_Open.Playing(); });
    window.m_LevelSuccessUI.m_t0.Play();
    window.m_CollectProgress.TweenValue(float(gameWinData.collectCurent), 0.5f);
}

// The star from the won level flies to its counter.
Task<> LevelSuccessUIWin_UIView::FlyStar()
{
    auto &counter = ui().m_LevelSuccessCom.m_LevelSuccessUI;
    auto *hud = GameEntry::UIManager().GetShowingUI<GameStageUI_UIView>();
    // The exchange empties the level screen's reference, so the star can be taken only once.
    // Without that screen or a star, the flight is skipped and the counter opens at once.
    if(const Weak<gui::Object> star = hud ? std::exchange(hud->EndStar, {}) : Weak<gui::Object>())
    {
        // The star becomes a child of this window before its position is read, so that both ends
        // of the flight are in the window's coordinates.
        ui().Adopt(*star);
        star->SetVisible(true);
        // Positions refer to the star's corner, hence half its size is subtracted: for a counter
        // centre at (300, 200) and a star of 100 by 100, the target is (250, 150).
        const Vec2 from = star->Position(), to = ui().FromStage(counter.m_Start.Center()) - star->Size() / 2;
        const float size = counter.m_Start.Width() / star->Width();
        const auto follow = [this, star](float) { ui().m_Eff.SetPosition(star->Position() + (star->Size() - ui().m_Eff.Size()) / 2); };
        follow(0);
        gui::PlayEffect(ui().m_Eff.m_eff, "GameWinStarTailEff");
        Tween(*star, Property::Rotation, {.x = 360}).In(0.6f, Ease::SineIn);
        Tween(*star, Property::Scale, {.x = 0.9f}).In(0.3f);
        // Starts when the first scaling ends at 0.3 s and finishes together with the flight at 0.6
        // s.
        Tween(*star, Property::Scale, {.x = size}).After(0.3f).In(0.3f, Ease::QuartIn);
        Tween flight(*star, Property::Position, {.x = to.x, .y = to.y});
        flight.Bezier(from + Vec2{-500, 500}, to + Vec2{-500, -500}).In(0.6f, Ease::SineIn).OnStep(follow);
        co_await flight.Done();
        if(auto *tail = dynamic_cast<gui::EffectGuest *>(ui().m_Eff.m_eff.GetGuest()))
            tail->effect.Stop();
        co_await Seconds(0.05);
        star->RemoveFromParent();
    }
    counter.m_Start.SetVisible(true);
    // The hook must be set before the animation plays, since the animation triggers OnStarLanded,
    // which reveals the number.
    counter.m_Open.SetHook("Play", [this] { OnStarLanded(); });
    counter.m_Open.Play();
}

void LevelSuccessUIWin_UIView::OnStarLanded()
{
    auto &counter = ui().m_LevelSuccessCom.m_LevelSuccessUI;
    counter.m_n27.SetVisible(true);
    counter.m_Text_Num.SetVisible(true);
    GameEntry::SoundComponent().PlaySound(SoundType::star);
    GameEntry::SoundComponent().PlaySound(SoundType::zaxingxing);
    gui::PlayEffect(counter.m_EffectLoader, "EliminateStar 4");
}

// ---- the wheel ----

double LevelSuccessUIWin_UIView::Multiplier(float x)
{
    // Each entry holds the right end of a segment, measured from the wheel's left edge, and its
    // multiplier. An end belongs to the next segment, so 118 gives 2, except for the last: 638
    // still gives 1.5. Positions outside the wheel give 0.
    static constexpr std::pair<float, double> segments[] = {{118, 1.5}, {252, 2}, {386, 3}, {520, 2}, {638, 1.5}};
    for(const auto &[end, times] : segments)
        if(x >= 0 && (x < end || (x == end && end == 638)))
            return times;
    return 0;
}

void LevelSuccessUIWin_UIView::SetUpWheel()
{
    auto &window = ui().m_LevelSuccessCom;
    // Must be set before the Update below, which returns at once while the wheel is not turning
    // and would leave the receive button without its numbers.
    isTurning = true;
    window.m_IsAndroidSuccess.Select("true");
    window.m_SuccessCompletedBtn.m_starCount.SetText(ToText(starCount));
    window.m_SuccessCompletedBtn.OnClick([this] { Finish(); });
    window.m_SuccessReceiveBtn.OnClick([this] { OnClickReceive(); });
    window.m_SuccessHomeBtn.OnClick([this] { Run(ContinueGame()); });
    window.m_CloseMask.OnClick([this] { SkipCounting(); });

    // Keeps the star beside the number, whose width varies.
    const auto beside = [](int stars) { return float(152 - 17 * int(ToText(stars).size())); };
    window.m_SuccessCompletedBtn.m_icon.SetX(beside(starCount));
    window.m_SuccessCompletedBtn.m_starCount.SetX(beside(starCount) + 64);
    // Uses the largest multiplier, 3, so the icon has room for the widest number and does not jump
    // while the pointer moves.
    window.m_SuccessReceiveBtn.m_icon.SetX(beside(3 * starCount));
    Update();
}

// "x2"; French "x1,5"
static std::string MultiplierText(double times)
{
    return times == 1.5 ? GameEntry::LanguageData().GetLocalization("x1.5") : Format("x{0}", times);
}

void LevelSuccessUIWin_UIView::Update()
{
    if(!isTurning)
        return;
    gui::Stage::Current().isLively = true;
    auto &window = ui().m_LevelSuccessCom;
    // Outside the wheel the last valid multiplier is kept.
    if(const double times = Multiplier(window.m_Pointer.X() - window.m_Turntable.X()); times > 0)
        multiplyCount = times;
    // Fractions are dropped: 5 stars at 1.5 give 7. The max keeps the result from falling below
    // the stars already won, also while no multiplier has been read yet.
    targetStarCount = std::max(starCount, int(multiplyCount * starCount));
    window.m_SuccessReceiveBtn.m_multiply.SetText(MultiplierText(multiplyCount));
    window.m_SuccessReceiveBtn.m_starCount.SetText(ToText(targetStarCount));
}

// The position at which the pointer stops decides.
void LevelSuccessUIWin_UIView::StopWheel()
{
    // Takes a last reading while isTurning is still true; afterwards Update would do nothing. A
    // repeated call, or one without a wheel, therefore leaves the numbers unchanged.
    Update();
    isTurning = false;
    ui().m_LevelSuccessCom.m_pointer_move.SetPaused(true);
}

void LevelSuccessUIWin_UIView::OnClickReceive()
{
    StopWheel();
    // The extra stars are computed after the wheel has stopped and are captured by value. They are
    // credited even if the window has gone by the time the video pays out; only the counting needs
    // the window.
    const auto earned = [self = Weak<LevelSuccessUIWin_UIView>(*this), more = targetStarCount - starCount] {
        const DataManager &data = GameEntry::DataManager();
        if(ActivityBase::Shows(ActivityType::StarChest))
            data.RewardGetData.AddStarChestCnt(more);
        if(self)
            self->Run(self->CountUp());
    };
    PlayRewardedVideo({.placement = moreStars, .grantIfShowFails = true}, earned);
}

// Counts up in increasingly larger and faster steps. The mask covers the buttons in the meantime.
Task<> LevelSuccessUIWin_UIView::CountUp()
{
    auto &counter = ui().m_LevelSuccessCom.m_LevelSuccessUI;
    isNoAd = true;
    ui().m_LevelSuccessCom.m_CloseMask.SetVisible(true);
    co_await Until([] { return !AdManager::IsShowing(); }); // the reward arrives before the player has closed the video
    counter.m_Multiply_Num.SetText(MultiplierText(multiplyCount));
    counter.m_Multiply_Num.SetVisible(true);
    counter.m_Multiplied.Play();
    nowStarNum = starCount;
    float step = 0.25f;
    // From 10 to 20 stars the counter shows 11, 13, 16 and 20, with waits of 0.23, 0.21, 0.19 and
    // 0.17 s. The wait never drops below 0.1 s, and the min keeps the last step from overshooting.
    for(int more = 1; nowStarNum < targetStarCount; ++more)
    {
        step = std::max(step - 0.02f, 0.1f);
        nowStarNum = std::min(nowStarNum + more, targetStarCount);
        counter.m_Text_Num.SetText(ToText(nowStarNum));
        Tween(counter.m_Start, Property::Scale, {.x = more % 2 ? 1.2f : 1}).In(step);
        co_await Seconds(step);
    }
    // The loop may end on an odd step, which leaves the star enlarged at 1.2.
    Tween(counter.m_Start, Property::Scale, {.x = 1}).In(step);
    gui::PlayEffect(counter.m_EffectLoader, "WinStarEffect");
    counter.m_Multiplied.SetPaused(true);
    Tween(counter.m_Multiply_Num, Property::Alpha, {.x = 0}).In(1);
    co_await Seconds(1);
    Finish();
}

// Lifting nowStarNum to the target makes the loop in CountUp end after its current wait. The
// closing effects and Finish still run from there, so this must not leave the window itself.
void LevelSuccessUIWin_UIView::SkipCounting()
{
    nowStarNum = targetStarCount;
    ui().m_LevelSuccessCom.m_LevelSuccessUI.m_Text_Num.SetText(ToText(nowStarNum));
}

// ---- continuing ----

void LevelSuccessUIWin_UIView::Finish()
{
    if(ui().m_LevelSuccessCom.m_IsMustReturn.Page())
        Run(ContinueGame());
    else
        NextLevel();
}

// Shows no ad after a video, or if the level's ad was shown before this window.
Task<> LevelSuccessUIWin_UIView::ContinueGame()
{
    const InputLock lock(*this);
    GameController &game = GameEntry::GameController();
    StopWheel();
    // The ad is awaited before the game is closed, and the input lock keeps the buttons from
    // starting a second exit in the meantime.
    if(!isNoAd && !GameEntry::DataManager().ClassifyData.IsNormalInterAdVariation())
        co_await LevelAds::InterstitialAd(game.GetCurentGameMode());
    game.CloseGame();
    Close();
}

void LevelSuccessUIWin_UIView::NextLevel()
{
    StopWheel();
    // The level stays open behind the next screen; it is closed here only if that screen could not
    // be opened, so the player is not left in a finished level.
    if(!GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView, isNoAd ? GainState::AfterStars : GainState::NextTry))
        GameEntry::GameController().CloseGame();
    Close();
}
