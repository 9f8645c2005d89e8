/*
 * Asks for confirmation when leaving a level would cost a streak. Both windows copy the caller's
 * data in OnOpen, pause the game in OnEnable and resume it in OnDisable. An answer to leave first
 * plays its animation, then stores the caller's callback as the close action and closes. Going
 * back to the level takes the pause window away too. The two windows share the helpers that draw
 * the strip of floors and choose the warning text.
 */
#include "activities/streak_rank/ActivityStreakRank.h"
#include "data/player/GameConfigData.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/SharedNames.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbFailedUI.h"
#include "ui/GuiActivityStreakClimb/UI_StreakClimbResultItem.h"
#include "ui/GuiActivityStreakClimb/UI_StreakLeaveUI.h"
#include "ui/screens/activities/streak_climb/Tower.h"
#include "ui/screens/activities/streak_rank/StreakSteps.h"
#include "ui/screens/level/LevelOffers.h"
#include "ui/screens/level/StreakQuestions.h"

// The two questions asked before a level is left with a streak. They keep the level paused and change nothing themselves: the window that
// asked is hidden meanwhile, and its callbacks carry out the answer.

using namespace GuiActivityStreakClimb;

namespace
{
// About the cup, with or without the tower. It can also ask about the tower alone, but levels use the other question for that.
class StreakLeaveUI_UIView final : public ScreenOf<UI_StreakLeaveUI>
{
public:
    void OnOpen(const StreakLeaveUIData &data);

private:
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override { GameEntry::GameController().StopPauseGame(); }
    template <class Window> void InitButtons(Window &window);
    void InitStreakClimbBottomUI();
    Task<> Leave(std::function<void()> callback, double brokenSeconds);
    Task<> PlayOn();
    void OnEventSetOnClickPlayOn() { awaitingPayment.reset(); }
    void ReturnToLevel();

    // A copy, because the button handlers need the callbacks long after OnOpen has returned.
    StreakLeaveUIData uiData;
    const ActivityStreakRank *cup = nullptr; // null unless its streak is at stake
    bool showsTower = false;
    // A member rather than a local of PlayOn: the lock has to outlast that coroutine and is
    // released by an event, or by the next OnOpen.
    std::optional<InputLock> awaitingPayment;
};

// About a fall from the tower alone, with the offers of a lost level.
class StreakClimbFailedUI_UIView final : public ScreenOf<UI_StreakClimbFailedUI>
{
public:
    void OnOpen(const StreakClimbFailedUIPramData &data);

private:
    using From = StreakClimbFailedUIPramData::From;

    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override { GameEntry::GameController().StopPauseGame(); }
    void UpdateBySecond() override;
    void InitBoxNum();
    void OnAttemptPurchase(const PurchaseEventArg &purchase);
    void OnLevelGoesOn();
    void OnBack();
    Task<> OnExit();

    StreakClimbFailedUIPramData question;
    // Read from the game on opening. It decides whether offers appear, and OnBack hands it to the
    // window of the lost level.
    FailedType failedType = FailedType::out_of_space;
    LevelOffers offers;
};
}

static const Screen<StreakLeaveUI_UIView> leaveScreen(UISortingOrder::StreakLeaveUI_UIView);
static const Screen<StreakClimbFailedUI_UIView> fallScreen(UISortingOrder::StreakClimbFailedUI_UIView);

// ---- the strip of floors ----

static UI_StreakClimbResultItem &StepAt(gui::List &cloudBank, int index)
{
    return static_cast<UI_StreakClimbResultItem &>(*cloudBank.RowAt(index));
}

