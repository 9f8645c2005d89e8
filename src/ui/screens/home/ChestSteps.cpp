#include "ui/screens/home/ChestSteps.h"
#include "activities/chests/ActivityCollect.h"
#include "activities/chests/ActivityLoopChest.h"
#include "data/config/ConfigManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Scheduler.h"
#include "engine/gui/Curve.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/ProgressFlights.h"
#include "ui/screens/home/chests/OpenedChest.h"

static DataManager &Data() { return GameEntry::DataManager(); }

namespace
{
// Adds earned progress to an activity's chests at once, then animates the bar and the coin counter step by step. Keeps the displayed values
// every frame, so that a refresh of the page does not show the result early. Chests that are still unopened when it is cancelled, because
// the player has started a level, come first the next time.
class ChestBarAnimation
{
public:
    using FindBar = std::function<gui::ProgressBar *()>; // called each time, because buttons can change places

    ChestBarAnimation(ActivityProgress &activity, int RewardGetData::*tally, FindBar findBar)
        : activity(activity), findBar(std::move(findBar))
    {
        const std::size_t waiting = activity.unopenedChests.size();
        chest = waiting ? activity.unopenedChests.front() : activity.CurrentChestID;
        maximum = float(activity.GetMaxCntByID(chest));
        value = waiting ? maximum : std::min(maximum, float(activity.CurrentProgress));
        count = activity.Take(tally);
        coins.LandAllBut(CoinsOfUnopened(waiting)); // the counter already shows those of earlier returns home
        isFull = !activity.unopenedChests.empty();
        hasNews = count || isFull;
        holding.Start();
    }

    bool HasNews() const { return hasNews; }
    int Count() const { return count; } // progress earned
    int Chest() const { return chest; } // shown by the bar
    bool IsFull() const { return isFull; }

    // Grows the bar to its maximum, or to the final progress in the last chest.
    Task<> Fill(float seconds)
    {
        const float from = value, to = IsFull() ? maximum : float(activity.ShowingProgress);
        for(float time = 0; time < seconds; time += float(Scheduler::Current().FrameTime()))
        {
            value = from + (to - from) * gui::Eased(gui::Ease::QuadOut, time / seconds);
            co_await NextFrame();
        }
        value = to;
        Show();
    }

    // The reward set of the full chest, for the window that shows it and holds its coins from now on. `forAll`: no other chest is opened.
    int HandOver(bool forAll = false)
    {
        std::vector<int> &unopened = activity.unopenedChests;
        unopened.erase(unopened.begin(), forAll ? unopened.end() : unopened.begin() + 1);
        coins.LandAllBut(std::min(coins.Count(), CoinsOfUnopened()));
        return activity.GetRewardIDByID(chest);
    }

    // Moves the bar to the next chest, if there is one.
    void NextChest()
    {
        isFull = !activity.unopenedChests.empty();
        if(!isFull)
            coins.LandAllBut(0);
        if(!isFull && activity.ActivityComplete)
            return;
        chest = isFull ? activity.unopenedChests.front() : activity.ShowingChestID;
        value = 0;
        maximum = float(activity.GetMaxCntByID(chest));
    }

private:
    int CoinsOfUnopened(std::size_t from = 0) const
    {
        int sum = 0;
        for(; from < activity.unopenedChests.size(); ++from)
            if(const auto *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(activity.GetRewardIDByID(activity.unopenedChests[from])))
                sum += set->GoldCnt;
        return sum;
    }
    void Show() const
    {
        if(gui::ProgressBar *bar = hasNews ? findBar() : nullptr)
        {
            bar->SetMaximum(maximum);
            bar->SetValue(value);
        }
    }

    ActivityProgress &activity;
    FindBar findBar;
    float value = 0, maximum = 0;
    int count = 0, chest = 0;
    bool isFull = false, hasNews = false;
    AnimationController::GoldInAir coins{GameEntry::AnimationController(), 0};
    gui::Ticker holding{[this](float) { Show(); }};
};
}

