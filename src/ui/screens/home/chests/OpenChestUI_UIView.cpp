/*
 * Plays the opening of queued chests. OnOpen queues each chest and starts Tell() for the first;
 * Tell fills the window, waits for a tap or a timeout, opens the lid, waits for a tap, clears the
 * rewards away and lets ShowNext reopen the window for the rest of the queue. The steps share the
 * queue, the reward cells that InitReward builds, and the tap signal. ChooseLeaving runs before
 * CloseChestAni, because the screen below decides whether rewards fly, fade or stay.
 */
#include "ui/screens/home/chests/OpenChestUI_UIView.h"
#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/flights/RewardPlaces.h"
#include <algorithm>

using gui::Ease;
using gui::Property;
using gui::Tween;

static const Screen<OpenChestUI_UIView> screen(UISortingOrder::OpenChestUI_UIView);

// Null for id 0 and for an id that has no row; Rewards() then falls back to the list that the
// caller put into the chest.
static const RewardSetInfo *RewardSet(const OpenedChest &chest)
{
    return chest.rewardId ? GameEntry::ConfigManager().rewardSetInfoDic->Find(chest.rewardId) : nullptr;
}
static RewardCounts Rewards(const OpenedChest &chest) { return RewardSet(chest) ? GetRewardTypeCnt(*RewardSet(chest)) : chest.rewards; }

void OpenChestUI_UIView::OnOpen(const OpenedChest &chest)
{
    // Remembers the present window and tests the one before it. A queue left by an older window is
    // dropped, so the new chest becomes the front one and gets its own Tell().
    if(std::exchange(window, ui()).Get() != &ui()) // it has been closed since
        chests.clear();
    chests.push_back({chest, AnimationController::GoldInAir(GameEntry::AnimationController(), Rewards(chest))});
    if(chests.size() == 1)
        Run(Tell());
}

// Also called if another screen closes this one. The counters then show the player's real totals.
void OpenChestUI_UIView::OnDisable()
{
    for(Waiting &waiting : chests)
        waiting.coins.LandAllBut(0);
    GameEntry::Event().Fire(TimeUpdateEventArg());
}

Task<> OpenChestUI_UIView::Tell()
{
    InitChestType(chests.front().chest);
    InitReward(chests.front().chest);
    ui().OnClick([this] { tapped.Set(true); });
    GameEntry::SoundComponent().PlaySound(SoundType::box_drop);
    ui().m_Ef_Open.Play();
    ui().m_Ef_TextClaim.Play();
    ui().m_Com_Chest.m_Ef_Enter.Play();
    co_await FirstOf(Tap(), OpenChestEnumerator());
    co_await OpenLid();
    co_await Tap();
    co_await CloseChestAni(ChooseLeaving());
    ShowNext();
}

// Opens a fresh window for the next chest in the same frame, so that none is missing in between.
void OpenChestUI_UIView::ShowNext()
{
    // The queue is moved out before closing, so an OnDisable during the close finds an empty list
    // and does not land the coins of chests still waiting. With three chests queued, the loop
    // passes on two: the first starts a new Tell() and the other queues behind it.
    std::list<Waiting> later = std::move(chests);
    later.pop_front();
    CloseNoAni();
    for(const Waiting &next : later)
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, next.chest);
}

// ---- contents ----

void OpenChestUI_UIView::InitChestType(const OpenedChest &chest)
{
    // The order must match the ChestType constants, since chestType plus a place is the index:
    // Club + 2 = 12 is "club_3".
    static constexpr const char *looks[] = {"level", "star",   "race_1", "race_2", "race_3",   "daily_1", "daily_2", "daily_3",  "daily_4",
                                            "vault", "club_1", "club_2", "club_3", "streak_1", "album",   "fair",    "fair_hard"};
    static constexpr const char *newLooks[] = {"low", "low", "chest", "chest", "high", "high"};
    // An index out of range takes the nearest end instead of reading past the list: newChestType 9
    // becomes index 8, then 5, which is "high".
    const auto nearest = [](const auto &list, int index) { return list[std::clamp(index, 0, int(std::size(list)) - 1)]; };
    const std::string name = !chest.picture.empty() ? chest.picture
                             : chest.newChestType   ? nearest(newLooks, chest.newChestType - 1)
                                                    : nearest(looks, chest.chestType);
    ui().m_Com_Chest.m_Loader_Chest.SetUrl(Format("Large_{0}_closed", name));
    ui().m_Com_Chest.m_Loader_ChestOpen.SetUrl(Format("Large_{0}_open", name));
}

