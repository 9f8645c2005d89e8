/*
 * Registers the weekday window as a home popup that is due when AutoPopUp says so.
 */
#include "activities/weekday/ActivityDayOfWeek.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivityDayOfWeek &task) { return task.AutoPopUp(); }

static const RegisterPopup step(PopupOrder::DayOfWeek, IsDue, UISortingOrder::DayOfWeekActivityUI_UIView);
