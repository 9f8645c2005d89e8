/*
 * Plays the opening of a chest as one chain of coroutines: OnOpen has InitReward build hidden
 * cells, lets the chest enter, then awaits OpenChestEnumerator and PlayCloseAll before it closes
 * the window. The cells vector ties the steps together: InitReward fills it, SpreadRewards moves
 * its cells out of the chest, PlayCloseAll turns them into flying pictures. The coins stay held
 * back from the counters by notYetShown until the closing. One click handler serves all waits, as
 * each wait puts a fresh value into tapped.
 */
#include "ui/screens/chests/OpenChestUI_UIView.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/SoundComponent.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_RewardItemCom.h"
#include "ui/screens/RewardCell.h"
#include <algorithm>
#include <cmath>

using gui::Ease;
using gui::Property;
using gui::Tween;

static const Screen<OpenChestUI_UIView> screen(UISortingOrder::OpenChestUI_UIView);

// These show what the player owns by themselves, and cover the counters of the home screen.
static constexpr UISortingOrder hosts[] = {
    UISortingOrder::BattlePassActivityUI_UIView, UISortingOrder::DailyActivityUI_UIView, UISortingOrder::DungeonUI_UIView,
    UISortingOrder::TeamShoppingUI_UIView,       UISortingOrder::NewTreasureUI_UIView,   UISortingOrder::ActivityInstanceUI_UIView};

Task<> OpenChestUI_UIView::OnOpen(OpenedChest opened)
{
    chest = std::move(opened);
    const auto picture = [this](const char *state) {
        return GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, Format("ChestType.{0}-{1}", chest.chestType, state));
    };
    ui().m_Com_Chest.m_Loader_Chest.SetUrl(picture("关闭"));
    ui().m_Com_Chest.m_Loader_ChestOpen.SetUrl(picture("打开"));
    ui().OnClick([this] { tapped.Set(true); });
    InitReward();
    GameEntry::SoundComponent().PlaySound(SoundType::box_drop);
    ui().m_Ef_Open.Play();
    co_await ui().m_Com_Chest.m_Ef_Enter.Played();
    co_await OpenChestEnumerator();
    co_await PlayCloseAll();
    Close();
}

// ---- what is in it ----

void OpenChestUI_UIView::InitReward()
{
    // The cells vector holds plain pointers to children of this component, so both are emptied
    // together.
    gui::Component &place = ui().m_Rewards;
    place.RemoveChildren();
    cells.clear();
    // Adds a hidden cell, which SpreadRewards shows later. The result is null if no cell could be
    // created; then nothing is recorded either.
    const auto add = [&](RewardType type, int count) -> GuiGameStage::UI_RewardItemCom * {
        auto cell = GuiGameStage::UI_RewardItemCom::CreateInstance();
        if(!cell)
            return nullptr;
        auto &added = place.AddNew(std::move(cell));
        ShowReward(added, type, count, "04");
        added.SetVisible(false);
        cells.push_back({type, count, &added});
        return &added;
    };
    // The chest's own list also stands in when rewardId is set but has no row.
    RewardCounts rewards = chest.rewards;
    if(const RewardSetInfo *set = chest.rewardId ? GameEntry::ConfigManager().rewardSetInfoDic->Find(chest.rewardId) : nullptr)
    {
        rewards = GetRewardTypeCnt(*set);
        // Models come first and so take the first places of the upper row. Each gets the picture
        // of its good, and an id without a row is skipped.
        for(const int id : set->ModelUnlock)
            if(const GoodModelInfo *good = GameEntry::ConfigManager().goodModelInfoDic->Find(id))
                if(auto *cell = add(RewardType::Model, 1))
                    cell->m_icon.SetTexture(GameEntry::GameController().GetGoodPicture(good->modeName));
    }
    int coins = 0;
    for(const auto &[type, count] : rewards)
    {
        add(type, count);
        coins += type == RewardType::GoldCnt ? count : 0;
    }
    // The gold was added before the window opened, so it is held back before listeners of the
    // event read the amount.
    notYetShown.emplace(GameEntry::AnimationController(), coins);
    GameEntry::Event().Fire(GoldUpdateEventArg());
}

