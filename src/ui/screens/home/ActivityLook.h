#pragma once
#include "activities/core/ActivityFace.h"
#include "engine/base/Task.h"
#include "frame/ActivityType.h"
#include <map>
#include <optional>
#include <vector>

class ActivityBase;
enum class UISortingOrder;
namespace GuiGameStage
{
class UI_HomeUIActivityButton;
}

// How the progress of the last levels jumps into an activity's button at the return home. See ActivityBase::TakeButtonProgress().
struct ProgressJump
{
    using Button = GuiGameStage::UI_HomeUIActivityButton;
    static void Pulse(Button &);

    int collectType = 0;      // page with the picture of the jumping item, unless ButtonProgress names an icon
    bool mirrored = false;    // in the left column, so that the item faces its direction
    bool awaited = true;      // the windows that open by themselves wait until it has landed
    bool alwaysSaves = false; // saves the progress even without a button; the others keep it until it can be shown
    void (*landed)(Button &) = Pulse;
    Task<> (*meanwhile)(Button &, ButtonProgress) = nullptr;
};

// How one kind of activity is drawn on its button, and which screen a tap opens. The values come from ActivityBase::Face().
struct ActivityLook
{
    using Button = GuiGameStage::UI_HomeUIActivityButton;

    ActivityType type;
    std::optional<UISortingOrder> screen = {};            // unless SelectOpenUI handles the tap
    std::optional<UISortingOrder> preview = {};           // opened instead while the activity is locked
    std::optional<UISortingOrder> (*instead)() = nullptr; // if it returns a screen, that one opens
    std::optional<int> openedWith = {};                   // passed to the screen
    const char *adPosition = nullptr;                     // analytics name of the tap
    const char *guideStep = nullptr;                      // analytics name of a tap on the guide arrow

    // For a button without a page in HomeUIActivityButton.svg: a picture of GuiGameStage, such as "activities/race". Under it stands the
    // time left, or else the count, and above it a red dot while something waits.
    const char *icon = nullptr;
    const char *time = nullptr;                             // the text that counts down
    const char *bar = nullptr;                              // progress bar that shows count and limit
    void (*show)(Button &, const ActivityFace &) = nullptr; // called when the activity's data has changed
    void (*tick)(Button &, const ActivityFace &) = nullptr; // called every second
    const char *rankIcon = nullptr;                         // icon with arrows that show a changed rank
    std::vector<const char *> motions = {};                 // idle transitions that attract attention
    ProgressJump progress = {};

    static void ShowRedDot(Button &, const ActivityFace &); // a number while prizes are waiting, or "!" when the activity is ready

    static const std::map<ActivityType, ActivityLook> &All();
    static const ActivityLook *Find(ActivityType type); // null: it has no button
    std::optional<UISortingOrder> ScreenFor(const ActivityBase &activity) const;
    void Open() const;
};

// Gives a kind of activity its button, from the folder of its windows:
//
//   static const RegisterLook look({.type = ActivityType::LittlePig, .screen = UISortingOrder::PiggyBankUIWin_UIView});
class RegisterLook
{
public:
    explicit RegisterLook(ActivityLook look);
};
