/*
 * Registers the daily challenge's look: its activity type, screen and first guide step.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/ActivityLook.h"

static const RegisterLook look({.type = ActivityType::DailyChallenge,
                                .screen = UISortingOrder::DailyActivityUI_UIView,
                                .guideStep = "每日挑战第一步指引"});
