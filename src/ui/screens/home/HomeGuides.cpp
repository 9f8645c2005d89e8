/*
 * Shows guides that point at buttons, one for activities and one for the album. The guided type
 * and its cover are set and cleared together.
 */
#include "ui/screens/home/HomeGuides.h"

Task<> HomeGuides::PlayGuideTipAnimationByType(ActivityType activityType, std::string tip)
{
    struct Guide
    {
        // Weak, because the home screen may be destroyed before the task.
        Weak<HomeGuides> guides;
        ActivityType type;
        bool Shows() const { return guides && guides->Guided() == type; }
        ~Guide()
        {
            // Also runs on cancellation. A guide that has meanwhile moved to another type is left
            // alone.
            if(Shows())
                guides->StopGuideTipAnimation();
        }
    };
    if(!buttons.GetButtonByType(activityType))
        co_return;
    // Searched anew each time, so a removed button gives null and ends the loop below.
    const auto findButton = [this, activityType]() -> gui::Object * {
        ActivityButtons::Button *button = buttons.GetButtonByType(activityType);
        return button ? &button->m_BG : nullptr;
    };
    activityGuide.emplace(screen, findButton, tip);
    arrowGuidingActivityType = activityType;
    const Guide guide{*this, activityType};
    while(guide.Shows() && findButton())
        co_await NextFrame();
}

void HomeGuides::StopGuideTipAnimation()
{
    arrowGuidingActivityType = ActivityType::Null;
    activityGuide.reset();
}

void HomeGuides::PlayCardGuideAnimation()
{
    if(screen.m_MenuType.PageName() != "album") // the button of the open page ignores taps
        cardGuide.emplace(
            screen, [this] { return &screen.m_BottomCom.m_Btn_Bottom1.m_icon; }, "New cards!");
}