// Shows goods before other rewards.
void OpenChestUI_UIView::InitReward(const OpenedChest &chest)
{
    cells.clear();
    // Cells start at scale 0 and stay unseen until SpreadRewards grows them. The type and count
    // are kept because CloseChestAni needs them for the flights.
    const auto add = [this](RewardType type, int count) -> auto &
    {
        auto &cell = ui().m_Rewards.AddNew(GuiGameStage::UI_RewardItemCom::CreateInstance());
        ShowReward(cell, type, count, "04");
        cell.SetPivot({0.5f, 0.5f}, true);
        cell.SetScale(0);
        cells.push_back({type, count, &cell});
        return cell;
    };
    if(const RewardSetInfo *set = RewardSet(chest))
        for(const int id : set->ModelUnlock)
            if(const GoodModelInfo *good = GameEntry::ConfigManager().goodModelInfoDic->Find(id))
            {
                auto &cell = add(RewardType::Model, 1);
                cell.m_CntType.Select("card"); // hides the amount
                cell.m_icon.SetScale(1.5f);    // the picture has a wide margin
                cell.m_icon.SetTexture(GameEntry::GoodModels().GetPicture(good->modeName));
            }
    for(const auto &[type, count] : Rewards(chest))
        if(count > 0)
            add(type, count);
}

// The rewards rise from the chest one after the other and form arches above it.
void OpenChestUI_UIView::SpreadRewards()
{
    const int count = int(cells.size());
    // More rewards mean smaller cells: 6 use 250, 7 use 170, 13 use 125, and 780 / size then gives
    // 3, 4 or 6. Two or four rewards get wider gaps, 400 instead of 340.
    const float size = count <= 6 ? 250.f : count <= 12 ? 170.f : 125.f;
    const std::vector<Vec2> places = RewardPlaces(count, {size * (count == 2 || count == 4 ? 1.6f : 1.36f), size * 1.5f}, int(780 / size));
    const Vec2 overTheChest = {0, -400};
    for(int i = 0; i < count; ++i)
    {
        // y grows downwards, so the added term lowers the outer places and bends each row into an
        // arch: x = 400 adds 100, x = 0 adds nothing.
        const Vec2 to = overTheChest + places[i] + Vec2{0, places[i].x * places[i].x / 1600};
        GuiGameStage::UI_RewardItemCom &cell = *cells[i].cell;
        // The last cell starts less than 0.4 seconds after the first. With 4 rewards the step is
        // 0.1; with 8 it is 0.05 and the last waits 0.35.
        const float after = float(i) * std::min(0.1f, 0.4f / float(count));
        Tween(cell, Property::Scale, {.x = size / cell.Width()}).After(after).In(0.35f, Ease::BackOut);
        Tween(cell, Property::Position, {.x = to.x, .y = to.y}).After(after).In(0.45f, Ease::BackOut).Then([&cell] {
            cell.m_Ef_UpNDown.Play({.times = -1});
        });
    }
}

// ---- opening ----

// Waits for the next tap. Earlier taps do not count.
Task<> OpenChestUI_UIView::Tap()
{
    tapped = {};
    co_await tapped;
}

// The chest shakes if the player does not tap, and finally opens by itself.
Task<> OpenChestUI_UIView::OpenChestEnumerator()
{
    co_await Seconds(1);
    ui().m_Com_Chest.m_Ef_Idle.Play();
    co_await Seconds(4);
}

