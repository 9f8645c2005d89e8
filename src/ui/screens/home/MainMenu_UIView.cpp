/*
 * Runs the home screen: it binds the objects behind its parts to the layout, passes game events on
 * to them and keeps them in step with the current page. OnOpen builds these objects through Awake
 * when the UI objects are new, and must have run before OnEnable, which already uses them. A
 * change of page, from the bar, a swipe or code, reaches OnPageChanged through the controller
 * m_MenuType. Events that touch much of the screen only set isStale, and Update then does the work
 * once.
 */
#include "ui/screens/home/MainMenu_UIView.h"
#include "activities/core/Activity.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameResConfig.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/home/BottomBar.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MenuPage.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/StatusBar.h"
#include "ui/screens/home/album/CollectPage.h"
#include "ui/screens/home/shop/ShopUIControl.h"
#include <cmath>

static const Screen<MainMenu_UIView> screen(UISortingOrder::MainMenu_UIView);

std::map<MainMenu_UIView::Page, MenuPage::Make> &MenuPage::All()
{
    // Created at the first call, because RegisterMenuPage objects in other files fill it during
    // static initialization, whose order across files is not fixed.
    static std::map<MainMenu_UIView::Page, Make> pages;
    return pages;
}

// Defined here, where the classes behind the unique_ptr members are complete; the header only
// declares them.
MainMenu_UIView::MainMenu_UIView() = default;
MainMenu_UIView::~MainMenu_UIView() = default;

// ---- opening and closing ----

void MainMenu_UIView::OnOpen()
{
    // The parts keep references to the UI objects, so they are built again only when the screen
    // has got new ones.
    if(awoken.Get() != &ui())
        Awake();
    // The pop-up queue reads this flag: after a won level it skips its wait of 0.4 seconds.
    home->LastGameStateUseByLimitGift = GameEntry::DataManager().LevelData.SettleLastLevel();
    GoToPage(Home);
    GameEntry::Event().Subscribe<ChangeSceneEndEventArg>(*this, &MainMenu_UIView::OnEndAnimationComplete);
}

void MainMenu_UIView::Awake()
{
    awoken = ui();
    // The queue refers to the old HomePage, and ending its run calls LetPlayRest on it, so it must
    // go before home is replaced below.
    popups.reset();
    statusBar = std::make_unique<StatusBar>(ui());
    bottomBar = std::make_unique<BottomBar>(ui().m_BottomCom, [this](int page) { GoToPage(Page(page)); });
    home = std::make_unique<HomePage>(ui(), PageAt<GuiGameStage::UI_HomeUI>(Home));
    album = std::make_unique<CollectPage>(ui(), PageAt<GuiGameStage::UI_CollectUI>(Album));
    popups = std::make_unique<PopupQueue>(*home);
    shop = std::make_unique<ShopUIControl>(static_cast<GuiGameStage::UI_ShopUI &>(*ui().m_MenuList.RowAt(Shop)));
    shop->InitShopUI(); // the page is visible while it is swiped in

    // Sets curPage along with the controller and before the handler is added, so the first
    // GoToPage(Home) does not count as a change. The bar is therefore selected by hand below.
    ui().m_MenuType.SelectSilently(curPage = Home, true);
    ui().m_MenuType.Changed().Add(this, [this] { OnPageChanged(); });
    bottomBar->Select(Home);
    Log::Info("controller index is {0}", curPage);
    ui().m_MenuList.ScrollEnded().Add(this, [this] {
        Log::Info("Scroll index is {0}", curPage);
        if(curPage != Shop)
            shop->InitShopUI(); // for the next visit
    });
    ui().m_MenuList.Scrolled().Add(this, [this] { DrawPagesInSight(); });
    // The logarithm turns the part kept into a rate of decay: -log(0.3) is about 1.2, which leaves
    // 0.3 of the speed after one second and about 0.55 after half a second.
    ui().m_MenuList.SetSpeedLoss(-std::log(0.3f)); // keeps this part of its speed per second, so that a light flick turns the page
    DrawPagesInSight();
}

