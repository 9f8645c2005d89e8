#include "ui/screens/home/MainMenu_UIView.h"
#include "data/DataManager.h"
#include "data/GameConfig.h"
#include "data/InPurchaseData.h"
#include "data/LevelData.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "platform/AnalysisHelper.h"
#include "ui/GuiGameStage/UI_MenuPage.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/UIController.h"
#include "ui/screens/album/CollectPage.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/StatusBar.h"
#include "ui/screens/shop/ShopUIControl.h"

static const Screen<MainMenu_UIView> screen(UISortingOrder::MainMenu_UIView);

MainMenu_UIView::MainMenu_UIView() = default;
MainMenu_UIView::~MainMenu_UIView() = default;

// ---- coming and going ----

void MainMenu_UIView::OnOpen()
{
    GameEntry::DataManager().LevelData.SettleLastLevel();
    popups.reset();
    statusBar = std::make_unique<StatusBar>(ui());
    home = std::make_unique<HomePage>(static_cast<GuiGameStage::UI_HomeUI &>(*ui().m_MenuList.RowAt(Home)));
    popups = std::make_unique<PopupQueue>(*home);
    shop = std::make_unique<ShopUIControl>(static_cast<GuiGameStage::UI_ShopUI &>(*ui().m_MenuList.RowAt(Shop)));
    shop->InitShopUI(); // it can be seen while the page is swiped in

    const float notch = GameEntry::UIManager().adapterOffsetY;
    ui().m_Mask.SetY(-notch);
    ui().m_Mask.SetHeight(ui().Height() + notch);
    ui().m_Btn_Setting.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::SettingWin_UIView); });
    ui().m_Btn_PlayerGold.OnClick([this] {
        if(curPage != Shop)
            GameEntry::UIController().NoGold(NoGoldFrom::Home);
    });
    ui().m_MenuType.SelectSilently(Home, true);
    ui().m_MenuType.Changed().Add(this, [this] { OnPageChanged(); });
    for(int page = Shop; page <= Ranks; ++page)
    {
        BottomButton(page).OnClick([this, page] { GoToPage(Page(page)); });
        BottomButton(page).TouchBegin().Add(this, [this, page](gui::Touch &) { BottomButton(page).m_UpToDown.Play(); });
    }
    album = std::make_unique<CollectPage>(static_cast<GuiGameStage::UI_CollectUI &>(*ui().m_MenuList.RowAt(Album)));
    const bool hasNoClubs = GameEntry::DataManager().LevelData.levelIndex < GameConfig::TeamOpenLevel;
    for(const Page page : {Club, Ranks})
    {
        auto &closed = static_cast<GuiGameStage::UI_MenuPage &>(*ui().m_MenuList.RowAt(page));
        closed.m_Page.Select(page == Club ? "club" : "rank");
        closed.m_Opens.Select(page == Club && hasNoClubs ? "level" : "soon");
    }
    curPage = Home;
    SelectButton(Home);
}

void MainMenu_UIView::OnEnable()
{
    EventComponent &events = GameEntry::Event();
    events.Subscribe<UIInfoUpdatedEventArg>(*this, &MainMenu_UIView::UpdateMainMenuUIInfo);
    events.Subscribe<ActivityEndEventArg>(*this, &MainMenu_UIView::UpdateMainMenuUIInfo);
    events.Subscribe<MainUIBGEventArg>(*this, &MainMenu_UIView::OnBgChange);
    events.Subscribe<MainUIGetModelEventArg>(*this, &MainMenu_UIView::OnModelChange);
    events.Subscribe<GoldUpdateEventArg>(*this, &MainMenu_UIView::OnGoldInfoUpdate);
    events.Subscribe<TimeUpdateEventArg>(*this, &MainMenu_UIView::OnTimeInfoUpdate);
    events.Subscribe<LevelStartEventArg>(*this, &MainMenu_UIView::OnLevelStart);
    events.Subscribe<ChangeSceneEndEventArg>(*this, &MainMenu_UIView::OnEndAnimationComplete);
    home->InitHome();
    album->InitCollectPage();
    OnCollectRed();
    statusBar->RefreshGoldCount();
    refreshing = Refresh();
    popups->StartAutoPopWindow();
}

void MainMenu_UIView::OnDisable()
{
    refreshing.Cancel();
    popups->StopAutoPopWindow();
}
void MainMenu_UIView::OnLevelStart() { popups->StopAutoPopWindow(); }
void MainMenu_UIView::OnEndAnimationComplete() { GameEntry::SoundComponent().PlayMusic(SoundType::bgm_home); }

// ---- what changes while it shows ----

void MainMenu_UIView::OnLanguage()
{
    home->OnLanguage();
    album->InitCollectPage();
}

void MainMenu_UIView::UpdateMainMenuUIInfo() { home->InitHome(); }
void MainMenu_UIView::OnBgChange() { home->OnBGChange(); }
void MainMenu_UIView::OnModelChange()
{
    album->InitCollectPage();
    OnCollectRed();
}

void MainMenu_UIView::OnGoldInfoUpdate() { statusBar->RefreshGoldCount(); }
void MainMenu_UIView::OnTimeInfoUpdate() { statusBar->SetHPUIInfo(); }

// What counts down
Task<> MainMenu_UIView::Refresh()
{
    for(;; co_await Seconds(0.25))
    {
        home->SetTimeInfo();
        statusBar->SetHPUIInfo();
    }
}

// ---- pages ----

GuiGameStage::UI_MainMenuBottomButton &MainMenu_UIView::BottomButton(int page) const
{
    auto &bar = ui().m_BottomCom;
    GuiGameStage::UI_MainMenuBottomButton *const buttons[] = {&bar.m_Btn_Bottom0, &bar.m_Btn_Bottom1, &bar.m_Btn_Bottom2,
                                                              &bar.m_Btn_Bottom3, &bar.m_Btn_Bottom4};
    return *buttons[page];
}

void MainMenu_UIView::GoToPage(Page page) { ui().m_MenuType.Select(page); }

void MainMenu_UIView::SelectButton(int page)
{
    ui().m_BottomCom.m_MenuType.SelectSilently(page);
    for(int one = Shop; one <= Ranks; ++one)
    {
        auto &button = BottomButton(one);
        const bool selected = one == page, was = button.m_state.Page() == 1;
        button.SetTouchable(!selected);
        if(selected == was)
            continue;
        button.m_state.Select(selected ? "selected" : "no");
        (selected ? button.m_Selected : button.m_Unselected).Play();
    }
}

// By the bar, by a swipe, or because something leads there.
void MainMenu_UIView::OnPageChanged()
{
    const int page = ui().m_MenuType.Page(), before = std::exchange(curPage, page);
    if(page == before)
        return;
    SelectButton(page);
    if(before == Album)
        album->OnLeaveCollectPage();
    OnCollectRed();
    if(page != Shop)
        return;
    GameEntry::DataManager().InPurchaseData.AddShopOpenCount();
    shop->InitShopUI();
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "主页内购"}});
}

// How much there is in the album that the player has not looked at.
void MainMenu_UIView::OnCollectRed()
{
    const int news = curPage == Album ? 0 : CollectPage::NewThings();
    BottomButton(Album).m_redMark.Select(news ? "yes" : "no");
    BottomButton(Album).m_text_red.SetText(ToText(news));
}
