/*
 * Draws the remaining time, its alarm and the frost. RefreshTimeCom may be called as often as the
 * caller likes, since it works only when the whole second changes. ShowLook derives the look from
 * isFrozen and the visibility of the alarm, so it must be called after either of them changes.
 */
#include "ui/screens/level/hud/HudClock.h"
#include "engine/base/Text.h"
#include "engine/gui/Tween.h"
#include "frame/EffectConfig.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "ui/GuiGameStage/UI_GameStageNumFloat.h"
#include "ui/GuiGameStage/UI_TimeBreakAnimation.h"
#include "ui/screens/level/hud/HudSpace.h"
#include <algorithm>

HudClock::HudClock(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look) : ui(ui)
{
    ui.m_TimeCom.SetVisible(look.time > 0);
    if(look.time > 0)
        RefreshTimeCom(look.time);
}

void HudClock::RefreshTimeCom(float remainTime)
{
    const int seconds = int(remainTime);
    // The exchange stores the new second while comparing it with the old one: 12.9 and 12.1 both
    // give 12, and the second call returns here. The initial -1 lets the first time through.
    if(seconds == std::exchange(shownSeconds, seconds))
        return;
    const std::string digits = TimeComponent::GetTimeString(seconds);
    ui.m_TimeCom.m_Title.SetText(digits);
    ui.m_TimeCom.m_AnimationTitle.SetText(digits);

    gui::Object &alarm = ui.m_CountTime;
    // The alarm starts at 30 and stops again if added time lifts the clock to 31 or more. Acting
    // only on a change keeps the blinking from starting afresh each second.
    if(const bool hurry = seconds < 31; hurry != alarm.Visible())
    {
        alarm.SetVisible(hurry);
        alarm.SetAlpha(0);
        // The blinking repeats without end, so it has to be stopped by hand before the alarm goes
        // out.
        gui::StopTweens(alarm);
        if(hurry)
            gui::Tween(alarm, gui::Property::Alpha, {.x = 1}).In(EffectConfig::RedTime.Value(), gui::Ease::SineInOut).Repeat(-1, true);
        ShowLook();
    }
}

void HudClock::PlayAddTimeAnimation(Vec2 place, float time)
{
    auto &watch = PutInto<GuiGameStage::UI_TimeBreakAnimation>(ui, place - Vec2{0, 20});
    const Vec2 end = ui.FromStage(ui.m_TimeCom.m_Title.Center());
    watch.SetScale(0.5f);
    gui::Tween(watch, gui::Property::Position, {.x = end.x, .y = end.y}).In(time, gui::Ease::Linear).Then([&watch] {
        watch.RemoveFromParent();
    });
}

void HudClock::PlayTimeAddAnimation(int num)
{
    auto &timer = ui.m_TimeCom;
    auto &number = PutInto<GuiGameStage::UI_GameStageNumFloat>(ui, timer.ToOther(ui, {timer.Width() + 55, timer.Height() / 2}));
    timer.m_t0.Play();
    number.m_Text_Num.SetText("+" + Format(GameEntry::LanguageData().GetLocalization("{0}s"), num));
    number.m_Ef_Float.Play([&number] { number.RemoveFromParent(); });
}

// Frost takes precedence: with 10 seconds left on a frozen clock, the look is still "frozen".
void HudClock::ShowLook() { ui.m_TimeCom.m_Look.Select(isFrozen ? "frozen" : ui.m_CountTime.Visible() ? "hurry" : "running"); }

// The frost melts at the end of this time.
void HudClock::PlayFrostAnimation(float seconds)
{
    isFrozen = true;
    ShowLook();
    ui.m_t1.Stop();
    ui.m_TimeCom.m_t0.Play();
    ui.m_Frost.SetVisible(true);
    ui.m_Frost.SetAlpha(1);
    // Starts late enough to end with the frost: a transition of 10 seconds for a frost of 8 starts
    // at 2. If the frost is longer than the transition, it plays from 0 and ends early.
    ui.m_t0.Play({.from = std::max(0.f, ui.m_t0.Length() - seconds)});
}

void HudClock::StopFrostAnimation()
{
    isFrozen = false;
    ShowLook();
    ui.m_t0.Stop();
    ui.m_t1.Stop();
    ui.m_Frost.SetVisible(false);
}

void HudClock::PlayStopWatchAnimation(float startTime) { ui.m_t1.Play({.from = std::max(0.f, ui.m_t1.Length() - startTime)}); }

void HudClock::SetPaused(bool paused)
{
    ui.m_t0.SetPaused(paused);
    ui.m_t1.SetPaused(paused);
}
