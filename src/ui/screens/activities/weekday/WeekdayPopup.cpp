#include "activities/weekday/ActivityDayOfWeek.h"
#include "ui/screens/home/PopupQueue.h"

static bool IsDue(ActivityDayOfWeek &task) { return task.AutoPopUp(); }
static Task<> Show(PopupQueue &queue, ActivityDayOfWeek &) { return queue.ShowWindow(UISortingOrder::DayOfWeekActivityUI_UIView); }

static const RegisterPopup step(PopupOrder::DayOfWeek, IsDue, Show);