// Up to three in a row, else two rows; the middle ones a little higher.
void OpenChestUI_UIView::SpreadRewards()
{
    // Five cells make rows of 3 and 2, with size 250 and pitch 330. The upper row has fromMiddle
    // -1, 0 and 1, which gives x 210, 540 and 870 and y 490, 430 and 490; the lower row has -0.5
    // and 0.5, which gives x 375 and 705 and y 840. From seven cells on, the upper row has at
    // least four, so size and pitch shrink.
    const int count = int(cells.size()), above = count <= 3 ? count : (count + 1) / 2;
    const float size = above <= 3 ? 250.f : 210.f, pitch = above <= 3 ? 330.f : 255.f;
    const Vec2 chestMouth = {540, 1010};
    for(int i = 0; i < count; ++i)
    {
        const bool lower = i >= above;
        const int inRow = lower ? count - above : above;
        const float fromMiddle = float(lower ? i - above : i) - float(inRow - 1) / 2;
        const Vec2 to = {540 + fromMiddle * pitch, (count <= 3 ? 600.f : lower ? 810.f : 430.f) + std::abs(fromMiddle) * 60};
        GuiGameStage::UI_RewardItemCom &cell = *cells[std::size_t(i)].cell;
        // Cells leave the chest one after another: the fifth starts 0.4 seconds after the first.
        const float after = 0.1f * float(i);
        cell.SetVisible(true);
        cell.SetPivot({0.5f, 0.5f}, true);
        cell.SetPosition(chestMouth);
        cell.SetScale(0);
        Tween(cell, Property::Scale, {.x = size / 150}).After(after).In(0.35f, Ease::BackOut);
        Tween(cell, Property::Position, {.x = to.x, .y = to.y}).After(after).In(0.4f, Ease::BackOut).Then([&cell] {
            cell.m_Ef_UpNDown.Play();
        });
    }
}

// ---- from the first tap to the last ----

static Task<> Await(Later<bool> tap) { co_await tap; }

// It shakes when nobody opens it, and opens at last by itself.
Task<> OpenChestUI_UIView::OpenChestEnumerator()
{
    auto &picture = ui().m_Com_Chest;
    // Forgets taps made while the chest was still entering.
    tapped = {};
    // FirstOf gives the index of the task that ended first: 0 is the tap, 1 the timer. Without a
    // tap the chest waits 1 second, then up to 4 more while shaking.
    const std::size_t nobody = co_await FirstOf(Await(tapped), After(1));
    if(nobody)
    {
        picture.m_Ef_Idle.Play();
        co_await FirstOf(Await(tapped), After(4));
    }
    GameEntry::SoundComponent().PlaySound(SoundType::award);
    // Set before the animation plays, so that the rewards come out at its moment "Open" and not at
    // its end.
    picture.m_Ef_OpenChest.SetHook("Open", [this] {
        gui::PlayEffect(ui().m_Com_Chest.m_ParticalSystemPivot, "OpenChestStar");
        ui().m_Ef_RewardMove.Play();
        SpreadRewards();
    });
    co_await picture.m_Ef_OpenChest.Played();
    ui().m_Ef_TextContinue.Play();
    // A tap during the opening must not count as the one that closes; this wait has no time limit.
    tapped = {};
    co_await tapped;
}

Task<> OpenChestUI_UIView::PlayCloseAll()
{
    const gui::InputLock untouchable;
    ui().m_Text_Continue.SetVisible(false);
    GameEntry::Event().Fire(TimeUpdateEventArg());
    const UIManager &screens = GameEntry::UIManager();
    if(std::ranges::any_of(hosts, [&](UISortingOrder host) { return screens.GetShowingUI(host); }))
    {
        // Over these windows nothing flies. The coins are released before the event, so that its
        // listeners read the full amount.
        notYetShown.reset();
        GameEntry::Event().Fire(GoldUpdateEventArg());
        co_await ui().m_Ef_Close.Played();
        co_return;
    }
    std::vector<AnimationController::ShownReward> shown;
    // Models have no counter to fly to and stay in the window while it closes. The other cells
    // hide, because flying pictures take their place at the same spot and size: a cell 150 wide at
    // scale 2 flies at 300.
    for(const Cell &one : cells)
        if(one.type != RewardType::Model)
        {
            shown.push_back({one.type, one.count, one.cell->Center(), one.cell->Width() * one.cell->Scale().x});
            one.cell->SetVisible(false);
        }
    notYetShown.reset();
    ui().m_Ef_Close.Play();
    co_await GameEntry::AnimationController().FlyRewardToUI(std::move(shown));
}
