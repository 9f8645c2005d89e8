#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include <memory>

class CollectPage;
class HomePage;
class PopupQueue;
class ShopUIControl;
class StatusBar;
struct ChangeSceneEndEventArg;

// The home screen, where the player is between levels: five pages side by side, the bar that leads to them, lives and coins above.
// What is on the pages is their own business.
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
    bool IsHomePage() const { return ui().m_MenuType.Page() == Home; }
    StatusBar &TopBar() const { return *statusBar; }

private:
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override;
    Task<> Refresh();
    void UpdateMainMenuUIInfo();
    void OnBgChange();
    void OnModelChange();
    void OnGoldInfoUpdate();
    void OnTimeInfoUpdate();
    void OnLevelStart();
    void OnEndAnimationComplete();

    void OnPageChanged();
    GuiGameStage::UI_MainMenuBottomButton &BottomButton(int page) const;
    void SelectButton(int page);
    void OnCollectRed();

    std::unique_ptr<StatusBar> statusBar;
    std::unique_ptr<HomePage> home;
    std::unique_ptr<PopupQueue> popups;
    std::unique_ptr<CollectPage> album;
    std::unique_ptr<ShopUIControl> shop;
    int curPage = -1;
    Task<> refreshing;
};
