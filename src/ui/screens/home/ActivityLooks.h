#pragma once
#include "activities/core/ActivityFace.h"
#include "frame/ActivityType.h"
#include "frame/ui/UISortingOrder.h"
#include <optional>
#include <span>
#include <vector>

class Activity;
namespace GuiGameStage
{
class UI_HomeUIActivityButton;
}

// How one kind of activity shows on its button, and what a tap on it opens. The button appears as soon as the game has an Activity of that
// kind; the numbers are those of its Face.
struct ActivityLook
{
    using Button = GuiGameStage::UI_HomeUIActivityButton;

    ActivityType type;
    std::optional<UISortingOrder> screen = {};  // unless the activity chooses one itself
    std::optional<UISortingOrder> preview = {}; // instead, while it cannot be played yet
    std::optional<int> openedWith = {};         // tells the screen that the player has asked for it
    const char *adPosition = nullptr;           // where analytics count the tap
    const char *guideStep = nullptr;            // and the tap that follows the arrow

    const char *time = nullptr;                             // the text that counts down
    const char *bar = nullptr;                              // shows count of limit
    void (*show)(Button &, const ActivityFace &) = nullptr; // when the records have changed
    void (*tick)(Button &, const ActivityFace &) = nullptr; // with the clock
    const char *rankIcon = nullptr;                         // has the arrows for a rank that has changed
    std::vector<const char *> motions = {};                 // transitions with which it asks for a look

    static std::span<const ActivityLook> All();
    static const ActivityLook *Find(ActivityType type); // null: it has no button
    static std::string TimeLeft(std::int64_t endTime);  // never less than nothing
    std::optional<UISortingOrder> ScreenFor(const Activity &activity) const;
    void Open() const;
};
