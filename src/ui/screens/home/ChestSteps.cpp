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
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/PopupQueue.h"
#include "ui/screens/home/ProgressFlights.h"
#include "ui/screens/home/chests/OpenedChest.h"

static DataManager &Data() { return GameEntry::DataManager(); }

namespace
{
// Adds earned progress to an activity's chests at once, then animates the bar and the coin counter step by step. Keeps the displayed values
// every frame, so that a refresh of the page does not show the result early.
class ChestBarAnimation
{
public:
    using FindBar = std::function<gui::ProgressBar *()>; // called each time, because buttons can change places

    ChestBarAnimation(ActivityProgress &activity, int RewardGetData::*tally, FindBar findBar)
        : activity(activity), findBar(std::move(findBar))
    {
        const int owned = Data().PlayerGameData.GoldCnt;
        value = float(activity.CurrentProgress);
        maximum = float(activity.GetMaxCntByID(activity.CurrentChestID));
        gain = activity.Take(tally);
        chest = gain.chest;
        coins.LandAllBut(Data().PlayerGameData.GoldCnt - owned);
        holding.Start();
    }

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

    bool IsFull() const { return opened < gain.filled; }

    // The reward set of the full chest, for the window that shows it and holds its coins from now on.
    int HandOver()
    {
        const int id = activity.GetRewardIDByID(chest);
        if(const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(id))
            coins.LandAllBut(coins.Count() - set->GoldCnt);
        return id;
    }

    // Moves the bar to the next chest, if there is one. `skipTheRest` goes straight to the player's current chest.
    void NextChest(bool skipTheRest = false)
    {
        opened = skipTheRest ? gain.filled : opened + 1;
        if(!IsFull())
            coins.LandAllBut(0);
        if(!IsFull() && activity.ActivityComplete)
            return;
        chest = IsFull() ? activity.GetNextAvailID(chest) : activity.ShowingChestID;
        value = 0;
        maximum = float(activity.GetMaxCntByID(chest));
    }

    ChestGain gain;
    int chest = 0; // shown by the bar

private:
    void Show() const
    {
        if(gui::ProgressBar *bar = gain.count ? findBar() : nullptr)
        {
            bar->SetMaximum(maximum);
            bar->SetValue(value);
        }
    }

    ActivityProgress &activity;
    FindBar findBar;
    float value = 0, maximum = 0;
    int opened = 0;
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
    const Activity_CollectInfo *goal = collectChest.GetInfoByChestId(animation.chest);
    if(!animation.gain.count || !goal)
        co_return;

    int prizeOnTheBar = animation.chest;
    gui::Ticker holding([&](float) {
        home.UpdateCollectActivityUI(prizeOnTheBar);
        pbCollect.m_Complete.Select(collectChest.ActivityComplete && !animation.IsFull() ? "yes" : "no");
    });
    holding.Start();

    FlightLayer &sky = GameEntry::AnimationController().sky;
    GameEntry::SoundComponent().PlaySound(SoundType::bullion1);
    co_await sky.InitSingleItemThenFly(goal->CollectItemIcon, animation.gain.count, home.page.m_ItemPivot.Center(),
                                       home.page.m_ItemPivot3.Center(), home.page.m_ItemPivot4.Center(),
                                       pbCollect.m_CollectedItem.Center());
    sky.Burst("CoinFX", pbCollect.m_PrefabPivot.Center());
    pbCollect.m_Ef_Scale.Play();
    co_await animation.Fill(barTime);
    while(animation.IsFull())
    {
        animation.HandOver();
        prizeOnTheBar = animation.chest + 1; // the window shows this chest's prize and then the next one
        co_await queue.ShowWindow(UISortingOrder::GetCollectUI_UIView, animation.chest);
        animation.NextChest();
        co_await animation.Fill(barTime);
    }
}

// ---- stars and levels ----

static constexpr float chestBarTime = 0.4f;

static Task<> OpenChests(PopupQueue &queue, ChestBarAnimation &animation, int chestType)
{
    constexpr int most = 10; // the others are paid as well, but the player does not have to open them all
    for(int opened = 1; animation.IsFull(); ++opened)
    {
        OpenedChest chest;
        chest.rewardId = animation.HandOver();
        chest.chestType = chestType;
        co_await queue.ShowWindow(UISortingOrder::OpenChestUI_UIView, chest);
        animation.NextChest(chestType == ChestType::Level || opened == most); // one window for all level chests that were filled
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

    co_await FlyProgressToButtons(buttons, stars.gain.count);
    co_await queue.RunStep(PopupOrder::CrossRiverResult);
    co_await Until([] { return !GameEntry::AnimationController().GoldFlying(); });
    if(!stars.gain.count && !levels.gain.count)
        co_return;

    const Task<> starBar = stars.Fill(chestBarTime), levelBar = levels.Fill(chestBarTime);
    co_await starBar;
    co_await levelBar;
    co_await OpenChests(queue, stars, ChestType::Star);
    co_await OpenChests(queue, levels, ChestType::Level);
}
