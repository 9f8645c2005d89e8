/*
 * Runs two windows that give rewards for videos, one of them with a free gift too. A video's
 * callback grants the reward first and touches the window only if it still exists, so closing
 * early does not lose the reward. The flight merely pictures what is already granted: StepAsideFor
 * hides the window meanwhile, then brings it back if another gift is left or closes it. The
 * boosters window reads what is left from the activity's cool-downs, the thank-you window from its
 * own buttons.
 */
#include "activities/offers/ActivityPreroundBuff.h"
#include "data/config/GameConfig.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/GuiActivityPreroundAD/UI_ADWelfareWin.h"
#include "ui/GuiActivityPreroundAD/UI_PreroundBuffWin.h"
#include "ui/screens/activities/offers/OfferWindow.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"

// Offers the two timed boosters for a video each. It returns after the first and closes after the second.
class PreroundBuffWin_UIView final : public OfferWindow<GuiActivityPreroundAD::UI_PreroundBuffWin>
{
public:
    // The minutes of both boosters are written once here, while InitData is repeated each second
    // to keep the cool-downs current.
    void OnOpen()
    {
        auto &window = ui().m_n0;
        window.m_CloseBtn.OnClick([this] { Close(); });
        window.m_WatchBtn1.OnClick([this] { OnClickWatchVideo(Buff::AutoClear); });
        window.m_WatchBtn2.OnClick([this] { OnClickWatchVideo(Buff::AddOneTile); });
        window.m_time1.SetText(GuiExtension::GetRewardItemText(RewardType::AutoClearTime, Buffs().Minutes(Buff::AutoClear), true));
        window.m_time2.SetText(GuiExtension::GetRewardItemText(RewardType::ClockTime, Buffs().Minutes(Buff::AddOneTile), true));
        InitData();
    }

private:
    using Buff = ActivityPreroundBuff::Buff;
    static ActivityPreroundBuff &Buffs() { return GameEntry::DataManager().Get<ActivityPreroundBuff>(); }

    static void TimeCount(GuiActivityPreroundAD::UI_PreroundADBtn &button, Buff buff)
    {
        // A cool-down of 0 makes the button available and touchable. With 90 seconds left it
        // cannot be touched, and shows "cooling" if the booster comes back or "taken" if it does
        // not.
        const std::int64_t secondsLeft = Buffs().CoolDownLeft(buff);
        button.m_isClooding.Select(secondsLeft == 0 ? "available" : Buffs().ComesBack(buff) ? "cooling" : "taken");
        button.SetTouchable(secondsLeft == 0);
        button.m_time_txt.SetText(TimeComponent::GetTimeStringLimitTime(double(secondsLeft)));
    }

    void InitData()
    {
        TimeCount(ui().m_n0.m_WatchBtn1, Buff::AutoClear);
        TimeCount(ui().m_n0.m_WatchBtn2, Buff::AddOneTile);
    }

    void UpdateBySecond() override
    {
        // The buttons are refreshed even while the window is hidden, so they are right when it
        // returns. Closing is put off during that time, because StepAsideFor is still using the
        // window and decides itself how it ends; a later tick closes it if needed.
        InitData();
        if(!IsAside() && !Buffs().ActivityCanShow())
            Close();
    }

    void OnClickWatchVideo(Buff buff)
    {
        // The window is held weakly, as it may be gone when the video ends. Grant goes through the
        // static Buffs() and works without it.
        PlayRewardedVideo({.placement = "魔法增益", .grantIfShowFails = true}, [window = Weak(this), buff] {
            Buffs().Grant(buff);
            if(window)
                window->OnWatchVideoCallback(buff);
        });
    }

    void OnWatchVideoCallback(Buff buff)
    {
        InitData();
        // Must be read after Grant, as the callback does. The window returns if at least one
        // booster still has a cool-down of 0; otherwise it closes.
        const bool isOneLeft = Buffs().CoolDownLeft(Buff::AutoClear) == 0 || Buffs().CoolDownLeft(Buff::AddOneTile) == 0;
        Run(StepAsideFor(FlyItem(buff), isOneLeft));
    }

