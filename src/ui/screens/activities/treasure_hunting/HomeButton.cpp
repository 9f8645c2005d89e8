#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowRedDot(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_RedTip.SetVisible(face.waiting > 0 || face.ready);
    button.m_RedTip.m_n1.SetText(face.waiting > 0 ? ToText(face.waiting) : "!");
}

static const RegisterLook look({.type = ActivityType::TreasureHunting,
                                .screen = UISortingOrder::TreasureHuntingUI_UIView,
                                .preview = UISortingOrder::PreviewTreasureHuntingUI_UIView,
                                .time = "Text_TreasureHunting",
                                .show = ShowRedDot,
                                .progress = {.collectType = 8, .awaited = false}});
