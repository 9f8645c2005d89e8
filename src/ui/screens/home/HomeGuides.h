#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/home/ActivityButtons.h"

// The arrows that lead to something new on the home screen: all is dimmed but one button. None outlasts what it points at, so the player is
// never left in the dark.
class HomeGuides : public Trackable
{
public:
    HomeGuides(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page, const ActivityButtons &buttons);

    // Ends when the activity's button was tapped or has gone, at once when there is none. Who ends the routine takes the arrow away, too.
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