    Task<> FlyItem(Buff buff)
    {
        const bool isMagnet = buff == Buff::AutoClear;
        const gui::Object &icon = isMagnet ? ui().m_n0.m_Icon1 : ui().m_n0.m_Icon2;
        const RewardType picture = isMagnet ? RewardType::AutoClearTime : RewardType::PreAddOneTile;
        co_await GameEntry::AnimationController().FlyRewardToUI(icon.Center(), icon.Width(), picture, 1);
        // This pause belongs to the flight, so the window stays hidden for one more second after
        // the icon has landed.
        co_await Seconds(1);
    }
};

// A thank-you gift after a lost level: a few coins for free, and more with a shuffle for a video. It closes when both are taken.
class ADWelfareWin_UIView final : public OfferWindow<GuiActivityPreroundAD::UI_ADWelfareWin>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_n0;
        window.m_count1_txt.SetText(ToText(GameConfig::FreeWelfareCoinCount));
        window.m_count2_txt.SetText(ToText(GameConfig::ADWelfareCoinCount));
        window.m_CloseBtn.OnClick([this] { OnClickClose(); });
        window.m_FreeBtn.OnClick([this] { OnClickFree(); });
        window.m_WatchBtn.OnClick([this] { OnClickWatchVideo(); });
        // A touch anywhere hides the reminder. It is shown by a click, which comes when a touch
        // ends, so the tap that calls it up does not hide it at once.
        ui().TouchBegin().Set([this](gui::Touch &) { CloseTipWindown(); });
    }

private:
    // Names the video and also goes to AddProp with both gifts, the free one included.
    static constexpr const char *placement = "感恩回馈礼包看广告";

    // The very first attempt to close it, once per installation, only shows a reminder.
    void OnClickClose()
    {
        if(GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::AdWelfareCheckCloseFlag))
            Close();
        else
            ShowCloseTip();
    }

    void ShowCloseTip()
    {
        // Stored as the reminder appears, so the next attempt closes the window.
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::AdWelfareCheckCloseFlag, true);
        ui().m_n0.m_CloseTipCom.SetVisible(true);
        ui().m_n0.m_CloseTipCom.m_Trans_show.Play();
    }

    void CloseTipWindown() { ui().m_n0.m_CloseTipCom.SetVisible(false); }

    void OnClickFree()
    {
        const RewardCounts reward = {{RewardType::GoldCnt, GameConfig::FreeWelfareCoinCount}};
        // Granted before the flight, so the coins do not depend on the animation reaching its end.
        GameEntry::DataManager().AddProp(reward, placement);
        FlyItem(ui().m_n0.m_FreeBtn, reward);
    }

    void OnClickWatchVideo()
    {
        PlayRewardedVideo({.placement = placement, .grantIfShowFails = true}, [window = Weak(this)] {
            // Built inside the callback, so that the grant needs nothing from the window.
            const RewardCounts reward = {{RewardType::GoldCnt, GameConfig::ADWelfareCoinCount}, {RewardType::RefreshCnt, 1}};
            GameEntry::DataManager().AddProp(reward, placement);
            if(window)
                window->FlyItem(window->ui().m_n0.m_WatchBtn, reward);
        });
    }

    void FlyItem(gui::Button &used, const RewardCounts &reward)
    {
        // Must come before the next line, which relies on a disabled button no longer being
        // touchable. After the first gift the other button still is, so the window returns; after
        // the second neither is, so it closes.
        used.SetEnabled(false);
        Run(StepAsideFor(FlyRewardsHome(reward), ui().m_n0.m_FreeBtn.Touchable() || ui().m_n0.m_WatchBtn.Touchable()));
    }
};

// Binds the classes to the keys by which the pop-up queue and, for the boosters, the home button
// name them.
static const Screen<PreroundBuffWin_UIView> boosters(UISortingOrder::PreroundBuffWin_UIView);
static const Screen<ADWelfareWin_UIView> welfare(UISortingOrder::ADWelfareWin_UIView);