// It begins at the player's floor, or ends at the top when that is near.
template <class Strip> static void InitStreakClimbUI(Strip &strip)
{
    const ActivityStreakClimb &tower = Tower();
    const int jewels = strip.m_HelicopterPosition.PageCount();
    // With 5 jewels and 50 floors, floor 20 starts the strip at 20, while floor 48 starts it at 46
    // so that it ends at 50. In a tower of 3 floors the second term is -1; the outer max lifts the
    // start to 1, and jewels 4 and 5 are hidden below.
    const int first = std::max(std::min(tower.CurrentProgress, tower.GetMaxLevel() - jewels + 1), 1);
    strip.m_SkinType.Select(tower.GetSkinType());
    for(int i = 0; i < strip.m_List_StreakClimbLeave.Count(); ++i)
        StepAt(strip.m_List_StreakClimbLeave, i).m_SkinType.Select(tower.GetSkinType());
    for(int i = 0; i < jewels; ++i)
    {
        auto &jewel = *strip.template Find<UI_StreakClimbJewelCom>(Format("Jewel_{0}", i));
        jewel.SetVisible(first + i <= tower.GetMaxLevel());
        jewel.m_Text_Index.SetText(ToText(first + i));
        jewel.m_type.Select(first + i <= tower.CurrentProgress ? "reached" : "ahead");
    }
    strip.m_HelicopterPosition.Select(tower.CurrentProgress - first);
    strip.m_PB_StreakClimb.m_title.SetVisible(false);
    // The bar spans the gaps between jewels: 5 jewels have 4 gaps. Its value is the same offset
    // that places the helicopter.
    strip.m_PB_StreakClimb.SetMaximum(float(jewels - 1));
    strip.m_PB_StreakClimb.SetValue(float(tower.CurrentProgress - first));
    // Takes the first unclaimed floor in list order that lies ahead and still on the strip. With
    // first = 20, 5 jewels and the player on 20, floors 21 to 24 qualify, and floor 23 selects
    // position 3. If none qualifies, the chest stays as it was.
    for(const int floor : tower.GetListOfRewardNotClaimedLevel())
        if(floor > tower.CurrentProgress && floor < first + jewels)
        {
            strip.m_ChestPosition.Select(floor - first);
            strip.m_Loader_Chest.SetUrl(ChestUrl(*tower.GetStreakClimbInfoByLevel(floor)));
            break;
        }
}

static void ShowWarning(gui::Object &text)
{
    // With checkpoint 10, a player on floor 10 gets the first text and a player on floor 13 is
    // told about dropping to 10. For a checkpoint of 1 or less the text keeps the key it already
    // has. The key is set before the formatting call, which is given only the text object and the
    // number.
    const int checkpoint = Tower().GetCheckPointLevel();
    if(checkpoint > 1)
        text.textKey = checkpoint == Tower().CurrentProgress ? "This chest floor keeps you safe" : "You will drop to floor {0}!";
    GameUtils::SetLangFormat(text, checkpoint);
}

// ---- the tower, the cup, or both ----

static void TraceStreak(const char *event, const ActivityStreakRank &cup)
{
    AnalysisHelper::TraceEventWithData(event,
                                       {{"streakrank_level", cup.GetPlayerWinStreakCount()}, {"streakrank_rank", cup.GetPlayerRank()}});
}

void StreakLeaveUI_UIView::OnOpen(const StreakLeaveUIData &data)
{
    // The value is a set of bits, so the tower and the cup can both be at stake in one question.
    const auto isAtStake = [&data](StreakLeavelType streak) { return (int(data.StreakLeavelType) & int(streak)) != 0; };
    uiData = data;
    // A lock left over from an earlier showing must not block the buttons of this one.
    awaitingPayment.reset();
    ui().m_LeaveType.Select(int(data.StreakLeavelType));
    // Both panels are wired, whichever of them the page selected above displays.
    InitButtons(ui().m_Com_StreakClimbWin);
    InitButtons(ui().m_Com_StreakRankLeave);

    // Stays null when the activity is not found, even if the caller named the cup. Leave and
    // PlayOn test this pointer instead of the flags.
    cup = isAtStake(StreakLeavelType::StreakRank) ? ActivityBase::Find<ActivityStreakRank>() : nullptr;
    if(cup)
    {
        ShowStreakSteps(ui().m_Com_StreakRankLeave.m_Steps, *cup);
        TraceStreak("act_steakrank", *cup);
    }
    const auto *tower = ActivityBase::Find<ActivityStreakClimb>();
    // The order matters: the pointer is tested before the floor is asked for. The result also
    // governs the warning, the sinking helicopter and the banner.
    showsTower = isAtStake(StreakLeavelType::StreakClimb) && tower && tower->GetReachedFloor();
    ui().m_Tower.SetVisible(showsTower);
    if(showsTower)
        InitStreakClimbBottomUI();
}

