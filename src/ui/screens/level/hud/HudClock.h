#pragma once
#include "game/view/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

// The remaining time: its digits, the red alarm in the last half minute, and the frost while it is frozen.
class HudClock
{
public:
    HudClock(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void RefreshTimeCom(float remainTime);
    void PlayAddTimeAnimation(Vec2 place, float time);
    void PlayTimeAddAnimation(int num);

    void PlayFrostAnimation(float seconds);
    void StopFrostAnimation();
    bool IsGameFrozenPlaying() const { return isFrozen; }
    void PlayStopWatchAnimation(float startTime);
    void SetPaused(bool paused);

private:
    void ShowLook();

    GuiGameStage::UI_GameStageUI &ui;
    int shownSeconds = -1;
    bool isFrozen = false;
};
