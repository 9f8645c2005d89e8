/*
 * Draws the dungeon's map and plays the player's progress on it. OnOpen builds the map from the
 * record last shown and then starts one coroutine, RefreshUIAndRewardPlayer, which runs its steps
 * strictly in turn: the curtain, the first visit's scroll, coins and keys, chests, and last the
 * step to the next level. Two records drive it: the showing one is what the map displayed before,
 * the current one is where the player really stands, and the last step brings them together. The
 * flag isAnimation links the coroutine with the regular update, which closes an ended dungeon only
 * when nothing is playing.
 */
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/RefreshCounters.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "team/TeamManager.h"
#include "ui/GUIDungeon/UI_DungeonRewardFlyCom.h"
#include "ui/GUIDungeon/UI_DungeonUI.h"
#include "ui/screens/activities/dungeon/DungeonMap.h"
#include "ui/screens/activities/dungeon/DungeonScreen.h"
#include "ui/screens/common/UntilClosed.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/RewardBubble.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <optional>

using OpenFrom = ActivityDungeon::DungeonUIOpenFrom;
using RecordType = ActivityDungeon::RecordType;

// The dungeon's map. It opens with the progress that the player last saw, then pays and shows what was won since. Whatever is cut short
// resumes at the next opening.
class DungeonUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonUI>, public ChestHost
{
public:
    void OnOpen(OpenFrom openFrom);
    void AfterRewardAnimation() override { map->InitRewardBtnLookType(); }

private:
    void UpdateBySecond() override;
    void OnCloseHandle() override { StartHomePopups(); } // lets the play button rest while the map fades away
    void OnDisable() override;
    static void StartHomePopups();
    void InitClicks();
    void OnPlayBtnClick(int index);
    static void TraceEntry(OpenFrom openFrom);

    Task<> RefreshUIAndRewardPlayer();
    Task<> PlayFirstInScrollPosition();
    Task<> PlayRewardFlyAnimation();
    Task<> PlayRewardBtnScrollAnimation();
    Task<> PlayPlayBtnScrollAnimation();

    // Empty until OnOpen has built it on the loaded picture; the click handlers and the coroutine
    // use it without a check, so they may only be started after that.
    std::optional<DungeonMap> map;
    // True while RefreshUIAndRewardPlayer is at work; it holds back the closing in UpdateBySecond.
    bool isAnimation = false;
};

static const Screen<DungeonUI_UIView> screen(UISortingOrder::DungeonUI_UIView);

static constexpr float scrollTime = 0.8f, firstScrollTime = 2.5f;
static constexpr int topChestType = 6; // the golden one, as on the map

static bool Shows(UISortingOrder window) { return GameEntry::UIManager().GetShowingUI(window); }

void DungeonUI_UIView::OnOpen(OpenFrom openFrom)
{
    // A second call on an open map must not go on: it would replace the map under the running
    // coroutine and start the payout sequence again beside it.
    if(IsShowing())
        return;
    const ActivityDungeon &dungeon = Dungeon();
    ui().m_DungeonUIBgLoader.SetUrl(Background());
    SetTitleColor(ui().m_TimeCom);
    ShowTime(ui().m_TimeCom);
    map.emplace(ui().m_DungeonUILoader, dungeon);
    // Uses the showing record on purpose. PlayPlayBtnScrollAnimation switches the buttons to the
    // current one when the player can see the change.
    map->InitPlayBtnLookType(RecordType::showing);
    map->InitRewardBtnLookType();
    // Offset 0 is the upper end with the last chest, where the first visit's scroll begins. Later
    // visits start at the level last shown.
    const float offset = dungeon.Data().isFirstIn ? 0 : map->OffsetOfLevel(dungeon.GetRecoreCurentIndex(RecordType::showing));
    ui().m_DungeonUILoader.SetOffset({0, offset});
    InitClicks();
    TraceEntry(openFrom);
    // Must come last, since the coroutine works with the map and the offset prepared above.
    Run(RefreshUIAndRewardPlayer());
}

void DungeonUI_UIView::InitClicks()
{
    ui().m_CloseBtn.OnClick([this] { Close(); });
    ui().m_TipBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::DungeonTipUI_UIView); });
    for(int index = 0; index < std::ssize(map->playBtns); ++index)
        map->playBtns[std::size_t(index)]->OnClick([this, index] { OnPlayBtnClick(index); });
    for(int index = 0; index < std::ssize(map->rewardBtns); ++index)
    {
        auto *chest = map->rewardBtns[std::size_t(index)];
        chest->OnClick([this, chest, index] { ShowRewardBubble(ui(), *chest, Dungeon().GetRewardId(index)); });
    }
}

