#include "ui/screens/home/PopupQueue.h"
#include "activities/ActivityCollect.h"
#include "activities/ActivityLoopChest.h"
#include "activities/ActivitySignIn.h"
#include "activities/ActivityWatchAds.h"
#include "activities/CollectionData.h"
#include "data/AnalysisData.h"
#include "data/ConfigManager.h"
#include "data/GameConfig.h"
#include "data/LevelData.h"
#include "data/NoticeNRewardData.h"
#include "data/PlayerGameData.h"
#include "data/PlayerHpData.h"
#include "data/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/ForcedUpdateInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Log.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/GameUtils.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "platform/InAppPurchaseComponent.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/chests/FullSCreenRewardUIPram.h"
#include "ui/screens/chests/OpenedChest.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/popups/SignInUI_UIView.h"

using gui::Ease;
using gui::Property;
using gui::Tween;

static DataManager &Data() { return GameEntry::DataManager(); }

// That it has opened; 0: none
static int PlaceOfLastLevel()
{
    const UnlockModesInfo *row = GameEntry::ConfigManager().unlockModesInfoDic->Find(Data().Get<CollectionData>().UnlockLevelId);
    return row && row->id > 0 ? row->unlockBG : 0;
}

struct PopupQueue::Step
{
    const char *name;
    bool (*isDue)();
    Task<> (PopupQueue::*show)();
};

// In this order. An activity that has something to tell adds its row.
const PopupQueue::Step PopupQueue::steps[] = {
    {"a newer version is needed",
     [] {
         const ForcedUpdateInfo *update = GameEntry::ConfigManager().ForcedUpdateInfoDic->Find(1);
         return !Data().hasPopedForcedUI && update && update->ForcedUpdatePop == 1;
     },
     &PopupQueue::ForcedUpdate},
    {"notice from the makers", [] { return Data().NoticeNReward.needPop; }, &PopupQueue::Announcement},
    {"gift for who was away", [] { return Data().AnalysisData.ReturnPlayer; }, &PopupQueue::WelcomeBack},
    {"coins of the last levels", [] { return Data().RewardGetData.CoinGet > 0; }, &PopupQueue::Coins},
    {"windows that others have opened", [] { return true; }, &PopupQueue::WindowsOfOthers},
    {"golden goods", [] { return Data().RewardGetData.CollectActivityCnt > 0; }, &PopupQueue::CollectedGoods},
    {"star chest and level chest", [] { return Data().RewardGetData.StarChestCnt > 0 || Data().RewardGetData.LevelChestCnt > 0; },
     &PopupQueue::Chests},
    {"prize for a first win", [] { return Data().LevelData.disposableLevelrewardID != 0; }, &PopupQueue::FirstWinPrize},
    {"present of the day", [] { return Data().Get<ActivitySignIn>().ActivityCanShow() && Data().Get<ActivitySignIn>().CanPopWindow(); },
     &PopupQueue::SignIn},
    {"packs of cards", [] { return !Data().Get<CollectionData>().waitTweenCardDic.empty(); }, &PopupQueue::NewCards},
    {"new place", [] { return PlaceOfLastLevel() > 0; }, &PopupQueue::NewPlace},
    {"coins for videos", [] { return Data().Get<ActivityWatchAds>().CanAutoPopUp(); }, &PopupQueue::VideoCoins},
    {"rating, once",
     [] {
         return Data().LevelData.levelIndex >= GameConfig::ReviewOpenLevelIndex &&
                !GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ReviewTipPropted);
     },
     &PopupQueue::Review},
};

void PopupQueue::StartAutoPopWindow()
{
    StopAutoPopWindow();
    running = AutoPopWindow();
}

void PopupQueue::StopAutoPopWindow()
{
    running.Cancel();
    icons.Cancel();
    untouchable.reset();
}

Task<> PopupQueue::AutoPopWindow()
{
    co_await NextFrame();
    Data().PlayerHpData.UpdateHp = true;
    const UIManager &ui = GameEntry::UIManager();
    co_await Until(
        [&ui] { return !ui.GetShowingUI(UISortingOrder::ChangeSceneUI_UIView) && !ui.GetShowingUI(UISortingOrder::LoadingUI_UIView); });
    for(const Step &step : steps)
        if(step.isDue())
        {
            if(!untouchable)
                untouchable = std::make_unique<gui::InputLock>();
            try
            {
                co_await (this->*step.show)();
            }
            catch(...)
            {
                Log::Exception(step.name, std::current_exception());
            }
        }
    untouchable.reset();
    Data().PlayerHpData.UpdateHp = true;
    GameEntry::InAppPurchase().RequestUnconsumedProducts(); // paid for in a run of the game that ended too early
    icons = home.buttons.ActivityIconAniCoroutine();
}

Task<> PopupQueue::UntilClosed(UISortingOrder screen, bool opened)
{
    if(!opened)
        co_return;
    untouchable.reset();
    co_await Until([screen] { return !GameEntry::UIManager().GetShowingUI(screen); });
    untouchable = std::make_unique<gui::InputLock>();
}

