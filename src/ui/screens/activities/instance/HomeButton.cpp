/*
 * Registers how the home button of ActivityType::ActivityInstance looks: a static RegisterLook
 * holds the settings, and its show callback makes the icon's red tip follow face.ready.
 */
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowRedDot(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_InstanceIconCom.m_InstanceRedTip.SetVisible(face.ready);
}

static const RegisterLook look({.type = ActivityType::ActivityInstance,
                                .time = "Text_Instance",
                                .show = ShowRedDot,
                                .progress = {.collectType = 9, .mirrored = true, .alwaysSaves = true}});