// Passed levels can be replayed. A level further ahead only shakes, except in the developers' test mode.
void DungeonUI_UIView::OnPlayBtnClick(int index)
{
    // A negative index means that no level is left to pass, so each button opens its level. With
    // next at 3, buttons 0 to 3 open and button 4 shakes.
    const int next = Dungeon().GetRecoreCurentIndex();
    if(next >= 0 && index > next && !GameEntry::DataManager().GameConfigData.ClientTestMode())
        map->playBtns[std::size_t(index)]->m_Refuse.Play();
    else
        Dungeon().OpenPlayPopUI(index);
}

void DungeonUI_UIView::TraceEntry(OpenFrom openFrom)
{
    // Indexed by the enum value less one, so the texts have to keep the order of
    // DungeonUIOpenFrom. The check below lets through only the values from DungeonClickPop up to,
    // but not including, DungeonBackPop; a new value in between needs its text here.
    static constexpr const char *reasons[] = {"主页入口", "副本开始弹窗", "副本每天提示弹窗", "领取奖励"};
    if(openFrom < OpenFrom::DungeonClickPop || openFrom >= OpenFrom::DungeonBackPop)
        return;
    // The level is reported counting from one: index 4 goes out as chal_id 5.
    AnalysisHelper::TraceEventWithData("instance_in", {{"instance_reason", reasons[int(openFrom) - 1]},
                                                       {"level_id", GameEntry::DataManager().LevelData.levelIndex},
                                                       {"chal_id", Dungeon().GetRecoreCurentIndex() + 1},
                                                       {"lives_bank", int(GameEntry::Team().LivesBankList.size())},
                                                       {"inst_theme", Dungeon().GetDungeonName()}});
}

// After the period ends, switches to the farewell window once the map is idle.
void DungeonUI_UIView::UpdateBySecond()
{
    using enum UISortingOrder;
    ShowTime(ui().m_TimeCom);
    // Closing during the playback would cut off rewards, and closing under the survey would take
    // it from a player who is typing. The test is repeated at each update, so the closing is only
    // put off.
    const bool isBusy =
        isAnimation || Shows(DungeonFeedbackUI_UIView) || Shows(DungeonTanksUI_UIView) || Shows(DungeonChangeSceneUI_UIView);
    if(Dungeon().IsDungeonTimeOver() && !isBusy)
        ActivityDungeon::CloseAllDungeonUI();
}

void DungeonUI_UIView::OnDisable()
{
    // The map may have paid coins and taken pass keys, so the displays elsewhere are told to
    // refresh.
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
    RefreshCounters();
    StartHomePopups();
}

void DungeonUI_UIView::StartHomePopups()
{
    if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->StartAutoPopWindow();
}

// ---- showing what was won ----

Task<> DungeonUI_UIView::RefreshUIAndRewardPlayer()
{
    // Held until the coroutine ends, so no level can be opened and no chest tapped while the map
    // moves by itself.
    const InputLock lock(*this);
    isAnimation = true;
    // The curtain would hide the animations, so they wait until it has gone.
    co_await UntilClosed(UISortingOrder::DungeonChangeSceneUI_UIView);
    if(Dungeon().Data().isFirstIn)
        co_await PlayFirstInScrollPosition();
    if(Dungeon().GetRecoreCurentIndex(RecordType::showing) >= 0)
        co_await PlayRewardFlyAnimation();
    // More than one chest can be due. The loop ends only because each round books its chest with
    // RewardPlayer; a round that skipped that call would repeat forever.
    while(Dungeon().IsNeedReward())
        co_await PlayRewardBtnScrollAnimation();
    // Has to follow the chests, because the step looks into rewardedLevels to learn whether the
    // last chest was given.
    if(Dungeon().IsNeedAnimation())
        co_await PlayPlayBtnScrollAnimation();
    isAnimation = false;
}

// From the last chest down the whole path.
Task<> DungeonUI_UIView::PlayFirstInScrollPosition()
{
    // Booked before the scroll, so a player who closes the map halfway does not get it again; the
    // next opening starts at the level last shown.
    Dungeon().SetFirstInOver();
    co_await Seconds(0.4);
    co_await map->ScrollTo(ui().m_DungeonUILoader.Range().y, firstScrollTime);
}

