#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/home/ActivityButtons.h"

// Guide arrows on the home screen: everything is dimmed but one button. An arrow disappears with the button that it points at.
class HomeGuides : public Trackable
{
public:
    HomeGuides(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page, const ActivityButtons &buttons);

    // Ends when the activity's button was tapped or has gone, at once when there is none. Cancelling the routine removes the arrow.
    Task<> PlayGuideTipAnimationByType(ActivityType activityType);
    void StopGuideTipAnimation();
    void SetArrowGuideTipUI();                                       // after the buttons have moved
    ActivityType Guided() const { return arrowGuidingActivityType; } // Null: no arrow shows

    // To the album, for the first cards. It stays until the player has gone there.
    void PlayCardGuideAnimation();
    void StopCardGuideAnimation();

private:
    void LowerButton();

    GuiGameStage::UI_MainMenu &screen;
    GuiGameStage::UI_HomeUI &page;
    const ActivityButtons &buttons;
    ActivityType arrowGuidingActivityType = ActivityType::Null;
    ActivityButtons::Button *arrowGuidingBtn = nullptr;
};
