#pragma once
#include "engine/base/Task.h"
#include "game/view/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_TargetEliminateItem.h"

// The progress of the level: a bar with a cart, or instead the panel of collect targets.
class HudTargets
{
public:
    HudTargets(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void InitConveyorTargetUI(const std::vector<Hud::Target> &targets);
    float Present(); // shows the panel in the middle of the screen first; returns the seconds until it moves to its place

    void RefreshProgressBar(int left);
    void PlayShopingCarAnimation() { ui.m_GameStageProgressBar.m_t0.Play(); }
    void RefreshConveyorTarget(int index, int left);
    void PlayClearConveyorAnimation(Vec2 place);
    void PlayConveyorEliminateAnimation(Vec2 place, int index, int left);
    Vec2 PlaceOf(int index) const; // in HUD coordinates

private:
    bool Has(int index) const { return index >= 0 && index < int(targets.size()); }
    GuiGameStage::UI_TargetEliminateItem &Item(int index) const; // -1: the item for all goods
    void PlaceCart();
    Task<> FlyGood(Vec2 start, int index, int copy, int left);

    GuiGameStage::UI_GameStageUI &ui;
    int goodsNum, goodsLeft;
    bool withAllGoods;                // the panel starts with the number of all goods, if those count too
    std::vector<Hud::Target> targets; // with the displayed counts
    Scope flights;
};
