#include "ui/screens/activities/cross_river/RiverScreen.h"
#include "frame/TimeComponent.h"

ActivityCrossRiver &CrossRiver() { return GameEntry::DataManager().Get<ActivityCrossRiver>(); }

std::string TimeUntil(std::int64_t endTime)
{
    return TimeComponent::GetTimeStringLimitTime(double(std::max<std::int64_t>(endTime - TimeComponent::Ts(), 0)));
}

bool RiverLook::AnyShowing() const
{
    for(const UISortingOrder screen : {board, start, matching, result})
        if(GameEntry::UIManager().GetShowingUI(screen))
            return true;
    return false;
}
