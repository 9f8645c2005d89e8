#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Task.h"
#include "engine/gui/Stage.h"
#include "frame/ActivityType.h"
#include "frame/ui/UIManager.h"
#include <memory>
#include <string>

class HomePage;

// Tells the player, one thing after the other, what has happened while the home screen was away. It may be stopped and started at any time:
// all that it shows is the player's already, and is told once. While it is at work nothing can be touched but the window that it shows.
class PopupQueue
{
public:
    explicit PopupQueue(HomePage &home) : home(home) {}
    void StartAutoPopWindow();
    void StopAutoPopWindow();

private:
    struct Step;
    static const Step steps[];
    Task<> AutoPopWindow();

    // Waits until the player has closed it. A window that this game does not have is passed over.
    template <class... Data> Task<> ShowWindow(UISortingOrder screen, Data... data)
    {
        const bool opened = GameEntry::UIManager().OpenUI(screen, data...);
        return UntilClosed(screen, opened);
    }
    Task<> UntilClosed(UISortingOrder screen, bool opened);

    Task<> ForcedUpdate();
    Task<> Announcement();
    Task<> WelcomeBack();
    Task<> Coins();
    Task<> WindowsOfOthers();
    Task<> CollectedGoods();
    Task<> Chests();
    Task<> FirstWinPrize();
    Task<> NewPlace();
    Task<> NewCards();
    Task<> SignIn();
    Task<> Review();
    Task<> VideoCoins();

    void FlyToButton(ActivityType type, int page, int count);
    Task<> FlyItem(std::string picture, Vec2 from, Vec2 over, Vec2 to);

    HomePage &home;
    std::unique_ptr<gui::InputLock> untouchable;
    Task<> running, icons;
};
