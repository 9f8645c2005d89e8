/*
 * Registers the weekday task's home button with its time text, progress settings and the motions
 * of two icons. ShowDay selects the same theme page on the button's controller and on those of
 * both icons, so they agree.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowDay(ActivityLook::Button &button, const ActivityFace &face)
{
    for(gui::Controller *day : {&button.m_DayOfWeekType, &button.m_TuesdayIcon.m_DayOfWeekType, &button.m_ThursdayIcon.m_DayOfWeekType})
        day->Select(face.theme);
}

static const RegisterLook look({.type = ActivityType::DayOfWeek,
                                .screen = UISortingOrder::DayOfWeekActivityUI_UIView,
                                .time = "Text_InDayOfWeek",
                                .show = ShowDay,
                                .motions = {"TuesdayIcon.t0", "ThursdayIcon.t0"},
                                .progress = {.collectType = 2}});