void MainMenu_UIView::OnEnable()
{
    EventComponent &events = GameEntry::Event();
    // These three share a handler that only sets a flag, so several events in one frame cost a
    // single refresh.
    events.Subscribe<UIInfoUpdatedEventArg>(*this, &MainMenu_UIView::UpdateMainMenuUIInfo);
    events.Subscribe<ActivityEndEventArg>(*this, &MainMenu_UIView::UpdateMainMenuUIInfo);
    events.Subscribe<GameConfigDataReplaceEventArg>(*this, &MainMenu_UIView::UpdateMainMenuUIInfo);
    events.Subscribe<MainUIBGEventArg>(*this, &MainMenu_UIView::OnBgChange);
    events.Subscribe<MainUIGetModelEventArg>(*this, &MainMenu_UIView::OnModelChange);
    events.Subscribe<GoldUpdateEventArg>(*this, &MainMenu_UIView::OnGoldInfoUpdate);
    events.Subscribe<TimeUpdateEventArg>(*this, &MainMenu_UIView::OnTimeInfoUpdate);
    events.Subscribe<RaceUpdateRankEventArg>(*this, &MainMenu_UIView::OnRaceUpdateRank);
    events.Subscribe<StreakRankUpdateRankEventArg>(*this, &MainMenu_UIView::OnStreakRankUpdateRank);
    events.Subscribe<LevelStartEventArg>(*this, &MainMenu_UIView::OnLevelStart);
    // The event type follows from the handler's parameter; this is the one handler here that reads
    // its event.
    events.Subscribe(*this, &MainMenu_UIView::OnHotfixSingleResComplete);
    // Made anew at each enabling, since OnDisable destroys them. This has to precede EnterPages,
    // which tells each of them whether it is current.
    for(const auto &[place, make] : MenuPage::All())
        pages[place] = make(PageAt<gui::Component>(place));
    AdaptNotchScreen();
    home->InitHome();
    album->InitCollectPage();
    OnCollectRed();
    statusBar->RefreshGoldCount();
    statusBar->ReleaseLives();
    EnterPages();
    // With such a map open the queue is not started here; it waits for a call of
    // StartAutoPopWindow.
    if(!IsOpenFormDungeonOrInstance())
        popups->StartAutoPopWindow();
}

void MainMenu_UIView::OnDisable()
{
    // A run that is cut short fires UIInfoUpdatedEventArg, which marks this screen stale.
    popups->StopAutoPopWindow();
    album->OnDisable();
    home->guides.StopGuideTipAnimation();
    home->guides.StopCardGuideAnimation();
    pages.clear();
}

// Whether the map of a dungeon or an instance is open, after the player has returned from one of its levels.
bool MainMenu_UIView::IsOpenFormDungeonOrInstance()
{
    const UIManager &screens = GameEntry::UIManager();
    return screens.GetShowingUI(UISortingOrder::DungeonUI_UIView) || screens.GetShowingUI(UISortingOrder::ActivityInstanceUI_UIView);
}

void MainMenu_UIView::StartAutoPopWindow() { popups->StartAutoPopWindow(); }
void MainMenu_UIView::StopAutoPopWindow() { popups->StopAutoPopWindow(); }
void MainMenu_UIView::PauseAutoPopWindow() { popups->PauseAutoPopWindow(); }
void MainMenu_UIView::ResumeAutoPopWindow() { popups->ResumeAutoPopWindow(); }
// A stop, not a pause, so ResumeAutoPopWindow will not bring the queue back.
void MainMenu_UIView::OnLevelStart() { StopAutoPopWindow(); }

void MainMenu_UIView::OnEndAnimationComplete()
{
    GameEntry::SoundComponent().PlayMusic(SoundType::bgm_home);
    // Serves one scene change only; the next OnOpen subscribes again.
    GameEntry::Event().Unsubscribe<ChangeSceneEndEventArg>(*this, &MainMenu_UIView::OnEndAnimationComplete);
}

void MainMenu_UIView::AdaptNotchScreen()
{
    const float notch = GameEntry::UIManager().adapterOffsetY;
    // The mask grows by as much as it moves up, so its lower edge stays put: with a height of 1600
    // and a notch of 80 it runs from -80 to 1600.
    ui().m_Mask.SetY(-notch);
    ui().m_Mask.SetHeight(ui().Height() + notch);
    laidOutFor = ui().Size();
}

// ---- updates ----

void MainMenu_UIView::Update()
{
    // The flag is cleared before the refresh, so an event fired during it leads to another one in
    // the next frame. It is also tested first, because a size change alone would otherwise leave
    // it set for a second refresh.
    if(std::exchange(isStale, false) || laidOutFor != ui().Size())
    {
        AdaptNotchScreen();
        home->InitHome();
        if(curPage == Album)
            album->CardRefresh();
        OnCollectRed();
    }
    // updateSpace starts at 1, so the first frame updates at once. The excess is dropped: with
    // frames of 0.1 seconds the sum goes 0.1, 0.2, 0.3, and the update comes every 0.3 seconds.
    if(updateSpace >= 0.25)
    {
        updateSpace = 0;
        home->SetTimeInfo();
        statusBar->SetHPUIInfo();
    }
    updateSpace += Scheduler::Current().FrameTime();
}

