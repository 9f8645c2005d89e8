#pragma once
#include "engine/base/Task.h"
#include "game/flow/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_TargetEliminateItem.h"

// How far the level has come: the bar with its cart, or in its place the panel of the goods to be found.
class HudTargets
{
public:
    HudTargets(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void InitConveyorTargetUI(const std::vector<Hud::Target> &targets);
    float Present(); // large, in the middle of the screen; gives the seconds until the panel makes way

    void RefreshProgressBar(int left);
    void PlayShopingCarAnimation() { ui.m_GameStageProgressBar.m_t0.Play(); }
    void RefreshConveyorTarget(int index, int left);
    void PlayClearConveyorAnimation(Vec2 place);
    void PlayConveyorEliminateAnimation(Vec2 place, int index, int left);
    Vec2 PlaceOf(int index) const; // in the HUD

private:
    bool Has(int index) const { return index >= 0 && index < int(targets.size()); }
    GuiGameStage::UI_TargetEliminateItem &Item(int index) const; // -1: that of all goods
    void PlaceCart();
    Task<> FlyGood(Vec2 start, int index, int copy, int left);

    GuiGameStage::UI_GameStageUI &ui;
    int goodsNum, goodsLeft;
    bool withAllGoods;                // in front of the targets stands the number of all goods, where those count too
    std::vector<Hud::Target> targets; // with the counts that are seen
    Scope flights;
};
