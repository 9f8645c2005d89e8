#include "activities/piggy_bank/ActivityLittlePig.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/SoundComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/ads/RewardedVideo.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiActivityLittlePig/UI_PiggyBankUIWin.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/home/shop/SellingWindow.h"

// Shows how full the piggy bank is and lets the player empty it, with a purchase or by watching videos. The activity pays; this window
// closes when it hears of that.
class PiggyBankUIWin_UIView final : public ScreenOf<GuiActivityLittlePig::UI_PiggyBankUIWin>, public SellingWindow
{
public:
    void OnOpen(int clickType); // 1 if the player opened it, 0 if the pop-up queue did
    void BuyOver(const RewardSetInfo &) override;

private:
    GuiActivityLittlePig::UI_PiggyBank &PiggyBank() const { return ui().m_PiggyBankCom; }
    void OnLanguage() override;
    void OnShow() override;
    void UpdateBySecond() override;
    void PigInfo();
    void InitPos();
    void InitBtnInfo();
    void ShowTime();
    void OnClickFullBtn();

    bool openedByPlayer = false;
};

static const Screen<PiggyBankUIWin_UIView> screen(UISortingOrder::PiggyBankUIWin_UIView);

static ActivityLittlePig &Pig() { return GameEntry::DataManager().Get<ActivityLittlePig>(); }

void PiggyBankUIWin_UIView::OnOpen(int clickType)
{
    openedByPlayer = clickType == 1;
    PiggyBank().m_Btn_Cancel.OnClick([this] { Close(); });
    PiggyBank().m_Btn_Full.OnClick([this] { OnClickFullBtn(); });
    PiggyBank().m_Btn_NotFull.SetTouchable(false);
    GameEntry::Event().Subscribe<LittlePigRewardAdSuccessEventArg>(*this, &PiggyBankUIWin_UIView::InitBtnInfo);
    GameEntry::Event().Subscribe<ActivityCrossDayEventArg>(*this, &PiggyBankUIWin_UIView::PigInfo);
}

void PiggyBankUIWin_UIView::OnLanguage()
{
    GameUtils::SetLangFormat(PiggyBank().m_Text_NotFullDesc, Pig().EnableShopCnt());
    GameUtils::SetLangFormat(PiggyBank().m_Text_AdNotFullDesc, Pig().EnableShopCnt());
}

void PiggyBankUIWin_UIView::OnShow()
{
    ActivityLittlePig &pig = Pig();
    pig.SetPigHasShow();
    PigInfo();
    ShowTime();
    AnalysisHelper::TraceEventWithData("piggy_click", {{"piggy_amount", pig.CurrentProgress}, {"if_proactive", openedByPlayer}});

    const bool celebrate = pig.IsFull() && !pig.hasShowFullAni;
    if(celebrate)
        pig.SetHasShowPigFullAni(true);
    (celebrate ? PiggyBank().m_Img_coinleft.m_Ef_Full : PiggyBank().m_Img_coinleft.m_Ef_Drop).Play();
}

void PiggyBankUIWin_UIView::UpdateBySecond()
{
    if(!Pig().ActivityCanShow())
        return Close();
    ShowTime();
    InitBtnInfo(); // the count of watched videos restarts when the count-down ends
}

void PiggyBankUIWin_UIView::PigInfo()
{
    const ActivityLittlePig &pig = Pig();
    auto &window = PiggyBank();
    window.m_IsFull.Select(pig.CanClaim() ? "True" : "False");
    window.m_Space.Select(pig.IsFull() ? "none" : "left");
    window.m_Com_CoinLeft.m_Text_CoinLeft.SetText(ToText(pig.CurrentProgress));
    window.m_PB_CoinNum.SetMaximum(float(pig.CurrentMax()));
    window.m_PB_CoinNum.SetValue(float(pig.CurrentProgress));
    InitPos();
    InitBtnInfo();
}

// Each marker under the bar shows its amount until it is reached, and a tick from then on.
void PiggyBankUIWin_UIView::InitPos()
{
    static constexpr int left = 75, right = 690; // the x of a marker at the two ends of the bar
    const ActivityLittlePig &pig = Pig();
    auto &window = PiggyBank();
    const int threshold = pig.EnableShopCnt(), capacity = pig.CurrentMax();
    window.m_MidAimGrp.SetX(float(capacity > 0 ? left + (right - left) * threshold / capacity : left));
    window.m_Text_MiddleCoinNum.SetText(ToText(threshold));
    window.m_Text_MiddleCoinNum.SetVisible(!pig.CanClaim());
    window.m_MidYes.SetVisible(pig.CanClaim());
    window.m_Text_RightCoinNum.SetText(ToText(capacity));
    window.m_Text_RightCoinNum.SetVisible(!pig.IsFull());
    window.m_RightYes.SetVisible(pig.IsFull());
}

void PiggyBankUIWin_UIView::InitBtnInfo()
{
    const ActivityLittlePig &pig = Pig();
    auto &window = PiggyBank();
    window.m_type.Select(pig.IsAdPig() ? "video" : "price");
    window.m_Btn_NotFull.m_type.Select(window.m_type.PageName());
    window.m_Btn_Full.m_type.Select(pig.IsAdPig() && pig.VideosLeft() == 0 ? "free" : window.m_type.PageName());
    if(pig.IsAdPig())
    {
        const RewardAdConfigData &videos = GameEntry::DataManager().RewardAdConfigData;
        const std::string watched =
            Format("{0}/{1}", videos.GetWatchedCount(RewardADType::LittlePig), videos.GetDailyMaxWatchCount(RewardADType::LittlePig));
        window.m_Btn_Full.m_PigVideoCom.m_Text_Video.SetText(watched);
        window.m_Btn_NotFull.m_PigVideoCom.m_Text_Video.SetText(watched);
    }
    else if(const InPurchaseConfig *product = pig.GetInPurchaseConfig())
    {
        const std::string price = GameUtils::GetPriceFormat(*product);
        window.m_Btn_Full.m_n1.SetText(price);
        window.m_Btn_NotFull.m_n1.SetText(price);
        window.m_Text_Off.SetText(Format("-{0}%", product->discount));
    }
}

// The videos start again at local midnight, and the coins are cleared at the calendar's, which is in UTC. This shows the earlier one.
void PiggyBankUIWin_UIView::ShowTime()
{
    const std::int64_t left =
        std::min(TimeComponent::GetTimeStampOfNextDay(), TimeComponent::GetUnixTimeStampOfNextDay()) - TimeComponent::Ts();
    PiggyBank().m_Clock.SetTitle(TimeComponent::GetTimeStringInfiniteTime(double(left)));
}

void PiggyBankUIWin_UIView::OnClickFullBtn()
{
    ActivityLittlePig &pig = Pig();
    if(!pig.CanClaim())
        return;
    if(!pig.IsAdPig())
    {
        if(const InPurchaseConfig *product = pig.GetInPurchaseConfig())
            InAppPurchaseHelper::BuyGood(product->id, InAppPurchaseHelper::PayPosition::HomePopup);
    }
    else if(pig.VideosLeft() > 0) // the callback does not use the window, which may have closed by then
        PlayRewardedVideo({.placement = "广告区的小猪存钱罐", .grantIfShowFails = true}, [] { Pig().OnVideoWatched(); });
    else
        pig.TakeGold();
}

void PiggyBankUIWin_UIView::BuyOver(const RewardSetInfo &)
{
    GameEntry::SoundComponent().PlaySound(SoundType::piggy_over);
    Close();
}