Task<> OpenChestUI_UIView::OpenLid()
{
    const gui::InputLock untouchable;
    auto &chest = ui().m_Com_Chest;
    // An early tap can arrive while these are still running; they would then go on playing during
    // the opening.
    for(gui::Transition *entry : {&ui().m_Ef_Open, &ui().m_Ef_TextClaim, &chest.m_Ef_Enter, &chest.m_Ef_Idle})
        entry->Stop();
    ui().m_Ef_TextClaim.Play({.to = 0.2f, .reverse = true});
    GameEntry::SoundComponent().PlaySound(SoundType::award);
    chest.m_Ef_OpenChest.SetHook("Open", [this] {
        gui::PlayEffect(ui().m_ParticalSystemPivot, "OpenChestStar");
        ui().m_Ef_RewardMove.Play();
        SpreadRewards();
    });
    chest.m_Ef_OpenChest.SetHook("OpenOver", [this] { ui().m_Ef_TextContinue.Play(); });
    co_await chest.m_Ef_OpenChest.Played();
}

// ---- closing ----

// Some screens hide the counters of the home screen and show the rewards themselves. The first one that is open decides.
OpenChestUI_UIView::Leaving OpenChestUI_UIView::ChooseLeaving() const
{
    using enum UISortingOrder;
    static constexpr std::pair<UISortingOrder, Leaving> hosts[] = {{BattlePassActivityUI_UIView, Leaving::CloseAll},
                                                                   {DailyActivityUI_UIView, Leaving::CloseAll},
                                                                   {DungeonUI_UIView, Leaving::CloseAll},
                                                                   {TeamShoppingUI_UIView, Leaving::CloseAll},
                                                                   {NewTreasureUI_UIView, Leaving::CloseAll},
                                                                   {ActivityInstanceUI_UIView, Leaving::Fade}};

    UIManager &screens = GameEntry::UIManager();
    // Tested before the table, whose first row would answer CloseAll for this same screen and
    // leave no flight.
    if(screens.GetShowingUI(BattlePassActivityUI_UIView) && std::ranges::any_of(cells, IsCardPack, &Cell::type))
    {
        screens.CloseUI(BattlePassActivityUI_UIView); // cards are shown on the home screen
        return Leaving::Fly;
    }
    for(const auto &[order, leaving] : hosts)
        if(BaseUIView *view = screens.GetShowingUI(order))
        {
            // A host need not be a ChestHost; one that is not gets only the events.
            if(auto *host = dynamic_cast<ChestHost *>(view))
                host->AfterRewardAnimation();
            GameEntry::Event().Fire(GoldUpdateEventArg());
            GameEntry::Event().Fire(TimeUpdateEventArg());
            if(order == TeamShoppingUI_UIView)
                GameEntry::Event().Fire(UIInfoUpdatedEventArg());
            return leaving;
        }
    return Leaving::Fly;
}

Task<> OpenChestUI_UIView::CloseChestAni(Leaving leaving)
{
    ui().m_Ef_TextContinue.Stop();
    ui().m_Text_Continue.SetVisible(false);
    chests.front().coins.LandAllBut(0);
    if(leaving != Leaving::CloseAll)
        ui().m_Ef_Close.Play();

    std::vector<Task<>> flights;
    for(const Cell &one : cells)
    {
        // Goods and card packs do not fly: packs are opened one by one further down, and goods
        // stay until m_Ef_CloseAll.
        const bool stays = leaving == Leaving::CloseAll || one.type == RewardType::Model || IsCardPack(one.type);
        if(stays)
            continue;
        // The cell may still be rising or bobbing, which would compete with the flight or fade.
        gui::StopTweens(*one.cell, true);
        one.cell->m_Ef_UpNDown.SetPaused(true);
        if(leaving == Leaving::Fade)
            one.cell->m_Ef_Fade.Play();
        else
            flights.push_back(GameEntry::AnimationController().FlyRewardToUI(*one.cell, one.type, one.count));
    }
    for(const Task<> &flight : flights)
        co_await flight;

    for(const Cell &one : cells)
        if(IsCardPack(one.type))
        {
            one.cell->m_Ef_Fade.Play();
            const CardTypeAndReward pack{one.type, one.cell->m_icon};
            co_await OpenCardDrewUI(pack);
        }
    co_await Until([this] { return !ui().m_Ef_Close.Playing(); });
    // After Fly or Fade only goods are left to clear away, so the last animation is skipped when
    // there are none.
    if(leaving == Leaving::CloseAll || std::ranges::count(cells, RewardType::Model, &Cell::type))
        co_await ui().m_Ef_CloseAll.Played();
}
