#pragma once
#include "activities/core/ActivityFace.h"
#include "frame/ActivityType.h"
#include "frame/ui/UISortingOrder.h"
#include <optional>
#include <span>
#include <vector>

class ActivityBase;
namespace GuiGameStage
{
class UI_HomeUIActivityButton;
}

// How one kind of activity is drawn on its button, and which screen a tap opens. The values come from ActivityBase::Face().
struct ActivityLook
{
    using Button = GuiGameStage::UI_HomeUIActivityButton;

    ActivityType type;
    std::optional<UISortingOrder> screen = {};  // unless SelectOpenUI handles the tap
    std::optional<UISortingOrder> preview = {}; // opened instead while the activity is locked
    std::optional<int> openedWith = {};         // passed to the screen
    const char *adPosition = nullptr;           // analytics name of the tap
    const char *guideStep = nullptr;            // analytics name of a tap on the guide arrow

    const char *time = nullptr;                             // the text that counts down
    const char *bar = nullptr;                              // progress bar that shows count and limit
    void (*show)(Button &, const ActivityFace &) = nullptr; // called when the activity's data has changed
    void (*tick)(Button &, const ActivityFace &) = nullptr; // called every second
    const char *rankIcon = nullptr;                         // icon with arrows that show a changed rank
    std::vector<const char *> motions = {};                 // idle transitions that attract attention

    static std::span<const ActivityLook> All();
    static const ActivityLook *Find(ActivityType type); // null: it has no button
    std::optional<UISortingOrder> ScreenFor(const ActivityBase &activity) const;
    void Open() const;
};