// ---- from the makers ----

Task<> PopupQueue::ForcedUpdate()
{
    Data().hasPopedForcedUI = true;
    co_await ShowWindow(UISortingOrder::ForcedUpdateUI_UIView);
}

Task<> PopupQueue::Announcement()
{
    Task<> window = ShowWindow(UISortingOrder::NoticeNRewardUI_UIView);
    if(!window.Done())
        Data().NoticeNReward.SetNeedPop(false);
    co_await window;
    co_await UntilClosed(UISortingOrder::OpenChestUI_UIView, true); // with what the notice brought
}

Task<> PopupQueue::WelcomeBack()
{
    Data().AnalysisData.ReturnPlayer = false;
    Data().AnalysisData.SaveToLocal();
    FullSCreenRewardUIPram gift;
    gift.RewardId = 101;
    gift.TipText = "回归介绍";
    gift.AnalyseText = "回归奖励";
    return ShowWindow(UISortingOrder::FullSCreenRewardUI_UIView, gift);
}

Task<> PopupQueue::WindowsOfOthers()
{
    for(const UISortingOrder screen :
        {UISortingOrder::OpenChestUI_UIView, UISortingOrder::CardDrewUI_UIView, UISortingOrder::DailyActivityUI_UIView,
         UISortingOrder::RemoveAdWin_UIView, UISortingOrder::NoAdBundleUIWin_UIView})
        co_await UntilClosed(screen, GameEntry::UIManager().GetShowingUI(screen));
}

// ---- from the last levels ----

Task<> PopupQueue::Coins()
{
    const int coins = Data().RewardGetData.CoinGet;
    Data().RewardGetData.Set(&RewardGetData::CoinGet, 0);
    Data().PlayerGameData.AddGold(coins);
    co_await GameEntry::AnimationController().FlyGold(coins, home.page.m_ItemPivot2.Center());
}

// By the clock and not by the bar: whoever refreshes the page meanwhile stops the bar, but not us.
static Task<> Fill(gui::ProgressBar *bar, float to, float seconds)
{
    bar->TweenValue(to, seconds);
    co_await Seconds(seconds);
    bar->SetValue(to);
}

Task<> PopupQueue::CollectedGoods()
{
    ActivityCollect &collect = Data().Get<ActivityCollect>();
    const ChestGain gain = collect.Take(&RewardGetData::CollectActivityCnt);
    const Activity_CollectInfo *goal = collect.GetInfoByChestId(gain.chest);
    if(!gain.count || !goal)
        co_return;
    auto &goalBar = home.GoalBar();
    GameEntry::SoundComponent().PlaySound(SoundType::gold);
    co_await FlyItem(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, goal->CollectItemIcon), home.page.m_ItemPivot.Center(),
                     home.page.m_ItemPivot3.Center(), goalBar.m_CollectedItem.Center());
    gui::PlayEffect(goalBar.m_PrefabPivot, "CoinFX");
    goalBar.m_Ef_Scale.Play();
    for(int chest = gain.chest; chest < gain.chest + gain.filled; ++chest)
    {
        co_await Fill(&goalBar, goalBar.Maximum(), 0.75f);
        co_await ShowWindow(UISortingOrder::GetCollectUI_UIView, chest);
        if(collect.ActivityComplete && chest == collect.ShowingChestID)
            break; // the last one stays full
        home.UpdateCollectActivityUI(chest + 1);
        goalBar.SetValue(0);
        goalBar.SetMaximum(float(collect.GetMaxCntByID(chest + 1)));
    }
    co_await Fill(&goalBar, float(collect.ShowingProgress), 0.75f);
    goalBar.m_Complete.Select(collect.ActivityComplete ? "yes" : "no");
}

// Stars jump into their button, both bars grow, and each full chest is opened.
Task<> PopupQueue::Chests()
{
    struct Told
    {
        ActivityType type;
        ActivityLoopChest &chest;
        ChestGain gain;
        int windows; // the level chest has one at most
    };
    auto &stars = Data().Get<ActivityStarChest>();
    auto &levels = Data().Get<ActivityLevelChest>();
    const ChestGain newStars = stars.Take(&RewardGetData::StarChestCnt), newLevels = levels.Take(&RewardGetData::LevelChestCnt);
    const Told all[] = {{ActivityType::StarChest, stars, newStars, newStars.filled},
                        {ActivityType::LevelChect, levels, newLevels, std::min(newLevels.filled, 1)}};

    if(newStars.count)
        FlyToButton(ActivityType::StarChest, 0, newStars.count);
    if(auto *button = home.buttons.GetButtonByType(ActivityType::StarChest))
        co_await Until([button] { return !button->m_Ef_ItemJump.Playing() && !button->m_Ef_ItemJumpLeft.Playing(); });

    for(const Told &told : all)
    {
        auto *button = home.buttons.GetButtonByType(told.type);
        if(!told.gain.count || !button)
            continue;
        gui::ProgressBar &progress = *home.buttons.GetBar(*button, told.type);
        int chest = told.gain.chest;
        for(int window = 0; window < told.windows; ++window)
        {
            co_await Fill(&progress, progress.Maximum(), 0.4f);
            const OpenedChest opened{told.chest.GetRewardIDByID(chest), told.type == ActivityType::StarChest};
            co_await ShowWindow(UISortingOrder::OpenChestUI_UIView, opened);
            chest = told.chest.GetNextAvailID(chest);
            progress.SetValue(0);
            progress.SetMaximum(float(told.chest.GetMaxCntByID(window + 1 < told.windows ? chest : told.chest.ShowingChestID)));
        }
        co_await Fill(&progress, float(told.chest.ShowingProgress), 0.4f);
    }
}

