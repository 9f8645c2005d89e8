/*
 * Registers how the home page presents the streak climb: which windows its button opens, which
 * text its time uses and how its icon is filled. ShowStreak is passed as a callback and writes the
 * face's count and theme into the button.
 */
#include "engine/base/Text.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowStreak(ActivityLook::Button &button, const ActivityFace &face)
{
    button.m_StreakClimbIcon.m_Jewel.m_Text_Index.SetText(ToText(face.count));
    button.m_StreakClimbIcon.m_SkinType.Select(face.theme);
}

static const RegisterLook look({.type = ActivityType::ActivityStreakClimb,
                                .screen = UISortingOrder::StreakClimbUI_UIView,
                                .preview = UISortingOrder::PreviewStreakClimbUI_UIView,
                                .time = "Text_StreakClimb",
                                .show = ShowStreak,
                                .progress = {.collectType = 6}});
