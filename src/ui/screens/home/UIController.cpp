/*
 * Chooses the next window from what is showing now, and plays the flights of bought rewards.
 * Callbacks of the store and the UI manager enter here; longer sequences run as coroutines in
 * `routines`, waiting for windows to close or flights to land. The flag isRetrying links the lives
 * window, the shop and the pre-level window: ReturnToRetry uses it up, and a level start clears
 * it. Purchase handlers first tell the window that sold the reward, if there is one, and then
 * start a flight where a counter can receive it.
 */
#include "ui/screens/home/UIController.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/view/Hud.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/PlayerDataManager.h"
#include "team/TeamManager.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/shop/SellingWindow.h"
#include "ui/screens/home/shop/ShopUI_UIView.h"
#include <optional>

// Gives null for a window that is not showing, which the two helpers below turn into false.
static BaseUIView *Showing(UISortingOrder screen) { return GameEntry::UIManager().GetShowingUI(screen); }
static bool InLevel() { return Showing(UISortingOrder::GameStageUI_UIView); }
bool UIController::AtHome() { return Showing(UISortingOrder::MainMenu_UIView); }

UIController::UIController()
{
    GameEntry::Event().Subscribe<LevelStartEventArg>(*this, &UIController::OnLevelStart);
    GameEntry::UIManager().closedByMask.Add(this, [this] { ReturnToRetry(); });
    InAppPurchaseInfo &store = GameEntry::PlayerDataManager().inAppPurchaseInfo;
    store.ShopUIBuyOver.Add(this, [this](const RewardSetInfo &reward) { ShopUIBuyOver(reward); });
    store.ShopNoAdOver.Add(this, [this](const RewardSetInfo &reward) { ShopNoAdOver(reward); });
    store.ShopNewPlayerOver.Add(this, [this](const RewardSetInfo &reward) { ShopNewPlayerOver(reward); });
    store.LittlePigBuyOver.Add(this, [this](int coin) { LittlePigBuyOver(coin); });
}

// The callbacks capture `this`, so they are taken off the store and the UI manager under the same
// key that they were added with.
UIController::~UIController()
{
    InAppPurchaseInfo &store = GameEntry::PlayerDataManager().inAppPurchaseInfo;
    store.ShopUIBuyOver.Remove(this);
    store.ShopNoAdOver.Remove(this);
    store.ShopNewPlayerOver.Remove(this);
    store.LittlePigBuyOver.Remove(this);
    GameEntry::UIManager().closedByMask.Remove(this);
}

// ---- coins ----

void UIController::NoGold(NoGoldFrom from)
{
    if(InLevel())
        GameEntry::Event().Fire(InGameNoGoldEventArg());
    // The window for free coins is tried only if a video is available. The shop is the fallback
    // both when there is none and when that window does not open.
    if(!GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(RewardADType::FreeCoinReceive) ||
       !GameEntry::UIManager().OpenUI(UISortingOrder::FreeCoinWin_UIView, from))
        JumpToShopUI();
}

void UIController::JumpToShopUI()
{
    AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "没钱弹出"}});
    if(InLevel())
        GameEntry::UIManager().OpenUI(UISortingOrder::ShopUI_UIView);
    else if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->JumpToShopUI();
}

// ---- lives ----

void UIController::OpenHpWinUI()
{
    const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
    if(!lives.IsInfiniteHP() && lives.hp != lives.hpMax)
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchaseLivesUIWin_UIView);
}

void UIController::OpenFreeLivesUI()
{
    const TeamManager &team = GameEntry::Team();
    // Membership in a club is enough even while the bank is empty. Only a player with neither gets
    // the tip.
    const bool hasBank = !team.LivesBankList.empty() || team.User().TeamId != 0;
    GameEntry::UIManager().OpenUI(hasBank ? UISortingOrder::AcceptLivesUIWin_UIView : UISortingOrder::TeamTipUI_UIView);
}

void UIController::JumpToTeamUI()
{
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->GoToPage(MainMenu_UIView::Club);
}

// Only sets the flag. The counter changes when StatusBar::ShowLives next runs.
void UIController::UpdateTimeUI() { GameEntry::DataManager().PlayerHpData.UpdateHp = true; }

void UIController::ReturnToRetry()
{
    // The exchange clears the flag on every call, even outside a level, so one waiting retry can
    // reopen a window only once.
    if(!std::exchange(isRetrying, false) || !InLevel())
        return;
    static constexpr int nextTry = 1; // for both windows
    const GameMode mode = GameEntry::GameController().GetCurentGameMode();
    // Daily and dungeon levels return to the pause window, the other modes to the gain window.
    const bool ownMap = mode == GameMode::daily || mode == GameMode::dungeon;
    GameEntry::UIManager().OpenUI(ownMap ? UISortingOrder::PauseUIWin_UIView : UISortingOrder::GainUI_UIView, nextTry);
}

void UIController::OnPurchaseLivesUIClosing() { routines.Run(AfterLivesWereDeclined()); }