// ---- daily goal ----

Task<> ShowCollectedGoods(PopupQueue &queue)
{
    static constexpr float barTime = 0.75f;
    HomePage &home = queue.home;
    auto &pbCollect = home.GoalBar();
    ActivityCollect &collectChest = Data().Get<ActivityCollect>();
    ChestBarAnimation animation(collectChest, &RewardGetData::CollectActivityCnt, [&pbCollect] { return &pbCollect; });
    const Activity_CollectInfo *goal = collectChest.GetInfoByChestId(animation.Chest());
    if(!animation.HasNews() || !goal)
        co_return;

    int prizeOnTheBar = animation.Chest();
    gui::Ticker holding([&](float) {
        home.UpdateCollectActivityUI(prizeOnTheBar);
        pbCollect.m_Complete.Select(collectChest.ActivityComplete && !animation.IsFull() ? "yes" : "no");
    });
    holding.Start();

    if(animation.Count())
    {
        FlightLayer &sky = GameEntry::AnimationController().sky;
        GameEntry::SoundComponent().PlaySound(SoundType::bullion1);
        co_await sky.InitSingleItemThenFly(goal->CollectItemIcon, animation.Count(), home.page.m_ItemPivot.Center(),
                                           home.page.m_ItemPivot3.Center(), home.page.m_ItemPivot4.Center(),
                                           pbCollect.m_CollectedItem.Center());
        sky.Burst("CoinFX", pbCollect.m_PrefabPivot.Center());
        pbCollect.m_Ef_Scale.Play();
        co_await animation.Fill(barTime);
    }
    while(animation.IsFull())
    {
        animation.HandOver();
        prizeOnTheBar = animation.Chest() + 1; // the window shows this chest's prize and then the next one
        co_await queue.ShowWindow(UISortingOrder::GetCollectUI_UIView, animation.Chest());
        animation.NextChest();
        prizeOnTheBar = animation.Chest();
        co_await animation.Fill(barTime);
    }
}

// ---- stars and levels ----

static constexpr float chestBarTime = 0.4f;

static Task<> OpenChests(PopupQueue &queue, ChestBarAnimation &animation, int chestType)
{
    while(animation.IsFull())
    {
        OpenedChest chest;
        chest.rewardId = animation.HandOver(chestType == ChestType::Level); // one window for all level chests that were filled
        chest.chestType = chestType;
        co_await queue.ShowWindow(UISortingOrder::OpenChestUI_UIView, chest);
        animation.NextChest();
        co_await animation.Fill(chestBarTime);
    }
}

Task<> ShowProgress(PopupQueue &queue)
{
    ActivityButtons &buttons = queue.home.buttons;
    const auto barOf = [&buttons](ActivityType type) -> ChestBarAnimation::FindBar {
        return [&buttons, type] {
            ActivityButtons::Button *button = buttons.GetButtonByType(type);
            return button ? ActivityButtons::GetBar(*button, type) : nullptr;
        };
    };
    ChestBarAnimation stars(Data().Get<ActivityStarChest>(), &RewardGetData::StarChestCnt, barOf(ActivityType::StarChest));
    ChestBarAnimation levels(Data().Get<ActivityLevelChest>(), &RewardGetData::LevelChestCnt, barOf(ActivityType::LevelChect));

    co_await FlyProgressToButtons(buttons, stars.Count());
    co_await queue.RunStep(PopupOrder::CrossRiverResult);
    co_await Until([] { return !GameEntry::AnimationController().GoldFlying(); });
    if(!stars.HasNews() && !levels.HasNews())
        co_return;

    const Task<> starBar = stars.Fill(chestBarTime), levelBar = levels.Fill(chestBarTime);
    co_await starBar;
    co_await levelBar;
    co_await OpenChests(queue, stars, ChestType::Star);
    co_await OpenChests(queue, levels, ChestType::Level);
}
