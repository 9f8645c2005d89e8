#pragma once
#include "engine/base/Task.h"
#include "game/view/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

// Effects that fly over the board, and the counters of stars and gold that they update. Each effect creates and removes its own component.
// All effects end with the HUD, and nothing waits for them. Positions are in HUD coordinates.
class HudEffects
{
public:
    HudEffects(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void PlayEliminateAnimation(Vec2 place);
    void PlayAddStarAnimation(Vec2 place, int count, int endValue) { flights.Run(PlayOneAddStarAnimation(place, count, endValue)); }
    void PlayGoldAnimation(Vec2 place, int goldCount, bool isIceBlock);
    void PlayBombExplode(Vec2 place) { flights.Run(Burst(place, "BombExplodeAni", 1)); }
    void PlayRevertAnimation(Vec2 place);
    void PlayBreakBoardAnimation(Vec2 place);
    void PlayStartAddOneZoneAnimation(Vec2 slot) { flights.Run(FlyToken(slot)); }
    void PlayTargetCollectAnimation(Vec2 start, Vec2 lock) { flights.Run(FlyToLock(start, lock)); }

private:
    Task<> PlayOneAddStarAnimation(Vec2 start, int count, int endValue);
    void UpdateStarNum(int endValue);
    Task<> PropFlyAnimation(Vec2 start, int goldCount);
    Task<> FlyToken(Vec2 slot);
    Task<> FlyToLock(Vec2 start, Vec2 lock);
    void PlayLockOpenEffect(Vec2 lock);
    Task<> Burst(Vec2 place, std::string effect, float seconds);

    GuiGameStage::UI_GameStageUI &ui;
    int lookType; // 0: no theme
    Scope flights;
};