// Books the coins and pass keys of the last level, and shows their amounts side by side.
Task<> DungeonUI_UIView::PlayRewardFlyAnimation()
{
    DataManager &data = GameEntry::DataManager();
    std::vector<std::pair<const char *, int>> items;
    if(const int coins = data.RewardGetData.CoinGet; coins > 0)
    {
        // The pending amount is cleared and the gold added before anything flies. Closing the map
        // during the flight therefore neither loses the coins nor pays them twice.
        data.RewardGetData.Set(&RewardGetData::CoinGet, 0);
        data.PlayerGameData.AddGold(coins);
        items.emplace_back("coins", coins);
    }
    // Without a battle pass, or with no new keys, only the coins are shown; with neither, the list
    // stays empty and the method returns without waiting.
    if(ActivityBase *pass = ActivityBase::Find(ActivityType::BattlePass))
        if(const int keys = pass->TakeButtonProgress().count; keys > 0)
            items.emplace_back("keys", keys);

    const float count = float(items.size());
    std::vector<Task<>> flights;
    std::vector<gui::Object *> flying;
    for(const auto &[page, amount] : items)
    {
        const float place = float(flights.size());
        auto &item = ui().AddNew(GUIDungeon::UI_DungeonRewardFlyCom::CreateInstance());
        // Centres the row of items. On a screen 1000 wide with two items of width 200, the left
        // edges are 500 + 200 * (0 - 1) = 300 and 500 + 200 * (1 - 1) = 500, so the row reaches
        // from 300 to 700. Vertically the middle of an item lies at 40% of the height.
        item.SetPosition({ui().Width() / 2 + item.Width() * (place - count / 2), ui().Height() * 0.4f - item.Height() / 2});
        item.SetAlpha(0);
        item.m_LookType.Select(page);
        item.m_n1.SetText(Format("+{0}", amount));
        // The items begin 0.2 s apart, but the second animation has the same delay for each of
        // them. With two items m_t1 starts after 0 and 0.2 s, and m_t0 after 0.6 s for both.
        item.m_t1.Play({.delay = 0.2f * place});
        flights.push_back(item.m_t0.Played({.delay = 0.2f * count + 0.2f}));
        flying.push_back(&item);
    }
    // The items are removed only after the last flight is over, not one by one.
    for(const Task<> &flight : flights)
        co_await flight;
    for(gui::Object *item : flying)
        item->RemoveFromParent();
}

Task<> DungeonUI_UIView::PlayRewardBtnScrollAnimation()
{
    ActivityDungeon &dungeon = Dungeon();
    // Nothing is booked during this scroll, so a map closed here offers the same chest again at
    // the next opening.
    co_await map->ScrollTo(map->OffsetOfChest(dungeon.GetRewardIndex()), scrollTime);
    // The type and the reward are read before RewardPlayer, which changes what is due next. Types
    // from 6 upwards open with the "top" picture, type 5 does not.
    const int type = dungeon.GetRewardUiType();
    const OpenedChest chest = {.rewardId = dungeon.GetRewardId(), .newChestType = type, .picture = type >= topChestType ? "top" : ""};
    // Booked before the window opens, so the reward is the player's even if the chest's animation
    // is never seen to its end.
    dungeon.RewardPlayer(true);
    GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, chest);
    // Keeps the next round of the loop from opening its chest over this one.
    co_await UntilClosed(UISortingOrder::OpenChestUI_UIView);
    map->InitRewardBtnLookType();
}

// After the last chest there is no survey: the player stays on the finished map.
Task<> DungeonUI_UIView::PlayPlayBtnScrollAnimation()
{
    ActivityDungeon &dungeon = Dungeon();
    // Both are read before SnycCurentToShowing overwrites the showing record. With 2 shown and 3
    // current, the map scrolls to 3, m_Pass plays on button 2 and m_Hop on button 3. After the
    // final level next is negative, and only m_Pass plays.
    const int won = dungeon.GetRecoreCurentIndex(RecordType::showing), next = dungeon.GetRecoreCurentIndex();
    // The rewarded levels are numbered from one, so the number of the last level equals the level
    // count.
    const bool endsWithChest = next < 0 && std::ranges::count(dungeon.Data().rewardedLevels, dungeon.GetLevelCount());
    if(next >= 0)
        co_await map->ScrollTo(map->OffsetOfLevel(next), scrollTime);
    map->InitPlayBtnLookType(RecordType::current);
    // From here on the step counts as seen. If the map is closed during the scroll above, it is
    // played again next time.
    dungeon.SnycCurentToShowing();
    if(won >= 0 && won < std::ssize(map->playBtns))
        map->playBtns[std::size_t(won)]->m_Pass.Play();
    if(next >= 0 && next < std::ssize(map->playBtns))
        map->playBtns[std::size_t(next)]->m_Hop.Play();
    if(endsWithChest)
        co_return;
    // The check decides only about the pause. PopFeedbackUI is called in either case.
    if(dungeon.IsNeedPopFeedbackUI())
        co_await Seconds(0.7); // the step is seen before the survey covers it
    dungeon.PopFeedbackUI();
}