Task<> UIController::AfterLivesWereDeclined()
{
    {
        const gui::InputLock untouchable; // the following windows would cover anything that the player opened now
        co_await UntilClosed(UISortingOrder::PurchaseLivesUIWin_UIView);
    }
    // The lock ended with the block above, so the player can use the shop. The flag is read only
    // after the wait, so a level that started meanwhile has cleared it and no retry follows.
    if(isRetrying && InLevel())
    {
        GameEntry::UIManager().OpenUI(UISortingOrder::ShopUI_UIView);
        co_await UntilClosed(UISortingOrder::ShopUI_UIView);
        ReturnToRetry(); // however the window was closed
    }
    else if(AtHome())
    {
        // The maps are closed and awaited one by one, so the offer comes up only after both are
        // gone.
        for(const UISortingOrder map : {UISortingOrder::DailyActivityUI_UIView, UISortingOrder::DungeonUI_UIView})
        {
            if(BaseUIView *open = Showing(map))
                open->Close();
            co_await UntilClosed(map);
        }
        co_await offersForLives.ShowNext();
    }
}

// ---- after a purchase ----

static bool HasFailed() { return Showing(UISortingOrder::LevelFailedUIWin_UIView) || Showing(UISortingOrder::StreakClimbFailedUI_UIView); }

void UIController::ShopUIBuyOver(const RewardSetInfo &reward) { routines.Run(InPurShopItemFly(GetRewardTypeCnt(reward))); }

// Holds the screen only for what the player has just bought. Gifts and late purchases leave it usable, and during a level they only update
// the counters.
Task<> UIController::InPurShopItemFly(RewardCounts rewards)
{
    UIManager &ui = GameEntry::UIManager();
    // The shop may close during the flight, so it is held weakly and tested again after each wait.
    // hasFailed, in contrast, keeps the answer from before the flight.
    const Weak<ShopUI_UIView> shopUI = ui.GetShowingUI<ShopUI_UIView>();
    const bool hasFailed = HasFailed();
    if(AtHome() || shopUI || hasFailed)
    {
        // Declared outside the branch so that a lock taken there lasts through the flight and the
        // pause after it. It ends with this block, before the counters are refreshed.
        std::optional<gui::InputLock> untouchable;
        AnimationController &flights = GameEntry::AnimationController();
        Task<> flight;
        if(shopUI || hasFailed || Showing(UISortingOrder::WaitUI_UIView))
        {
            untouchable.emplace();
            flight = flights.FlyRewardEff(std::move(rewards));
        }
        else
            flight = flights.FlyRewards(std::move(rewards), gui::Stage::Current().Size() / 2);
        co_await flight;
        if(shopUI)
            co_await Seconds(0.5); // until the counter has stopped
        // When a failure window was showing at the start, the shop is not told to return.
        if(shopUI && !hasFailed)
            shopUI->ReturnResurgenceUI();
    }
    if(InLevel())
        GameEntry::GameController().GetHud().RefreshProp();
    // Set only after the flight, so the lives counter does not run ahead of the icons, and before
    // the event, so that listeners already find the flag set.
    UpdateTimeUI();
    ui.CloseUI(UISortingOrder::ActivitySurpriseUIWin_View);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

// Notifies the window that sold the reward. Returns false if it is not open.
static bool TellBuyOver(UISortingOrder screen, const RewardSetInfo &reward)
{
    // The cast also gives null for an open window that is not a SellingWindow, so the result is
    // false for that too.
    auto *window = dynamic_cast<SellingWindow *>(Showing(screen));
    if(window)
        window->BuyOver(reward);
    return window;
}

static Task<> FlyGold(int coin) { return GameEntry::AnimationController().FlyGold(coin, gui::Stage::Current().Size() / 2); }

void UIController::FlyGoldHomeUI(int coin)
{
    if(AtHome())
        routines.Run(FlyGold(coin));
}

void UIController::LittlePigBuyOver(int coin)
{
    // BuyOver takes a reward set, so the plain coin amount is wrapped in one.
    RewardSetInfo coins;
    coins.GoldCnt = coin;
    TellBuyOver(UISortingOrder::PiggyBankUIWin_UIView, coins);
    if(AtHome() || Showing(UISortingOrder::LevelFailedUIWin_UIView)) // these places can show a coin counter
        routines.Run(FlyGold(coin));
}

void UIController::ShopNoAdOver(const RewardSetInfo &reward)
{
    TellBuyOver(UISortingOrder::NoAdBundleUIWin_UIView, reward);
    // Only the coins of the bundle fly, and only at home.
    FlyGoldHomeUI(reward.GoldCnt);
}

void UIController::ShopNewPlayerOver(const RewardSetInfo &reward)
{
    // Exactly one side animates the reward: the window if it was told, otherwise the general
    // purchase path below.
    if(TellBuyOver(UISortingOrder::NewPlayerBundleUIWin_UIView, reward)) // the window then starts the flight itself
        return;
    ShopUIBuyOver(reward);
    // This does not wait for the flight. InPurShopItemFly fires the same event again at its end.
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

void UIController::CrossRiverGetGold(int coin) { FlyGoldHomeUI(coin); }
