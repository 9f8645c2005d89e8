#include "game/flow/ClockDisplay.h"
#include "game/view/Hud.h"
#include "game/view/RunningLevel.h"
#include <cmath>

void ClockDisplay::Stop()
{
    routines.Cancel();
    TweenTextValueCoroutine.Cancel();
}

void ClockDisplay::Step(bool isPaused)
{
    UpdateFrost(isPaused);
    if(game.clock.IsTimed() && TweenTextValueCoroutine.Done())
        game.hud->RefreshTimeCom(std::max(0.f, game.clock.Left()));
    if(game.combo.Step(game.clock.gameRunTimeWithForzen))
        game.hud->HideCombo();
    else if(game.combo.comboCount)
        game.hud->ShowCombo(game.combo.Window(), game.combo.Left(game.clock.gameRunTimeWithForzen));
}

// The frost effect follows the clock: it pauses with it, disappears when the level is over, and resumes if the level continues.
void ClockDisplay::UpdateFrost(bool isPaused)
{
    Hud &hud = *game.hud;
    if(game.level->isGameOver)
        hud.StopFrostAnimation();
    else if(game.clock.IsFrozen() && !hud.IsGameFrozenPlaying())
        hud.PlayFrostAnimation(game.clock.FrozenLeft());
    else if(!game.clock.IsFrozen() && hud.IsGameFrozenPlaying())
    {
        hud.StopFrostAnimation();
        if(game.stopWatchTime < 10) // the timer swings for ten seconds, less the bonus seconds
            hud.PlayStopWatchAnimation(10 - game.stopWatchTime);
    }
    hud.SetFrostPaused(isPaused);
}

// The timer is paused while the stopwatch flies to it and the text counts up.
Task<> ClockDisplay::PlayGainTimeAnimation(Vec2 pixel)
{
    constexpr float bonus = 10, flightTime = 0.45f, countTime = 0.5f;
    game.clock.PauseGameCanPlay(flightTime, false);
    game.hud->PlayRevertAnimation(pixel);
    AddGameTime(bonus);
    if(!game.clock.IsTimed())
        co_return;
    game.hud->PlayAddTimeAnimation(pixel, flightTime);
    const float after = game.clock.Left(), before = after - bonus;
    TweenTextValueCoroutine = TweenTextValue(flightTime + countTime, 1, before, before);
    co_await Seconds(flightTime);
    game.clock.PauseGameCanPlay(countTime, true);
    TweenTextValueCoroutine = TweenTextValue(countTime, 10, before, after);
    co_await Seconds(countTime);
    game.hud->PlayTimeAddAnimation(int(bonus));
}

void ClockDisplay::AddGameTime(float addTime)
{
    game.stopWatchTime += addTime;
    game.clock.AddTime(addTime);
}

// Moves the timer's text from one value to another in `count` steps.
Task<> ClockDisplay::TweenTextValue(float time, int count, float startTime, float endTime)
{
    for(int step = 1; step <= count; ++step)
    {
        game.hud->RefreshTimeCom(std::lerp(startTime, endTime, float(step) / float(count)));
        co_await Seconds(time / float(count));
    }
}
