#pragma once
#include "activities/core/ActivityBase.h"
#include "engine/base/Task.h"
#include "frame/ui/UIManager.h"
#include "ui/screens/home/PopupOrder.h"
#include <map>
#include <set>

class HomePage;

enum class PopupKind
{
    Earned,     // shown at the next return home, whatever else opens
    Lesson,     // holds the player for some taps; waits like an invitation, opens alone after a won level, and only one at each return
    Invitation, // what begins or ends with the calendar; waits for another return home once enough windows have opened
    Offer       // anything for money or a video; waits like an invitation, and only one opens each time that the player comes home
};

// Shows one after the other what has happened since the home screen was last open. The play button always answers. It stops the queue, and
// what was not shown waits for the next return. Other buttons rest while something is shown. The queue can be stopped and restarted at any
// time, so a step must record that it ran, and grant its rewards, before it first waits. Steps register themselves with RegisterPopup. It
// opens one offer and one lesson at most, and after a few windows only what the player has earned. The rest waits until the player comes
// home again.
class PopupQueue
{
public:
    explicit PopupQueue(HomePage &home) : home(home) {}
    void BeginVisit() { openedWindows = 0, hasOffered = hasTaught = false; } // the player has come home
    void StartAutoPopWindow();
    void StopAutoPopWindow(); // leaves an open window open
    void PauseAutoPopWindow();
    void ResumeAutoPopWindow(); // starts again if it was running when it was paused
    bool Running() const { return !AutoPopCoroutine.Done(); }

    struct Step
    {
        PopupKind kind;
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
    // These wait with input enabled.
    Task<> UntilClosed(UISortingOrder screen);
    Task<> UntilAllClosed(std::vector<UISortingOrder> screens); // until none of them shows
    Task<> WithInputEnabled(Task<> task);

    Task<bool> RunStep(PopupOrder order); // false if it is not registered or not due; logs exceptions

private:
    Task<> AutoPopWindow();
    bool HasToWait(PopupKind kind) const;
    bool IsLessonDue() const;
    Task<> RunUnlessItWaits(PopupOrder order, PopupKind kind);
    Task<> CountWindows();

    static constexpr int enoughWindows = 4;
    static constexpr double calm = 0.4; // seconds

    int openedWindows = 0; // since the player came home
    bool hasOffered = false, hasTaught = false;
    bool isPaused = false;
    Task<> AutoPopCoroutine, IconAni;
};

// Adds a step to the queue, from the file of its window:
//
//   static bool IsDue(ActivitySignIn &signIn) { ... }
//   static const RegisterPopup step(PopupOrder::SignIn, PopupKind::Earned, IsDue, UISortingOrder::SignInUI_UIView);
//
// A step that does more than open its window has a routine in place of the window's name:
//
//   static Task<> Show(PopupQueue &queue, ActivitySignIn &signIn) { ... }
//
// A step that takes an activity is skipped in a game without that activity. Tests skip all others that they do not name.
class RegisterPopup
{
public:
    RegisterPopup(PopupOrder order, PopupKind kind, bool (*isDue)(), Task<> (*show)(PopupQueue &))
    {
        PopupQueue::Register(order, {kind, false, isDue, show});
    }

    template <class Asked, class Shown>
    RegisterPopup(PopupOrder order, PopupKind kind, bool (*isDue)(Asked &), Task<> (*show)(PopupQueue &, Shown &))
    {
        PopupQueue::Register(order,
                             {kind, true, IfFound(isDue), [show](PopupQueue &queue) { return show(queue, *ActivityBase::Find<Shown>()); }});
    }

    template <class Asked> RegisterPopup(PopupOrder order, PopupKind kind, bool (*isDue)(Asked &), UISortingOrder window)
    {
        PopupQueue::Register(order, {kind, true, IfFound(isDue), [window](PopupQueue &queue) { return queue.ShowWindow(window); }});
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
