#include "ui/screens/home/shop/FreeCoinWin_UIView.h"
#include "data/player/DataManager.h"
#include "data/player/RewardAdInfo.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "platform/ads/RewardedVideo.h"
#include "ui/GuiGameStage/UI_MainMenuGoldButton.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/flights/Counters.h"
#include "ui/screens/home/MainMenu_UIView.h"

static const Screen<FreeCoinWin_UIView> screen(UISortingOrder::FreeCoinWin_UIView);
static constexpr RewardADType place = RewardADType::FreeCoinReceive;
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

void FreeCoinWin_UIView::OnEnable()
{
    GameEntry::GameController().PauseGame();
    GameEntry::Event().Fire(StreakRankSetPlayOnEventArg());
}

void FreeCoinWin_UIView::OnDisable() { GameEntry::GameController().StopPauseGame(); }

void FreeCoinWin_UIView::OnLanguage()
{
    ui().m_n0.m_RewardCount.SetText(Format("+{0}", Numbers().FreeCoinRewardCount()));
    ui().m_n0.m_LeftCount.SetVisible(Numbers().GetDailyMaxWatchCount(place) >= 0); // -1: no limit
    ui().m_n0.m_LeftCount.SetText(
        Format(GetLang("获取金币剩余次数"), Numbers().FreeLeftCount(place), Numbers().GetDailyMaxWatchCount(place)));
}

void FreeCoinWin_UIView::OnClickWatchVideo()
{
    if(GameEntry::DataManager().RewardAdInfo.RewardAdCanShow(place))
        PlayRewardedVideo({.placement = placement, .grantIfShowFails = true}, [this] { OnWatchVideoCallback(); });
}

// Flies one coin with its amount from the middle of the screen to the counter, or to the title over a level, which has no counter.
static Task<> FlyOneCoin(int count, Vec2 title)
{
    AnimationController &flights = GameEntry::AnimationController();
    const AnimationController::GoldInAir notYetShown(flights, count);
    const auto counters = Counters::GoldCounters();
    ItemFly coin;
    coin.flyItemCnt = 1;
    coin.numText = count;
    coin.randomOffset = 0;
    coin.start = gui::Stage::Current().Size() / 2;
    coin.end = counters.empty() ? title : counters.front()->m_Gold.Center();
    co_await flights.sky.InitItemThenFly(coin);
    GameEntry::SoundComponent().PlaySound(SoundType::get_onecoins);
}

// The coins are granted even if the window has been closed, because the video was watched.
void FreeCoinWin_UIView::OnWatchVideoCallback()
{
    const int coins = Numbers().FreeCoinRewardCount();
    GameEntry::DataManager().RewardAdInfo.WatchRewardAd(place);
    GameEntry::DataManager().AddProp({{RewardType::GoldCnt, coins}}, placement);
    if(IsShowing())
        GameEntry::Run(FlyOneCoin(coins, ui().m_n0.m_Title.Center()));
    isWatch = true;
    Close();
}

// Does not report a lack of coins if the player came through the plus button of the coin counter.
void FreeCoinWin_UIView::GoOn() const
{
    UIController &uiController = GameEntry::UIController();
    if(isWatch)
    {
        if(fromScene != NoGoldFrom::Lives)
            return;
        uiController.OpenHpWinUI();
        if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::PurchaseLivesUIWin_UIView)) // lives may have recovered during the video
            uiController.ReturnToRetry();
    }
    else if(fromScene != NoGoldFrom::Home)
        uiController.JumpToShopUI();
    else if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
        home->GoToPage(MainMenu_UIView::Shop);
}
