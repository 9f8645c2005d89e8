/*
 * Fetches the activity's data and tells whether a set's board, start, matching or result screen
 * shows, leaving out the rules.
 */
#include "ui/screens/activities/cross_river/RiverScreen.h"

ActivityCrossRiver &CrossRiver() { return GameEntry::DataManager().Get<ActivityCrossRiver>(); }

bool RiverLook::AnyShowing() const
{
    for(const UISortingOrder screen : {board, start, matching, result})
        if(GameEntry::UIManager().GetShowingUI(screen))
            return true;
    return false;
}
