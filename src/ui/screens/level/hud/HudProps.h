#pragma once
#include "engine/base/Weak.h"
#include "game/view/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

// The five props below the tray, with their stock and price. A prop is only taken from the stock if it had an effect. With an empty stock,
// a tap buys and uses one, or opens a window that offers more.
class HudProps : public Trackable
{
public:
    HudProps(GuiGameStage::UI_GameStageUI &ui, const Hud::Look &look);

    void RefreshProp();
    void OnPropClick(PropType prop);
    void FlyToButton(PropType prop, Vec2 from); // shows a new prop flying to its button; `from` is a position on the stage

private:
    GuiGameStage::UI_PropBtn &Button(PropType prop) const;
    bool IsLocked(PropType prop) const { return Button(prop).m_IsLock.PageName() == "yes"; }
    void InitPropBtn(PropType prop) const;
    void Use(PropType prop);
    void PopPropShopUI(PropType prop);
    void ButProp(PropType prop);
    void OnClickWatchVideo(PropType prop);

    GuiGameStage::UI_GameStageUI &ui;
    PropType lastUsed = PropType::Tip;
    double lastUse = -1; // in game time
};
