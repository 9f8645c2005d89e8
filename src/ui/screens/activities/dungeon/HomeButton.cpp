/*
 * Registers how the dungeon's button on the home screen looks and which windows belong to it, and
 * selects the icon page that matches the theme of the running dungeon.
 */
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowTheme(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_ActivityDungeonIcon.m_DungeonType.Select(face.theme);
}

static const RegisterLook look({.type = ActivityType::ActivityDungeon,
                                .screen = UISortingOrder::DungeonUI_UIView,
                                .preview = UISortingOrder::DungeonPopUI_UIView,
                                .time = "Text_InActivityDungeon",
                                .show = ShowTheme});