// The layout keeps the strip centred. On a wide screen its cloud bank is one step longer.
void StreakLeaveUI_UIView::InitStreakClimbBottomUI()
{
    auto &strip = ui().m_Com_StreakClimbLeave;
    // ReturnToLevel undoes this under the same showsTower condition; keep the two in step.
    AdManager::HideBannerAd();
    InitStreakClimbUI(strip);
    ui().m_Com_StreakClimbWin.m_Text_Floor.SetText(ToText(Tower().CurrentProgress));
    // Height over width: a 1080 by 1920 screen gives 1.78 and returns here, a 1536 by 2048 screen
    // gives 1.33 and goes on.
    if(ui().Height() / ui().Width() >= 1.4f)
        return;
    gui::List &cloudBank = strip.m_List_StreakClimbLeave;
    // Row 6 turns from the end into a middle piece because row 7 follows it. The list needs at
    // least 8 rows here.
    StepAt(cloudBank, 6).m_Type.Select("middle");
    StepAt(cloudBank, 7).m_Type.Select("last");
    // A strip 1000 wide with a bank of 800 puts the bank at 100, leaving equal margins.
    cloudBank.SetX((strip.Width() - cloudBank.Width()) / 2);
}

// After a lost level there is nothing to go back to, so the close button gives up.
template <class Window> void StreakLeaveUI_UIView::InitButtons(Window &window)
{
    const GameController &game = GameEntry::GameController();
    const auto giveUp = [this] { Run(Leave(uiData.GiveUpCallback, 0.35)); };
    // The presence of PlayOnCallback tells the two situations apart: set after a lost level, empty
    // when a running level is being left.
    window.m_Ctrl_Style.Select(uiData.PlayOnCallback ? "failed" : "leave");
    window.m_Btn_PlayOn.m_Text_Num.SetText(ToText(GameEntry::DataManager().GameConfigData.GetRebornCost(game.GetLevelFailedCount())));
    window.m_Btn_PlayOn.OnClick([this] { Run(PlayOn()); });
    window.m_Btn_Leave.OnClick([this] { Run(Leave(uiData.LeaveCallback, 0.3)); });
    window.m_Btn_GiveUp.OnClick(giveUp);
    if(uiData.PlayOnCallback)
        window.m_Btn_Close.OnClick(giveUp);
    else
        window.m_Btn_Close.OnClick([this] { ReturnToLevel(); });
}

void StreakLeaveUI_UIView::OnEnable()
{
    GameEntry::GameController().PauseGame();
    // Subscribed here rather than in OnOpen. The first event releases the lock that PlayOn took;
    // the second closes the window once the level goes on.
    GameEntry::Event().Subscribe<StreakRankSetPlayOnEventArg>(*this, &StreakLeaveUI_UIView::OnEventSetOnClickPlayOn);
    GameEntry::Event().Subscribe<StreakRankLeaveCloseEventArg>(*this, &StreakLeaveUI_UIView::ReturnToLevel);
}

void StreakLeaveUI_UIView::OnLanguage()
{
    if(showsTower)
        ShowWarning(ui().m_Text_StreakClimbWarning);
}

// A streak in the cup shows its broken flame for `brokenSeconds` first.
Task<> StreakLeaveUI_UIView::Leave(std::function<void()> callback, double brokenSeconds)
{
    const InputLock lock(*this);
    // Started without waiting, so that it runs alongside the breaking flame. Without a cup the
    // window closes straight away.
    if(showsTower && Tower().FallsFromTower())
        ui().m_Com_StreakClimbLeave.m_Com_Helicopter.m_Ef_Sink.Play();
    if(cup)
    {
        ui().m_Com_StreakRankLeave.m_Ctrl_Win.Select("broken");
        ui().m_Com_StreakRankLeave.m_Break.Play();
        co_await Seconds(brokenSeconds);
    }
    // Has to be set before Close, which is what triggers it.
    SetCloseAction(callback);
    Close();
}

// The buttons stay locked until the revive has been paid, or a window that offers coins has opened.
Task<> StreakLeaveUI_UIView::PlayOn()
{
    awaitingPayment.emplace(*this);
    if(cup)
    {
        TraceStreak("act_steakrank_playon", *cup);
        co_await Seconds(0.35);
    }
    // Called without a test, and an empty std::function would throw, so "play on" may be offered
    // only when the caller supplied this callback.
    uiData.PlayOnCallback();
}

void StreakLeaveUI_UIView::ReturnToLevel()
{
    if(showsTower && GameEntry::DataManager().GameConfigData.BannerSwitch())
        AdManager::ShowBannerAd("GameReStart");
    // Otherwise the pause window that asked would be left in front of the level.
    GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView);
    Close();
}

