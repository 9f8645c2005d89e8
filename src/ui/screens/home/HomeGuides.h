#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/home/ActivityButtons.h"

// Stretches a guide's dark mask over the whole screen, wherever its parent is.
void CoverScreen(gui::Object &mask);

// Guide arrows on the home screen, which is dimmed except for one button. An arrow disappears together with its button.
class HomeGuides : public Trackable
{
public:
    HomeGuides(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page, const ActivityButtons &buttons);

    // Ends when the activity's button is tapped or disappears, or immediately if there is none. Cancelling it removes the arrow.
    Task<> PlayGuideTipAnimationByType(ActivityType activityType);
    void StopGuideTipAnimation();
    void SetArrowGuideTipUI();                                       // call after the buttons have moved
    ActivityType Guided() const { return arrowGuidingActivityType; } // Null if no arrow is shown

    // Points at the album button for the first cards, until the player opens the album.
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
