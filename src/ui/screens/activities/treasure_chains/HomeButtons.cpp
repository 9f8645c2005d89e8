/*
 * Registers the looks of the home buttons of two treasure chains, each tying an activity type to
 * its window, its advertising position, the key of its time text and a function that sets its
 * icon.
 */
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

using Button = ActivityLook::Button;

// The two functions differ because each icon is its own member with its own controller, though
// both take the page from face.theme.
static void ShowFestival(Button &button, const ActivityFace &face) { button.m_EndlessTreasureIcon.m_Ctrl_Festival.Select(face.theme); }
static void ShowTheme(Button &button, const ActivityFace &face) { button.m_NewTreasureIcon.m_Ctrl_Theme.Select(face.theme); }

static const RegisterLook endless({.type = ActivityType::EndlessTreasure,
                                   .screen = UISortingOrder::EndlessTreasureUI_UIView,
                                   .adPosition = AdArea::EndlessTreasure,
                                   .time = "Text_EndlessTreasureTime",
                                   .show = ShowFestival});
static const RegisterLook newTreasure({.type = ActivityType::NewTreasure,
                                       .screen = UISortingOrder::NewTreasureUI_UIView,
                                       .adPosition = "广告区新宝藏",
                                       .time = "Text_NewTreasureTime",
                                       .show = ShowTheme});
