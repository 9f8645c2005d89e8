/*
 * Registers the look of the turntable activity's home button, whose tick writes the face's count
 * and limit as one text, such as 3/10.
 */
#include "engine/base/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowSpins(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_Text_TurnTable.SetText(Format("{0}/{1}", face.count, face.limit));
}

static const RegisterLook look({.type = ActivityType::ActivityTurnTable,
                                .screen = UISortingOrder::ActivityTurnTableUI_UIView,
                                .tick = ShowSpins});
