/*
 * Registers the dig's entry on the home screen at static initialization: the window and preview it
 * leads to, its time text, its red dot and its progress settings.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/ActivityLook.h"

static const RegisterLook look({.type = ActivityType::TreasureHunting,
                                .screen = UISortingOrder::TreasureHuntingUI_UIView,
                                .preview = UISortingOrder::PreviewTreasureHuntingUI_UIView,
                                .time = "Text_TreasureHunting",
                                .show = ActivityLook::ShowRedDot,
                                .progress = {.collectType = 8, .awaited = false}});
