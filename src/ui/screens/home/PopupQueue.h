#pragma once
#include "activities/core/ActivityBase.h"
#include "engine/base/Task.h"
#include "engine/gui/Stage.h"
#include "frame/ui/UIManager.h"
#include "ui/screens/home/PopupOrder.h"
#include <map>
#include <optional>
#include <set>

class HomePage;

// Shows one after the other what has happened since the home screen was last open: every step that is due, in the order of PopupOrder.
// Between two of them nothing answers, and the play button rests. The queue can be stopped and restarted at any time, so a step must record
// that it ran, and grant its rewards, before it first waits. Steps register themselves with RegisterPopup.
class PopupQueue
{
public:
    explicit PopupQueue(HomePage &home) : home(home) {}
    void StartAutoPopWindow();
    void StopAutoPopWindow();   // leaves an open window open
    void PauseAutoPopWindow();  // for as long as the pre-level window is open
    void ResumeAutoPopWindow(); // starts again if it was running when it was paused
    bool Running() const { return !AutoPopCoroutine.Done(); }

    struct Step
    {
        bool ofActivity; // tests switch off all others that they do not name
        std::function<bool()> isDue;
        std::function<Task<>(PopupQueue &)> show;
    };
    static void Register(PopupOrder order, Step step); // asserts that the key is still free
    static std::map<PopupOrder, Step> &Steps();        // all that are registered
    static inline std::set<PopupOrder> skippedSteps;   // lets tests switch windows off

    // ---- for the steps ----

    HomePage &home;

    // Opens a window and waits until the player has closed it.
    template <class... Data> Task<> ShowWindow(UISortingOrder screen, Data... data)
    {
        GameEntry::UIManager().OpenUI(screen, data...);
        return UntilClosed(screen);
    }
    // Points at an activity's button until the player taps it. `tip` is a text key.
    Task<> ShowGuide(ActivityType activity, std::string tip);

    // These wait with input enabled. A step must not wait for the player in any other way.
    Task<> UntilClosed(UISortingOrder screen);
    Task<> UntilAllClosed(std::vector<UISortingOrder> screens); // until none of them shows
    Task<> WithInputEnabled(Task<> task);

    Task<> UntilFlightsHaveLanded();      // or a window has opened, because its cards stay in the air until the player taps
    Task<bool> RunStep(PopupOrder order); // false if it is not registered or not due; logs exceptions

private:
    class Busy;
    class PlayRests;
    Task<> AutoPopWindow();
    Task<> Pause();

    std::optional<gui::InputLock> untouchable; // only while the queue runs
    Task<> AutoPopCoroutine, IconAni, pause;
};

// Adds a step to the queue, from the file of its window:
//
//   static bool IsDue(ActivitySignIn &signIn) { ... }
//   static const RegisterPopup step(PopupOrder::SignIn, IsDue, UISortingOrder::SignInUI_UIView);
//
// A step that does more than open its window has a routine in place of the window's name:
//
//   static Task<> Show(PopupQueue &queue, ActivitySignIn &signIn) { ... }
//
// A step that takes an activity is skipped in a game without that activity. Tests skip all others that they do not name.
class RegisterPopup
{
public:
    RegisterPopup(PopupOrder order, bool (*isDue)(), Task<> (*show)(PopupQueue &)) { PopupQueue::Register(order, {false, isDue, show}); }

    template <class Asked, class Shown> RegisterPopup(PopupOrder order, bool (*isDue)(Asked &), Task<> (*show)(PopupQueue &, Shown &))
    {
        PopupQueue::Register(order,
                             {true, IfFound(isDue), [show](PopupQueue &queue) { return show(queue, *ActivityBase::Find<Shown>()); }});
    }

    template <class Asked> RegisterPopup(PopupOrder order, bool (*isDue)(Asked &), UISortingOrder window)
    {
        PopupQueue::Register(order, {true, IfFound(isDue), [window](PopupQueue &queue) { return queue.ShowWindow(window); }});
    }

private:
    template <class Asked> static std::function<bool()> IfFound(bool (*isDue)(Asked &))
    {
        return [isDue] {
            Asked *activity = ActivityBase::Find<Asked>();
            return activity && isDue(*activity);
        };
    }
};