// Not every beginning or end of an activity is announced, nor every change of the album.
void MainMenu_UIView::UpdateBySecond()
{
    OnCollectRed();
    // Compares the activities that the buttons stand for with those running now, and catches a
    // change within about a second.
    if(home->buttons.currentActivities != Activity::GetCurrentActivities())
        UpdateMainMenuUIInfo();
}

void MainMenu_UIView::OnLanguage()
{
    home->OnLanguage();
    shop->OnShopLanguage();
    for(const auto &[place, page] : pages)
        page->OnLanguage();
    album->InitCollectPage();
}

void MainMenu_UIView::OnBgChange() { home->OnBGChange(); }
void MainMenu_UIView::OnModelChange()
{
    album->InitCollectPage();
    OnCollectRed();
}

void MainMenu_UIView::OnGoldInfoUpdate() { statusBar->RefreshGoldCount(); }
void MainMenu_UIView::OnTimeInfoUpdate() { statusBar->ReleaseLives(); }
void MainMenu_UIView::OnRaceUpdateRank() { home->buttons.ShowRankChange(ActivityType::Race); }
void MainMenu_UIView::OnStreakRankUpdateRank() { home->buttons.ShowRankChange(ActivityType::StreakRank); }

// An activity or the album may have waited for this bundle.
void MainMenu_UIView::OnHotfixSingleResComplete(const HotfixSingleResCompleteEventArg &event)
{
    // Whichever bundle has arrived, everything is refreshed; its type serves only the log.
    UpdateMainMenuUIInfo();
    Log::Info("hotfix {0} bundle complete", BundleName(event.ResType).file);
}

// ---- pages ----

void MainMenu_UIView::GoToPage(Page page) { ui().m_MenuType.Select(page); }
int MainMenu_UIView::GetLevelId() const { return home->GetLevelId(); }

// Draws only the visible pages. The list does not clip them itself, because the background extends behind the notch.
void MainMenu_UIView::DrawPagesInSight()
{
    // The position in pages: an offset of 2700 at a width of 1080 gives 2.5, so Home (2) and Club
    // (3) are drawn. At rest on 2 the neighbours are exactly 1 away and hidden; the limit just
    // below 1 absorbs rounding.
    const float at = ui().m_MenuList.Offset().x / ui().m_MenuList.Width();
    for(const Page page : {Shop, Album, Home, Club, Ranks})
        PageAt<gui::Component>(page).SetAlpha(std::abs(at - float(page)) < 0.9999f ? 1 : 0);
}

void MainMenu_UIView::JumpToShopUI()
{
    GoToPage(Shop);
    GameEntry::Event().Fire(InGameNoGoldEventArg());
}

void MainMenu_UIView::OpenActivityUI(ActivityType activityType) { Run(JoinInHomeUI(activityType)); }

Task<> MainMenu_UIView::JoinInHomeUI(ActivityType then)
{
    if(BaseUIView *book = GameEntry::UIManager().GetShowingUI(UISortingOrder::CardGroupUI_UIView))
        book->Close();
    GoToPage(Home);
    // Gives the change of page a moment before the activity opens. The caller of OpenActivityUI
    // does not wait for this.
    co_await Seconds(0.2);
    home->OpenActivityUIByType(then);
}

void MainMenu_UIView::EnterPages()
{
    // OnLeave also goes to pages that were not current: a change from Home to Shop calls it on
    // Club and Ranks again. It must therefore bear being called repeatedly.
    for(const auto &[place, page] : pages)
        place == curPage ? page->OnEnter() : page->OnLeave();
}

// Called after a tap on the bar, a swipe, or a jump to a page.
void MainMenu_UIView::OnPageChanged()
{
    // curPage is replaced before anything else happens, so a repeated or nested call for the same
    // page ends at the check below.
    const int page = ui().m_MenuType.Page(), before = std::exchange(curPage, page);
    if(page == before)
        return;
    Log::Debug("page changed leavePage{0}enter page:{1}", before, page);
    bottomBar->Select(page);
    home->guides.StopCardGuideAnimation();
    if(before == Album)
        album->OnLeaveCollectPage();
    if(page == Album)
        album->OnEnterCollectPage();
    if(page == Home)
        for(ActivityBase *activity : ActivityBase::All())
            activity->OnEnterHomePage();
    EnterPages();
    // The album's mark is hidden while the album is open, so it depends on curPage and is set
    // again after each change.
    OnCollectRed();
    if(page != Shop)
        return;
    // The shop is filled before the visit is counted, so the new count cannot alter the offers of
    // this visit.
    shop->InitShopUI();
    GameEntry::DataManager().InPurchaseData.AddShopOpenCount(); // may change the offers of the next visit
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "主页内购"}});
}

// Shows the number of new things in the album.
void MainMenu_UIView::OnCollectRed() { bottomBar->SetRedMark(Album, curPage == Album ? 0 : CollectPage::NewThings()); }
