/*
 * Runs the whole show as one coroutine in OnOpen: the prize comes from the goal bar, opens, waits
 * for a tap and flies to its counter, and then the next chest's prize moves to the bar. The steps
 * share rewards and the single prize object, so their order matters. OnDisable puts the bar and
 * the counters right wherever the sequence was cut off.
 */
#include "activities/chests/ActivityCollect.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/player/RewardGetData.h"
#include "data/tables/Activity_CollectInfo.h"
#include "engine/gui/EffectGuest.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_GetCollectUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/flights/Counters.h"
#include <optional>

// Shows the prize of a full chest of the daily goal, which has already been granted. A tap sends it to its counter. Then the next prize
// appears, moves to the bar, and the window closes.
class GetCollectUI_UIView final : public ScreenOf<GuiGameStage::UI_GetCollectUI>
{
public:
    Task<> OnOpen(int chestID);

private:
    void OnDisable() override;
    void SetItemInfo(int chestID);
    Task<> ComeFromTheBar();
    Task<> FlyHome();
    Task<> GoToTheBar();

    // The rewards of the chest now shown. The second SetItemInfo replaces them, so FlyHome must
    // have finished by then.
    RewardCounts rewards;
    Weak<gui::Object> onTheBar; // hidden while this window shows the prize
    std::optional<AnimationController::GoldInAir> notYetShown;
};

static const Screen<GetCollectUI_UIView> screen(UISortingOrder::GetCollectUI_UIView);

Task<> GetCollectUI_UIView::OnOpen(int chestID)
{
    SetItemInfo(chestID);
    // Needs the rewards that SetItemInfo has just filled in.
    notYetShown.emplace(GameEntry::AnimationController(), rewards);

    ui().m_Ef_Ground.Play();
    co_await ComeFromTheBar();
    GameEntry::SoundComponent().PlaySound(SoundType::award);
    gui::PlayEffect(ui().m_PrefabPivot, "BurstOut");
    // The hook is set before the transition starts, so that its label cannot be passed unheard.
    ui().m_Ef_Open.SetHook("ShowText", [this] { ui().m_Ef_TextContinue.Play(); });
    co_await ui().m_Ef_Open.Played();

    // The handler holds a copy that shares its result with this one; the tap thereby resumes the
    // coroutine.
    const Later<bool> tapped;
    ui().OnClick([tapped] { tapped.Set(true); });
    co_await tapped;
    ui().m_Ef_TextContinue.Stop();
    ui().m_Ef_Close.Play();
    co_await FlyHome();

    SetItemInfo(chestID + 1);
    co_await ui().m_Ef_ChangeItem.Played();
    co_await GoToTheBar();
    Close();
}

void GetCollectUI_UIView::OnDisable()
{
    // Does nothing if FlyHome has already dropped it. The prize on the bar is shown again here in
    // every case, provided that it still exists.
    notYetShown.reset();
    if(onTheBar)
        onTheBar->SetVisible(true);
    GameEntry::Event().Fire(TimeUpdateEventArg());
}

void GetCollectUI_UIView::SetItemInfo(int chestID)
{
    const Activity_CollectInfo *info = GameEntry::DataManager().Get<ActivityCollect>().GetInfoByChestId(chestID);
    // After the last chest there is no next one, so the rewards are empty and the amount is
    // hidden.
    rewards = info ? RewardGetData::GetRewards(info->RewardSetID) : RewardCounts();
    if(info)
        ui().m_CollectReward.m_RewardItem.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, info->RewardIcon));
    ui().m_CollectReward.m_Amount.SetVisible(rewards.size() == 1); // several rewards have no common amount
    if(rewards.size() == 1)
        ui().m_CollectReward.m_Text_RewardNumCnt.SetText(RewardAmountText(rewards[0].first, rewards[0].second));
    // FlyHome has hidden the prize, and the next one uses the same object.
    ui().m_CollectReward.SetVisible(true);
}

// ---- movements of the prize ----

static Task<> Move(gui::Object &prize, Vec2 to, float scale)
{
    return FlightLayer::MoveExistedItem(prize, to, scale, gui::Ease::QuadIn, GameConfig::CollectItemScaleTime,
                                        GameConfig::CollectItemFlyTime);
}

Task<> GetCollectUI_UIView::ComeFromTheBar()
{
    onTheBar = Counters::GoalReward();
    // Without a bar the prize simply appears in its place.
    if(!onTheBar)
        co_return;
    gui::Object &prize = ui().m_CollectReward;
    // Taken before the prize is scaled and moved, since it is the place to return to.
    const Vec2 middle = prize.Center();
    // A bar icon 80 wide and a prize 320 wide give the scale 0.25, so the prize starts out exactly
    // as large as the icon it replaces.
    prize.SetScale(onTheBar->Width() / prize.Width());
    // Shifts by the distance between the two centres, so it does not matter which point of the
    // prize its position refers to.
    prize.SetPosition(prize.Position() + onTheBar->Center() - middle);
    onTheBar->SetVisible(false);
    co_await Move(prize, middle, 1);
}

Task<> GetCollectUI_UIView::FlyHome()
{
    AnimationController &flights = GameEntry::AnimationController();
    gui::Object &prize = ui().m_CollectReward;
    prize.SetVisible(false);
    // Dropped just before the rewards set off, so the counters are free to follow the flight.
    notYetShown.reset();
    // A single card pack is opened instead of flying to a counter.
    if(rewards.size() == 1 && IsCardPack(rewards[0].first))
    {
        const CardTypeAndReward pack{rewards[0].first, ui().m_CollectReward.m_RewardItem};
        co_return co_await OpenCardDrewUI(pack);
    }
    if(rewards.size() == 1)
        co_await flights.FlyRewardToUI(prize.Center(), prize.Width() * 1.25f, rewards[0].first, rewards[0].second);
    else
        co_await flights.HomeUIFlyItems(rewards, prize.Center());
}

Task<> GetCollectUI_UIView::GoToTheBar()
{
    // Checked again, because the bar may have gone while the window was open. The scale is the one
    // ComeFromTheBar began with, so the prize lands at the icon's size.
    if(onTheBar)
        co_await Move(ui().m_CollectReward, onTheBar->Center(), onTheBar->Width() / ui().m_CollectReward.Width());
}