// ---- the tower alone ----

void StreakClimbFailedUI_UIView::OnOpen(const StreakClimbFailedUIPramData &data)
{
    question = data;
    failedType = GameEntry::GameController().GetFailedType();
    // Starts each showing with fresh offers, so that nothing from an earlier one carries over.
    // InitBoxNum below relies on this and on failedType.
    offers = {};
    auto &window = ui().m_StreakClimbUI;
    window.m_Btn_Stay.OnClick([this] { OnBack(); });
    window.m_Btn_QuitConfirm.OnClick([this] { Run(OnExit()); });
    window.m_Text_Floor.SetText(ToText(Tower().CurrentProgress));
    InitStreakClimbUI(window.m_Climb);
    InitBoxNum();
}

void StreakClimbFailedUI_UIView::OnEnable()
{
    GameEntry::GameController().PauseGame();
    // Redraws the offers whenever this event reports changed information, in addition to the
    // countdown and purchases.
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &StreakClimbFailedUI_UIView::InitBoxNum);
    GameEntry::Event().Subscribe(*this, &StreakClimbFailedUI_UIView::OnAttemptPurchase);
    GameEntry::Event().Subscribe<StreakRankLeaveCloseEventArg>(*this, &StreakClimbFailedUI_UIView::OnLevelGoesOn);
}

void StreakClimbFailedUI_UIView::OnLanguage()
{
    // Only the restart button's question gets the restart label; other origins get the quit label.
    // The Chinese string is a lookup key for GetLang, so editing it changes which text is found.
    const bool restarts = question.E_StreakClimbFailedUI == From::PauseUICom_UIView_Restart;
    ui().m_StreakClimbUI.m_Btn_QuitConfirm.SetTitle(GetLang(restarts ? TextKey::Restart : "确认退出按钮"));
    ShowWarning(ui().m_StreakClimbUI.m_Text_Warning);
}

void StreakClimbFailedUI_UIView::InitBoxNum()
{
    auto &window = ui().m_StreakClimbUI;
    // The order counts: for any other kind of failure, Show is not called and the game's random
    // generator is not handed over.
    window.m_ShowBox.Select(failedType == FailedType::out_of_space && offers.Show(window.m_Com_Box, GameEntry::GameController().random));
}

void StreakClimbFailedUI_UIView::UpdateBySecond()
{
    // A false result means the offers on display no longer hold, so the box is built again.
    if(!offers.CountDown(ui().m_StreakClimbUI.m_Com_Box))
        InitBoxNum();
}

void StreakClimbFailedUI_UIView::OnAttemptPurchase(const PurchaseEventArg &purchase)
{
    if(purchase.statusCode != 1 || purchase.trackEvent != 1)
        return;
    // The purchase is recorded first, so that the redraw already reflects it.
    offers.OnPurchase(purchase);
    InitBoxNum();
}

// Cancels an answer that is being carried out: the window of the lost level must not come back.
void StreakClimbFailedUI_UIView::OnLevelGoesOn()
{
    // The empty function replaces an action that OnExit or OnBack may have stored.
    SetCloseAction({});
    Close();
}

// Going back depends on the origin. After a lost level its window is opened again with the same
// failure type; otherwise the pause window is closed and the level resumes. The type is captured
// by value, so the action does not need this window.
void StreakClimbFailedUI_UIView::OnBack()
{
    if(question.E_StreakClimbFailedUI == From::LevelFailedUIWin_UIView)
        SetCloseAction([type = failedType] { GameEntry::UIManager().OpenUI(UISortingOrder::LevelFailedUIWin_UIView, type); });
    else
        GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView);
    Close();
}

Task<> StreakClimbFailedUI_UIView::OnExit()
{
    // Keeps a second tap from starting another exit while the helicopter sinks.
    const InputLock lock(*this);
    co_await ui().m_StreakClimbUI.m_Climb.m_Com_Helicopter.m_Ef_Sink.Played();
    // Indexed by the numeric value of From, so the order must match that enum, and a new origin
    // needs an entry here.
    const std::function<void()> callbacks[] = {question.LeaveCallback, question.RestartCallback, question.FinalQuitCallback};
    SetCloseAction(callbacks[int(question.E_StreakClimbFailedUI)]);
    Close();
}
