/*
 * Registers the look of the team shopping button. ShowPrize marks a waiting reward and tells the
 * icon which half of its parent it is in.
 */
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

using Button = ActivityLook::Button;

static void ShowPrize(Button &button, const ActivityFace &face)
{
    button.m_TeamShoppingIcon.m_hasReward.Select(face.waiting > 0 ? "yes" : "no");
    // In a parent 1000 wide the middle is 500, so a button at 700 selects right, and one at
    // exactly 500 selects left.
    button.m_TeamShoppingIcon.m_leftOrRight.Select(button.X() > button.Parent()->Width() / 2 ? "right" : "left");
}

static const RegisterLook look({.type = ActivityType::ActivityTeamShopping,
                                .time = "Text_TeamShopping",
                                .show = ShowPrize,
                                .motions = {"TeamShoppingIcon.Ef_Jump", "TeamShoppingIcon.Tag.Ef_Move"},
                                .progress = {.collectType = 7, .mirrored = true, .landed = nullptr}});
