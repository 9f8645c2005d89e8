#pragma once
#include "engine/base/Task.h"
#include "engine/gui/Stage.h"
#include "frame/ui/UIManager.h"
#include <optional>

class HomePage;

// Tells the player, one thing after the other, what has happened while the home screen was away. It may be stopped and started at any time:
// all that it shows is the player's already, and is told once. While it is at work nothing can be touched but the window that it shows.
// What there is to tell stands in PopupSteps.cpp.
class PopupQueue
{
public:
    explicit PopupQueue(HomePage &home) : home(home) {}
    void StartAutoPopWindow();
    void StopAutoPopWindow(); // a window that it has opened stays
    bool Running() const { return !AutoPopCoroutine.Done(); }

    struct Step
    {
        const char *name;
        bool (*isDue)();
        Task<> (*show)(PopupQueue &queue);
    };

    // ---- for its steps ----

    HomePage &home;

    // Waits until the player has closed it. A window that this game does not have is passed over.
    template <class... Data> Task<> ShowWindow(UISortingOrder screen, Data... data)
    {
        GameEntry::UIManager().OpenUI(screen, data...);
        return UntilClosed(screen);
    }
    Task<> UntilClosed(UISortingOrder screen);
    Task<> WithThePlayer(Task<> task); // who may touch the screen until it ends

private:
    static const std::vector<Step> &Steps();
    Task<> AutoPopWindow();

    std::optional<gui::InputLock> untouchable;
    Task<> AutoPopCoroutine, IconAni;
};