Task<> PopupQueue::FirstWinPrize()
{
    const RewardSetInfo *prize = GameEntry::ConfigManager().rewardSetInfoDic->Find(Data().LevelData.disposableLevelrewardID);
    Data().LevelData.ClearDisposableLevelrewardID();
    if(!prize)
        co_return;
    Data().AddProp(*prize, "一次性关卡奖励");
    co_await GameEntry::AnimationController().FlyRewards(GetRewardTypeCnt(*prize), home.page.m_ItemPivot2.Center());
}

Task<> PopupQueue::NewPlace()
{
    const int place = PlaceOfLastLevel();
    Data().Get<CollectionData>().UnlockLevelId = 0;
    co_await ShowWindow(UISortingOrder::CollectUnLockUI_UIView, place);
}

Task<> PopupQueue::NewCards()
{
    for(const auto &[pack, draws] : std::exchange(Data().Get<CollectionData>().waitTweenCardDic, {}))
        for(const std::vector<int> &cards : draws)
            co_await ShowWindow(UISortingOrder::CardDrewUI_UIView, cards);
}

Task<> PopupQueue::SignIn()
{
    ActivitySignIn &signIn = Data().Get<ActivitySignIn>();
    SignInGifts gifts{.days = signIn.GetRewardList(), .collected = signIn.CurrentProgress};
    const RewardCounts today = gifts.collected < int(gifts.days.size()) ? gifts.days[gifts.collected] : RewardCounts();
    gifts.receive = [&signIn] { signIn.ReceiveSignReward(); };
    gifts.showFlight = [today, middle = home.page.m_ItemPivot2.Center()] {
        GameEntry::Run(GameEntry::AnimationController().FlyRewards(today, middle));
    };
    return ShowWindow(UISortingOrder::SignInUI_UIView, gifts);
}

Task<> PopupQueue::VideoCoins() { return ShowWindow(UISortingOrder::WatchAdsWin_UIView); }

Task<> PopupQueue::Review()
{
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, true);
    return ShowWindow(UISortingOrder::ReviewUIWin_UIView);
}

// ---- flights ----

void PopupQueue::FlyToButton(ActivityType type, int page, int count)
{
    auto *button = home.buttons.GetButtonByType(type);
    if(!button)
        return;
    button->m_Com_Collection.m_collectType.Select(page);
    button->m_Com_Collection.m_title.SetVar("count", count);
    const bool onTheRight = home.buttons.GetLeftOrRightByActivityType(type) == 1;
    (onTheRight ? button->m_Ef_ItemJumpLeft : button->m_Ef_ItemJump).Play([button] {
        GameEntry::SoundComponent().PlaySound(SoundType::get_star);
        gui::PlayEffect(button->m_PrefabPivot, "CoinFX");
        button->m_Ef_Scale.Play();
    });
}

// Gone with whoever holds it, also when a flight is broken off.
struct Picture
{
    Weak<gui::Object> object;
    ~Picture()
    {
        if(object)
            object->RemoveFromParent();
    }
};

// A picture grows on its way to where it can be seen well, rests, and flies to where it belongs.
Task<> PopupQueue::FlyItem(std::string picture, Vec2 from, Vec2 over, Vec2 to)
{
    gui::Component &page = home.page;
    auto &item = page.AddNew(std::make_unique<gui::Image>(picture));
    const Picture held{item};
    item.SetTouchable(false);
    item.SetSize({150, 150});
    item.SetPivot({0.5f, 0.5f}, true);
    item.SetPosition(page.FromStage(from));
    const Vec2 middle = page.FromStage(over), end = page.FromStage(to);
    Tween(item, Property::Scale, {.x = 1, .y = 1}).From({.x = 0, .y = 0}).In(0.5f, Ease::BackOut);
    Tween rise(item, Property::Position, {.x = middle.x, .y = middle.y});
    co_await rise.In(0.5f).Done();
    co_await Seconds(0.5);
    Tween(item, Property::Scale, {.x = 0.6f, .y = 0.6f}).In(0.5f, Ease::QuadIn);
    Tween flight(item, Property::Position, {.x = end.x, .y = end.y});
    co_await flight.In(0.5f, Ease::QuadIn).Done();
}
