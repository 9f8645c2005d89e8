/*
 * Lets the player watch videos for coins and shows how far the day's count has come. What it
 * displays is read from the record through Stairs(); the window keeps no count of its own. A tap
 * plays a video, whose callback calls AddProgress to count it and learn the coins earned, and
 * AutoPopWindow then animates a result that is already recorded. The update each second handles a
 * new day or the end of the offer.
 */
#include "activities/video_coins/ActivityWatchAds.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/GuiGameStage/UI_WatchAdsWin.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/TimeLeft.h"

// Shows today's videos as stairs with three coin milestones. It hides while coins fly and closes after the day's last video.
class WatchAdsWin_UIView final : public ScreenOf<GuiGameStage::UI_WatchAdsWin>
{
public:
    void OnOpen();

private:
    static ActivityWatchAds &Stairs() { return GameEntry::DataManager().Get<ActivityWatchAds>(); }
    void UpdateBySecond() override;
    void ShowTime();
    void SetProgressBar();
    void OnClickWatchVideo();
    void OnWatchVideoCallback();
    Task<> AutoPopWindow(int count);

    bool isOpenDay = false; // by the calendar, when the window opened
};

static const Screen<WatchAdsWin_UIView> screen(UISortingOrder::WatchAdsWin_UIView);

void WatchAdsWin_UIView::OnOpen()
{
    Stairs().SetPop();
    // The qualified call takes the base class's answer, even if ActivityWatchAds overrides the
    // method.
    isOpenDay = Stairs().Activity::ActivityCanShow();
    auto &window = ui().m_n0;
    window.m_BtnClose.OnClick([this] { Close(); });
    window.m_BtnVideo.OnClick([this] { OnClickWatchVideo(); });
    window.m_WatchProgress.SetMaximum(5);
    window.m_WatchProgress.SetValue(float(Stairs().watchProgress()));
    const std::vector<int> coins = Stairs().CoinCount();
    std::size_t step = 0;
    for(GuiGameStage::UI_CoinCom *milestone : {&window.m_Count1, &window.m_Count2, &window.m_Count3})
    {
        // If the record gives fewer than three amounts, the remaining milestones show 0.
        milestone->m_Coins.SetText(ToText(step < coins.size() ? coins[step] : 0));
        // step rises here, after its use above, so the captions are 1, 3 and 5. SetProgressBar
        // lights the milestones at the same counts.
        milestone->m_count_txt.SetText(ToText(2 * step++ + 1));
    }
    SetProgressBar();
    ShowTime();
}

void WatchAdsWin_UIView::UpdateBySecond()
{
    // Only a change from open to ended closes the window; one that was opened outside the calendar
    // days stays.
    if(isOpenDay && !Stairs().Activity::ActivityCanShow()) // the last one has ended
        return Close();
    ShowTime();
    auto &bar = ui().m_n0.m_WatchProgress;
    // Only a fall is handled here. A rise is left to AutoPopWindow, which moves the bar smoothly.
    if(const float watched = float(Stairs().watchProgress()); watched < bar.Value()) // a new day has begun
    {
        bar.SetValue(watched);
        SetProgressBar();
    }
}

void WatchAdsWin_UIView::ShowTime() { ui().m_n0.m_Time_Txt.SetText(TimeLeft(Stairs().Face().endTime)); }

void WatchAdsWin_UIView::SetProgressBar()
{
    auto &window = ui().m_n0;
    const int watched = Stairs().watchProgress();
    int step = 0;
    // step is raised before the comparison, so with 2 videos watched steps 1 and 2 are lit and 3
    // to 5 are not.
    for(GuiGameStage::UI_WatchStep *one : {&window.m_Step1, &window.m_Step2, &window.m_Step3, &window.m_Step4, &window.m_Step5})
        one->m_Reached.Select(++step <= watched ? "yes" : "no");
    window.m_Count1.m_arriveState.Select(watched >= 1 ? "yes" : "no");
    window.m_Count2.m_arriveState.Select(watched >= 3 ? "yes" : "no");
    window.m_Count3.m_arriveState.Select(watched >= 5 ? "yes" : "no");
    window.m_BtnVideo.SetEnabled(!Stairs().IsComplete());
}

void WatchAdsWin_UIView::OnClickWatchVideo()
{
    if(Stairs().IsComplete())
        return;
    const RewardedVideo video{.placement = "看视频得金币",
                              .requestPlacement = Format("看视频得金币_position_level_{0}", Stairs().watchProgress()),
                              .grantIfShowFails = true};
    // The window may be gone when the video ends, so it is held weakly. Either branch calls
    // AddProgress exactly once.
    PlayRewardedVideo(video, [self = Weak<WatchAdsWin_UIView>(*this)] {
        if(self)
            self->OnWatchVideoCallback();
        else // the window has closed, but the video was watched
            Stairs().AddProgress();
    });
}

void WatchAdsWin_UIView::OnWatchVideoCallback() { Run(AutoPopWindow(Stairs().AddProgress())); }

// Shows a counted video. Its coins are granted already, but the counter gets them only when they land.
Task<> WatchAdsWin_UIView::AutoPopWindow(int count)
{
    const gui::InputLock lock;
    AnimationController &flights = GameEntry::AnimationController();
    // Created before the first wait, so that the counter does not show the coins early. The move
    // below hands them over to the flight.
    AnimationController::GoldInAir coins(flights, count);
    auto &window = ui().m_n0;
    window.m_BtnVideo.SetEnabled(!Stairs().IsComplete());
    window.m_WatchProgress.TweenValue(float(Stairs().watchProgress()), 0.5f);
    co_await Seconds(0.5);
    SetProgressBar();
    if(count > 0)
    {
        co_await Seconds(0.5);
        SetVisible(false);
        const Task<> flight = flights.FlyGold(std::move(coins), window.m_BtnVideo.Center());
        co_await flight;
    }
    // A video that earned nothing comes here directly, without the window having been hidden.
    if(Stairs().IsComplete())
        Close();
    else
        SetVisible(true);
}
