/*
 * Shows the prize of a collect activity and sends it to the counters after a tap. OnOpen runs from
 * top to bottom as one coroutine: it fills the window, holds the coins back from the counters,
 * plays the opening, waits for the tap, and then releases the coins and lets the rewards fly. The
 * prize is not added here, so the player's gold must already contain it.
 */
#include "activities/ActivityCollect.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/tables/Activity_CollectInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_GetCollectUI.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/GuiExtension.h"
#include <optional>

// The goal of the day is reached: shows the prize, which is the player's already, and lets it fly to its counter.
class GetCollectUI_UIView final : public ScreenOf<GuiGameStage::UI_GetCollectUI>
{
public:
    Task<> OnOpen(int chestID);

private:
    void OnDisable() override { notYetShown.reset(); }
    void SetItemInfo(const Activity_CollectInfo &info);

    RewardCounts rewards;
    std::optional<AnimationController::GoldInAir> notYetShown;
    Later<bool> tapped;
};

static const Screen<GetCollectUI_UIView> screen(UISortingOrder::GetCollectUI_UIView);

// A single reward gets a banner with its number: 200 coins read as the plain number, another type
// as the text from GuiExtension. With an unknown set there are no rewards, and the banner is
// hidden as it is for several.
void GetCollectUI_UIView::SetItemInfo(const Activity_CollectInfo &info)
{
    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(info.RewardSetID);
    rewards = set ? GetRewardTypeCnt(*set) : RewardCounts();
    ui().m_RewardItem.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, info.RewardIcon));
    const bool one = rewards.size() == 1; // several have no common number
    ui().m_Banner.SetVisible(one);
    ui().m_Text_RewardNumCnt.SetVisible(one);
    if(one)
        ui().m_Text_RewardNumCnt.SetText(rewards[0].first == RewardType::GoldCnt
                                             ? ToText(rewards[0].second)
                                             : GuiExtension::GetRewardItemText(rewards[0].first, rewards[0].second));
}

Task<> GetCollectUI_UIView::OnOpen(int chestID)
{
    if(const Activity_CollectInfo *info = GameEntry::DataManager().Get<ActivityCollect>().GetInfoByChestId(chestID))
        SetItemInfo(*info);
    int coins = 0;
    for(const auto &[type, count] : rewards)
        coins += type == RewardType::GoldCnt ? count : 0;
    // Keeps the counters at the amount from before the prize; the event after it makes listeners
    // read that amount.
    notYetShown.emplace(GameEntry::AnimationController(), coins);
    GameEntry::Event().Fire(GoldUpdateEventArg());

    ui().m_Ef_Open.SetHook("ShowText", [this] {
        GameEntry::SoundComponent().PlaySound(SoundType::award);
        gui::PlayEffect(ui().m_PrefabPivot, "BurstOut");
    });
    co_await ui().m_Ef_Open.Played();
    // Set only after the opening has played, so that a tap during the animation does not skip the
    // prize.
    ui().OnClick([this] { tapped.Set(true); });
    co_await tapped;

    const gui::InputLock untouchable;
    // Measured before the closing animation starts, so that the rewards leave from where the prize
    // stood.
    const Vec2 place = ui().m_PrefabPivot.Center();
    ui().m_Ef_Close.Play();
    notYetShown.reset();
    co_await GameEntry::AnimationController().FlyRewards(std::move(rewards), place);
    Close();
}
