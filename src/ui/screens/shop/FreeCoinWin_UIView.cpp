/*
 * Offers coins for watching a video, and pauses the game while the window is enabled. Where the
 * player goes next is decided in GoOn, the close action, which reads `isWatch` and the place the
 * window was opened from. Only the video's callback sets `isWatch`, and it does so before it
 * closes the window.
 */
#include "ui/screens/shop/FreeCoinWin_UIView.h"
#include "data/DataManager.h"
#include "data/RewardAdInfo.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "game/GameController.h"
#include "platform/AdHelper.h"
#include "platform/AdManager.h"
#include "platform/AnalysisHelper.h"
#include "ui/screens/AnimationController.h"
#include "ui/screens/level/TipUI_UIView.h"

static const Screen<FreeCoinWin_UIView> screen(UISortingOrder::FreeCoinWin_UIView);
static constexpr RewardADType place = RewardADType::FreeCoinReceive;
// The same string goes to the ad check, the analytics event, the ad call and AddProp.
static constexpr const char *placement = "补充金币";

static const RewardAdConfigData &Numbers() { return GameEntry::DataManager().RewardAdConfigData; }

void FreeCoinWin_UIView::OnOpen(NoGoldFrom from)
{
    fromScene = from;
    isWatch = false;
    ui().m_n0.m_BtnClose.OnClick([this] { Close(); });
    ui().m_n0.m_BtnVideo.OnClick([this] { OnClickWatchVideo(); });
    SetCloseAction([this] { GoOn(); });
}

// Each pause here needs the StopPauseGame in OnDisable.
void FreeCoinWin_UIView::OnEnable()
{
    GameEntry::GameController().PauseGame();
    GameEntry::Event().Fire(StreakRankSetPlayOnEventArg());
}

void FreeCoinWin_UIView::OnDisable() { GameEntry::GameController().StopPauseGame(); }

void FreeCoinWin_UIView::OnLanguage()
{
    ui().m_n0.m_RewardCount.SetText(Format("+{0}", Numbers().FreeCoinRewardCount()));
    // The translated text takes the remaining views first and the daily maximum second.
    ui().m_n0.m_LeftCount.SetText(
        Format(GetLang("获取金币剩余次数"), Numbers().FreeLeftCount(place), Numbers().GetDailyMaxWatchCount(place)));
}

void FreeCoinWin_UIView::OnClickWatchVideo()
{
    // Without a ready video the window stays open, and no request is traced.
    if(!AdHelper::CanPlayRewardAD(placement))
        return TipUI_UIView::Tip(GetLang("广告正在加载提示"));
    AnalysisHelper::TraceEventWithData("ads_request", {{"ad_type", "ads_reward"}, {"ad_positon", placement}});
    AdManager::ShowRewardedAd([this] { OnWatchVideoCallback(); }, placement);
}

// The coins are given even if the window was closed meanwhile: the video was seen.
void FreeCoinWin_UIView::OnWatchVideoCallback()
{
    const int coins = Numbers().FreeCoinRewardCount();
    GameEntry::DataManager().RewardAdInfo.WatchRewardAd(place);
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, coins}}, placement);
    // A closed window has no button position to offer, so the coins then start from a fixed point.
    GameEntry::Run(GameEntry::AnimationController().FlyGold(coins, IsShowing() ? ui().m_n0.m_n11.Center() : Vec2{540, 960}));
    GameEntry::Event().Fire(GoldUpdateEventArg());
    // Must be set before Close, or GoOn would lead to the shop as if no video had been seen.
    isWatch = true;
    Close();
}

// After a video, only a player who came for lives gets another window; for the others this one
// just closes.
void FreeCoinWin_UIView::GoOn() const
{
    if(!isWatch)
        GameEntry::UIController().JumpToShopUI();
    else if(fromScene == NoGoldFrom::Lives)
        GameEntry::UIManager().OpenUI(UISortingOrder::PurchaseLivesUIWin_UIView);
}
