/*
 * Sets up the home button of the piggy bank, which shows the number of coins and, once the bank is
 * full, a bubble, a label and a bar.
 */
#include "engine/base/Text.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUIActivityButton.h"
#include "ui/screens/home/ActivityLook.h"

static void ShowCoins(ActivityLook::Button &button, const ActivityFace &face)
{
    // Tests for equality, so it relies on the count stopping at the limit: 1999 of 2000 is not
    // full, 2000 is.
    const bool full = face.count == face.limit;
    button.m_Text_NumInPig.SetText(ToText(face.count));
    button.m_PigIcon.m_Tex_Bubble.SetVisible(full);
    button.m_PigIcon.m_Text_Full.SetVisible(full);
    button.m_LittlePigPB.SetVisible(full);
    button.m_LittlePigPB.m_title.SetVisible(false);
    // The bar is visible only when the bank is full, so it needs no other value than its maximum.
    button.m_LittlePigPB.SetValue(button.m_LittlePigPB.Maximum());
}

// `openedWith` matches the 1 by which the window knows that the player opened it; the pop-up queue
// passes 0.
static const RegisterLook look({.type = ActivityType::LittlePig,
                                .screen = UISortingOrder::PiggyBankUIWin_UIView,
                                .openedWith = 1,
                                .adPosition = AdArea::PiggyBank,
                                .show = ShowCoins,
                                .motions = {"PigIcon.Ef_Light", "PigIcon.loader.Ef_Light"},
                                .progress = {.collectType = 2, .awaited = false, .alwaysSaves = true}});
