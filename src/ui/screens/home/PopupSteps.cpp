/*
 * Pairs conditions with the routines that the queue runs when the player comes home: messages from
 * the server, then what the last levels brought, and finally the rating request and the card
 * guide. The table at the end registers them during static initialization. When a step's turn
 * comes, the queue asks its condition and then waits for the task of its routine. A run can be
 * cancelled at any wait and later starts from the first step again, so what makes a step due
 * should be cleared early.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/AnalysisData.h"
#include "data/player/LevelData.h"
#include "data/player/NoticeNRewardData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/ForcedUpdateInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/home/ChestSteps.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/chests/FullSCreenRewardUIPram.h"

// Steps of the pop-up queue that belong to no activity.

using enum UISortingOrder;

static DataManager &Data() { return GameEntry::DataManager(); }
static bool Always() { return true; }

// ---- from the server ----

static bool NeedsUpdate()
{
    // Without row 1 in the table there is no update to ask for. The flag, set before the window
    // opens, keeps a restarted queue from asking again.
    const ForcedUpdateInfo *update = GameEntry::ConfigManager().ForcedUpdateInfoDic->Find(1);
    return !Data().hasPopedForcedUI && update && update->ForcedUpdatePop == 1;
}

static Task<> ForcedUpdate(PopupQueue &queue)
{
    Data().hasPopedForcedUI = true;
    return queue.ShowWindow(ForcedUpdateUI_UIView);
}

static Task<> Announcement(PopupQueue &queue)
{
    const Task<> window = queue.ShowWindow(NoticeNRewardUI_UIView);
    // ShowWindow opens the window at once, so a task that is already done means that none came up.
    // The notice then stays due for the next run.
    if(!window.Done())
        Data().NoticeNReward.SetNeedPop(false);
    co_await window;
    co_await queue.UntilClosed(OpenChestUI_UIView); // shows the gift of the notice
}

// The window grants the gift when it opens.
static Task<> WelcomeBack(PopupQueue &queue)
{
    Task<> window = queue.ShowWindow(FullSCreenRewardUI_UIView,
                                     FullSCreenRewardUIPram{.RewardId = 101, .TipText = "回归介绍", .AnalyseText = "回归奖励"});
    // The flag is given up only if the window, and with it the gift, has really come. It is saved
    // before the wait, so quitting the game meanwhile does not bring the gift twice.
    if(!window.Done())
    {
        Data().AnalysisData.ReturnPlayer = false;
        Data().AnalysisData.SaveToLocal();
    }
    return window;
}

// ---- from the last levels ----

static Task<> Coins(PopupQueue &queue)
{
    const int coins = Data().RewardGetData.CoinGet;
    // Cleared and paid out before the flight: with 40 coins waiting, the counter drops to 0 and
    // the player owns 40 more before the first one flies. A cancelled run neither loses nor
    // repeats them.
    Data().RewardGetData.Set(&RewardGetData::CoinGet, 0);
    Data().PlayerGameData.AddGold(coins);
    ItemFly shower;
    shower.start = queue.home.page.m_ItemPivot.Center();
    shower.middle = queue.home.page.m_ItemPivot2.Center();
    AnimationController &flights = GameEntry::AnimationController();
    return flights.FlyGold({flights, coins}, shower);
}

static bool CoinsFly() { return GameEntry::AnimationController().GoldFlying(); }
static Task<> UntilCoinsHaveLanded(PopupQueue &)
{
    // Input stays locked here, because this wait ends without the player doing anything.
    return Until([] { return !CoinsFly(); });
}

static Task<> FirstWinPrize(PopupQueue &)
{
    const RewardSetInfo *prize = Data().AddRewardSet(Data().LevelData.GetDisposableLevelRewardID(), "一次性关卡奖励");
    // Cleared after the id was read but before the first wait, and even if no reward set was
    // found, so that the same prize is not granted again.
    Data().LevelData.ClearDisposableLevelrewardID();
    if(!prize)
        co_return;
    GameEntry::UIController().ShopUIBuyOver(*prize);
    // There is no task to wait for, so a fixed time is left for showing the prize. If the run is
    // stopped meanwhile, StopAutoPopWindow fires the event below in its place.
    co_await Seconds(4);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

// The home background that the last level unlocked; 0 for none, or if it cannot be shown.
static int PlaceOfLastLevel()
{
    const UnlockModesInfo *row = GameEntry::ConfigManager().unlockModesInfoDic->Find(Data().Get<CollectionData>().UnlockLevelId);
    // An UnlockLevelId of 0 means that nothing is new, hence the check of the id. A row with
    // unlockBG 3 gives 3 if FindPlace(3) finds it, otherwise 0.
    return row && row->id > 0 && HomePage::FindPlace(row->unlockBG) ? row->unlockBG : 0;
}

static Task<> NewPlace(PopupQueue &queue)
{
    // Read first, because it is derived from the UnlockLevelId that the next line clears.
    const int place = PlaceOfLastLevel();
    Data().Get<CollectionData>().UnlockLevelId = 0;
    Data().Get<CollectionData>().Save();
    return queue.ShowWindow(CollectUnLockUI_UIView, place);
}

// Cards that no window has shown yet, because they were bought or their window was closed early.
static Task<> NewCards(PopupQueue &queue)
{
    // Asks anew after each window, so a pack that arrives meanwhile is shown too. The loop ends
    // only when a shown pack no longer counts as waiting.
    while(const std::optional<CardRewardType> pack = Data().Get<CollectionData>().NextWaitingPack())
        co_await queue.WithInputEnabled(OpenCardDrewUI(ToRewardType(*pack)));
}

// ---- at the end ----

static bool CanAskForRating()
{
    return Data().LevelData.levelIndex >= GameConfig::ReviewOpenLevelIndex &&
           !GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ReviewTipPropted);
}

static Task<> Review(PopupQueue &queue)
{
    // Saved before the window opens, so the player is asked once, whatever the answer.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, true);
    return queue.ShowWindow(ReviewUIWin_UIView);
}

static bool HasFirstCards()
{
    const CollectionData &collection = Data().Get<CollectionData>();
    return !collection.isFirstGetCardReward && !collection.haveCardLis.empty() && !collection.FirstPlayCardGuideEnd;
}

static Task<> CardGuide(PopupQueue &queue)
{
    co_await queue.UntilFlightsHaveLanded();
    // Not awaited: the run goes on while the guide plays. Changing the page or disabling the home
    // screen stops it.
    queue.home.guides.PlayCardGuideAnimation();
    Data().Get<CollectionData>().SetHomeCardGuide();
}

// The order of these rows has no effect, since the queue keeps its steps sorted by PopupOrder.
// Each key may be registered only once in the whole program, which Register asserts.
static const RegisterPopup steps[] = {
    {PopupOrder::ForcedUpdate, NeedsUpdate, ForcedUpdate},
    {PopupOrder::Announcement, [] { return Data().NoticeNReward.needPop; }, Announcement},
    {PopupOrder::ReturningPlayer, [] { return Data().AnalysisData.ReturnPlayer; }, WelcomeBack},
    {PopupOrder::LevelCoins, [] { return Data().RewardGetData.CoinGet > 0; }, Coins},
    {PopupOrder::CollectedGoods, Always, ShowCollectedGoods},
    {PopupOrder::Tallies, Always, ShowProgress},
    {PopupOrder::FirstWinReward, [] { return Data().LevelData.IsDisposableLevelNeedReward(); }, FirstWinPrize},
    {PopupOrder::CoinFlight, CoinsFly, UntilCoinsHaveLanded},
    {PopupOrder::CardPacks, [] { return Data().Get<CollectionData>().NextWaitingPack().has_value(); }, NewCards},
    {PopupOrder::CollectionUnlock, [] { return PlaceOfLastLevel() > 0; }, NewPlace},
    {PopupOrder::Review, CanAskForRating, Review},
    {PopupOrder::CardGuide, HasFirstCards, CardGuide},
};
