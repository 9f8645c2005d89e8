#pragma once
#include "engine/base/Weak.h"
#include "game/flow/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

// The five props under the tray: how many the player has, what one costs, and what a tap does. Only one that has worked is taken from
// the stock. With none left a tap buys one and uses it, or leads to where there are more.
class HudProps : public Trackable
{
public:
    HudProps(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void RefreshProp();
    void OnPropClick(PropType prop);
    void FlyToButton(PropType prop, Vec2 from); // one that the player has got, from this place of the stage
    static int GetPropCost(PropType prop);

private:
    GuiGameStage::UI_PropBtn &Button(PropType prop) const;
    bool IsLocked(PropType prop) const { return Button(prop).m_IsLock.PageName() == "yes"; }
    void InitPropBtn(PropType prop) const;
    void Use(PropType prop);
    void PopPropShopUI(PropType prop);
    void ButProp(PropType prop);
    void OnClickWatchVideo(PropType prop);

    GuiGameStage::UI_GameStageUI &ui;
};
