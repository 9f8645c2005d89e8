/*
 * Registers the activity's home button, whose tick handler switches the icon's red tip on
 * `face.ready`.
 */
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowRedDot(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_CrossRvierIcon.m_Ctrl_RedTip.Select(face.ready ? "yes" : "no");
}

static const RegisterLook look({.type = ActivityType::CrossRiver, .time = "Text_CrossRiver", .tick = ShowRedDot});
