#pragma once
#include "engine/base/Task.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/common/GuideCover.h"
#include "ui/screens/home/ActivityButtons.h"
#include <optional>

// Guides on the home screen. Each leaves only one button usable, and disappears together with it.
class HomeGuides : public Trackable
{
public:
    HomeGuides(GuiGameStage::UI_MainMenu &screen, const ActivityButtons &buttons) : screen(screen), buttons(buttons) {}

    // Ends when the activity's button is tapped or disappears, or immediately if there is none. Cancelling it removes the guide. `tip` is a
    // text key.
    Task<> PlayGuideTipAnimationByType(ActivityType activityType, std::string tip);
    void StopGuideTipAnimation();
    ActivityType Guided() const { return arrowGuidingActivityType; } // Null if no guide to an activity is shown

    // Points at the album button for the first cards, until the player opens the album.
    void PlayCardGuideAnimation();
    void StopCardGuideAnimation() { cardGuide.reset(); }

private:
    GuiGameStage::UI_MainMenu &screen;
    const ActivityButtons &buttons;
    ActivityType arrowGuidingActivityType = ActivityType::Null;
    std::optional<GuideCover> activityGuide, cardGuide;
};
