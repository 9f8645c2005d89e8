#pragma once
#include "frame/ActivityType.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include <map>
#include <memory>

class BottomBar;
class CollectPage;
class HomePage;
class MenuPage;
class PopupQueue;
class ShopUIControl;
class StatusBar;
struct HotfixSingleResCompleteEventArg;

// The home screen, with five pages side by side, the bar that selects them, and the counters of lives and coins. Each page has its own
// class.
class MainMenu_UIView final : public ScreenOf<GuiGameStage::UI_MainMenu>
{
public:
    enum Page
    {
        Shop,
        Album,
        Home,
        Club,
        Ranks
    };

    MainMenu_UIView();
    ~MainMenu_UIView() override;
    void OnOpen();
    void GoToPage(Page page);
    void JumpToShopUI(); // opens the shop page for a player without enough coins
    void JumpToTeamUI() { GoToPage(Club); }
    void StartAutoPopWindow(); // call this when a screen closes that was holding the pop-up queue
    void PauseAutoPopWindow();
    void ResumeAutoPopWindow();
    void StopAutoPopWindow();
    bool IsHomePage() const { return ui().m_MenuType.Page() == Home; }
    void OpenActivityUI(ActivityType activityType); // opens the activity from another screen
    int GetLevelId() const;                         // typed by a developer; 0 means the next level

    HomePage &Middle() const { return *home; }
    CollectPage &AlbumPage() const { return *album; }
    PopupQueue &Popups() const { return *popups; }

private:
    template <class T> T &PageAt(Page page) const { return static_cast<T &>(*ui().m_MenuList.RowAt(page)); }
    void Awake();
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override;
    void Update() override;
    void UpdateBySecond() override;
    void AdaptNotchScreen();
    static bool IsOpenFormDungeonOrInstance();

    void UpdateMainMenuUIInfo() { isStale = true; }
    void OnBgChange();
    void OnModelChange();
    void OnGoldInfoUpdate();
    void OnTimeInfoUpdate();
    void OnRaceUpdateRank();
    void OnStreakRankUpdateRank();
    void OnHotfixSingleResComplete(const HotfixSingleResCompleteEventArg &event);
    void OnLevelStart();
    void OnEndAnimationComplete();

    void OnPageChanged();
    void EnterPages();
    void DrawPagesInSight();
    Task<> JoinInHomeUI(ActivityType then);
    void OnCollectRed();

    Weak<gui::Component> awoken; // the UI objects that the parts below are bound to
    std::unique_ptr<StatusBar> statusBar;
    std::unique_ptr<BottomBar> bottomBar;
    std::unique_ptr<HomePage> home;
    std::unique_ptr<PopupQueue> popups;
    std::unique_ptr<CollectPage> album;
    std::unique_ptr<ShopUIControl> shop;
    std::map<Page, std::unique_ptr<MenuPage>> pages; // those of other folders
    int curPage = -1;
    bool isStale = false;   // refreshes once in the next frame
    Vec2 laidOutFor;        // screen size of the last layout
    double updateSpace = 1; // seconds since the last update of the count-downs
};
