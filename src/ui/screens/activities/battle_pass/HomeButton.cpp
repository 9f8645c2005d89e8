/*
 * Registers how the battle pass appears on the home screen: its screens, its time text, its
 * progress settings and a handler that shows the number of waiting prizes on a red dot.
 */
#include "engine/base/Text.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowPrizes(ActivityLook::Button &button, const ActivityFace &face)
{
    // A locked button hides the dot and its number even while prizes are waiting.
    const bool red = face.waiting != 0 && button.m_IsLock.PageName() == "unlocked";
    button.m_RedDotBG.SetVisible(red);
    button.m_RedDotNum.SetVisible(red);
    button.m_RedDotNum.SetText(ToText(face.waiting));
}

static const RegisterLook look({.type = ActivityType::BattlePass,
                                .screen = UISortingOrder::BattlePassActivityUI_UIView,
                                .preview = UISortingOrder::BattlePassStartUI_UIView,
                                .adPosition = AdArea::BattlePass,
                                .time = "Text_InBattlePass",
                                .show = ShowPrizes,
                                .progress = {.collectType = 4, .alwaysSaves = true}});
