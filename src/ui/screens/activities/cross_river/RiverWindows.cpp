/*
 * Runs the windows that lead to the board and follow it. The start window opens a run and passes
 * to the matching screen, which counts up the entrants and then opens the board; the board in turn
 * opens the result window on top of itself. Each window reaches the next through its own `look`,
 * so a run stays within one set of screens. The next window is opened before the current one
 * closes, which keeps the activity's IsUIOpened true in between. The rules page stands apart and
 * reports its closing to the board when it ends the guide.
 */
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveAvatarCom.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveEndTipUI.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveStartTipUI.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveStartUI.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveTipUI.h"
#include "ui/screens/activities/cross_river/RiverScreen.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/UIController.h"

// The four windows around the board: start, matching, result and rules.

using namespace GuiActivityJumpOverCave;

namespace
{
// Invites the player to join a run. It also shows the lock, or the wait after a failed run.
class StartWindow : public RiverScreen<UI_JumpOverCaveStartUI>
{
public:
    using RiverScreen::RiverScreen;
    void OnOpen();

private:
    void OnLanguage() override { UIController::PreViewBtnLanguage(ui().m_UICom.m_Btn_Lock, ActivityType::CrossRiver); }
    void UpdateBySecond() override;
    void OnTimeoutRoundHandle() { Close(); }
    Task<> OnClickStart();
};

// The entrants gather. A tap leads to the board once all hundred are there.
class MatchingScreen : public RiverScreen<UI_JumpOverCaveStartTipUI>
{
public:
    using RiverScreen::RiverScreen;
    Task<> OnOpen();

private:
    void OnMatch();
    Task<> UpdatePlayerNumber();
    void OnClickUI();
    void OnTimeoutRoundHandle() { Close(); }
};

// The player's share of the pool, shown over the board.
class ResultScreen : public RiverScreen<UI_JumpOverCaveEndTipUI>
{
public:
    using RiverScreen::RiverScreen;
    void OnOpen(const RiverResult &result);

private:
    void OnLanguage() override;
    Task<> UpdateRewardGold();
    void OnClickUI();

    int rewardGoldCnt = 0, playerCount = 0;
};

// Not a RiverScreen, so it leaves IsUIOpened alone and has to select the look itself in OnOpen.
class RulesScreen : public ScreenOf<UI_JumpOverCaveTipUI>
{
public:
    explicit RulesScreen(const RiverLook &look) : look(look) {}
    void OnOpen(int mode);

private:
    void OnCloseHandle() override
    {
        // The board answers this by showing its main button, which the guide has held back.
        if(endsGuide)
            GameEntry::Event().Fire(CrossRiverGuideTipCloseEventArg{});
    }

    const RiverLook &look;
    bool endsGuide = false;
};

using JumpOverCaveStartUI_UIView = InLook<StartWindow, CaveLook>;
using JumpOverCaveStartTipUI_UIView = InLook<MatchingScreen, CaveLook>;
using JumpOverCaveEndTipUI_UIView = InLook<ResultScreen, CaveLook>;
using JumpOverCaveTipUI_UIView = InLook<RulesScreen, CaveLook>;
using CrossRiverStartUI_UIView = InLook<StartWindow, WaterLook>;
using CrossRiverStartTipUI_UIView = InLook<MatchingScreen, WaterLook>;
using CrossRiverEndTipUI_UIView = InLook<ResultScreen, WaterLook>;
using CrossRiverTipUI_UIView = InLook<RulesScreen, WaterLook>;
}

// ID and class must come from the same set, or a window would lead into the other one.
static const Screen<JumpOverCaveStartUI_UIView> caveStart(CaveLook.start);
static const Screen<JumpOverCaveStartTipUI_UIView> caveMatching(CaveLook.matching);
static const Screen<JumpOverCaveEndTipUI_UIView> caveResult(CaveLook.result);
static const Screen<JumpOverCaveTipUI_UIView> caveRules(CaveLook.rules);
static const Screen<CrossRiverStartUI_UIView> waterStart(WaterLook.start);
static const Screen<CrossRiverStartTipUI_UIView> waterMatching(WaterLook.matching);
static const Screen<CrossRiverEndTipUI_UIView> waterResult(WaterLook.result);
static const Screen<CrossRiverTipUI_UIView> waterRules(WaterLook.rules);

// ---- start ----

void StartWindow::OnOpen()
{
    auto &window = ui().m_UICom;
    window.m_Btn_Close.OnClick([this] { Close(); });
    window.m_Btn_Start.OnClick([this] { Run(OnClickStart()); });
    window.m_Me.m_Txt_Name.SetText(ActivityCrossRiver::OwnInitial());
    window.m_Ctrl_CanOpen.Select(CrossRiver().ActivityCanOpen() ? "open" : "locked");
    GameEntry::Event().Subscribe<CrossRiverTimeoutRoundEventArg>(*this, &StartWindow::OnTimeoutRoundHandle);
    UpdateBySecond();
}

void StartWindow::UpdateBySecond()
{
    ActivityCrossRiver &river = CrossRiver();
    // Zero means there is no wait. A wait that is over is reset before the lines below read it, so
    // the start button returns in the same tick.
    if(river.FailedNextCanStartTime && TimeComponent::Ts() >= river.FailedNextCanStartTime)
        river.ResetFailedNextCanStartTime();
    auto &window = ui().m_UICom;
    window.m_Txt_Time.SetTitle(TimeLeft(TimeComponent::GetUnixTimeStampOfNextDay()));
    window.m_Txt_Time2.SetTitle(TimeLeft(river.FailedNextCanStartTime));
    window.m_Ctrl_CanStart.Select(river.FailedNextCanStartTime ? "waiting" : "ready");
}

Task<> StartWindow::OnClickStart()
{
    // Held until the coroutine ends, so a second tap cannot start the run twice during the
    // animation.
    const InputLock lock(*this);
    CrossRiver().InitActivity();
    co_await ui().m_UICom.m_Tr_Match.Played();
    // InitActivity may not have opened a run, and then the window just closes.
    if(CrossRiver().IsOpened)
        GameEntry::UIManager().OpenUI(look.matching);
    Close();
}

// ---- matching ----

static constexpr int shownEntrants = 22;

static RiverAvatar &AvatarOf(UI_JumpOverCaveStartTipUI &screen, int index)
{
    // Index 0 is the player's own avatar; 1 to 21 are Com_Avatar1 to Com_Avatar21.
    return index ? *screen.Find<RiverAvatar>(Format("Com_Avatar{0}", index)) : screen.m_Com_MyAvatar;
}

Task<> MatchingScreen::OnOpen()
{
    GameEntry::Event().Subscribe<CrossRiverTimeoutRoundEventArg>(*this, &MatchingScreen::OnTimeoutRoundHandle);
    ui().m_Com_Gold.m_Txt_GoldCnt.SetText(ToText(CrossRiver().TotalGoldCnt));
    ui().m_Com_Match.m_Txt_PlayerNumber.SetText("1/100");
    ui().m_Txt_Tap.SetAlpha(0);
    // Hidden until OnMatch plays each avatar's own entry.
    for(int i = 0; i < shownEntrants; ++i)
        AvatarOf(ui(), i).m_Body.SetAlpha(0);
    co_await ui().m_Tr_Entry.Played();
    OnMatch();
    co_await UpdatePlayerNumber();
    ui().m_Tr_TapEntry.Play();
    // Connected last, so a tap before the count has reached 100 does not lead to the board.
    ui().m_Btn_Continue.OnClick([this] { OnClickUI(); });
}

void MatchingScreen::OnMatch()
{
    int index = 0;
    // The first entry goes to the player's avatar, so this relies on the player coming first in
    // the dictionary. The last of the 22 starts after 2.1 seconds.
    for(const auto &[number, initial] : CrossRiver().PlayerNameInitialDic)
    {
        RiverAvatar &avatar = AvatarOf(ui(), index);
        avatar.m_Txt_Name.SetText(initial);
        (index ? avatar.m_Tr_Entry : avatar.m_Tr_MyEntry).Play({.delay = float(index) * 0.1f});
        if(++index == shownEntrants)
            break;
    }
}

Task<> MatchingScreen::UpdatePlayerNumber()
{
    for(int count = 1; count < ActivityCrossRiver::entrants;)
    {
        co_await Seconds(0.1);
        // Runs 1, 2, 3, 4, then by 4 to 40, by 8 to 96 and by 4 to 100. That is 20 steps or about
        // 2 seconds, and it lands exactly on 100; check the sum again when changing a step.
        count += count <= 3 ? 1 : count >= 40 && count <= 95 ? 8 : 4;
        ui().m_Com_Match.m_Txt_PlayerNumber.SetText(Format("{0}/100", count));
    }
}

void MatchingScreen::OnClickUI()
{
    GameEntry::UIManager().OpenUI(look.board);
    Close();
}

// ---- result ----

void ResultScreen::OnOpen(const RiverResult &result)
{
    // Kept for later: OnLanguage needs the number of players, and UpdateRewardGold and OnClickUI
    // need the prize.
    rewardGoldCnt = result.rewardGoldCnt;
    playerCount = int(result.survivors.size());
    std::vector<std::string> PlayerNameInitialList;
    for(const auto &[number, initial] : result.survivors)
        if(number == ActivityCrossRiver::player)
            ui().m_Com_MyAvatar.m_Txt_Name.SetText(initial);
        else
            PlayerNameInitialList.push_back(initial);
    const int listed = std::min(int(PlayerNameInitialList.size()), 5);
    // The list of names is captured by value, because the callback may run after OnOpen has
    // returned.
    ui().m_List_OthersAvatar.Show<RiverAvatar>(listed, [PlayerNameInitialList](int index, RiverAvatar &avatar) {
        avatar.m_Txt_Name.SetText(PlayerNameInitialList[std::size_t(index)]);
        avatar.m_Ctrl_Color.Select(index);
    });
    ui().m_Com_Gold.m_Txt_GoldCnt.SetText(ToText(CrossRiver().TotalGoldCnt));
    ui().m_Com_Reward.m_Txt_GoldCnt.SetText("x0");
    ui().m_Btn_Continue.OnClick([this] { OnClickUI(); });
    // Set before the transition plays, so that its label cannot be passed without starting the
    // count.
    ui().m_Tr_Entry.SetHook("ShowReward", [this] { Run(UpdateRewardGold()); });
    ui().m_Tr_Entry.Play();
}

void ResultScreen::OnLanguage()
{
    // Before OnOpen has run `playerCount` is 0, and std::max turns the -1 into 0. Four survivors
    // give 3 others.
    const int others = std::max(playerCount - 1, 0);
    std::string text = GetLang(others > 1    ? "过河胜利分配奖励介绍"
                               : others == 1 ? "You share the prize with one other"
                                             : "You keep the whole prize");
    // A text without the placeholder is shown unchanged.
    if(const std::size_t place = text.find("%s"); place != std::string::npos)
        text.replace(place, 2, ToText(others));
    ui().m_Txt_Tip.SetText(text);
}

Task<> ResultScreen::UpdateRewardGold()
{
    static constexpr int steps = 20;
    for(int step = 0; step <= steps; ++step)
    {
        // The 64-bit product cannot overflow, and dividing last makes the final step exact. A
        // prize of 250 shows 12 at step 1 and 250 at step 20, about a second later.
        ui().m_Com_Reward.m_Txt_GoldCnt.SetText(Format("x{0}", std::int64_t(step) * rewardGoldCnt / steps));
        co_await Seconds(0.05);
    }
}

void ResultScreen::OnClickUI()
{
    GameEntry::UIController().CrossRiverGetGold(rewardGoldCnt);
    // The board is still open underneath, because TweenEndHandle leaves it to this window to close
    // it.
    GameEntry::UIManager().CloseUI(look.board);
    Close();
}

// ---- rules ----

void RulesScreen::OnOpen(int mode)
{
    // Mode 1 comes from the last step of the board's guide.
    endsGuide = mode == 1;
    ui().m_Look.SelectSilently(look.water, true);
    ui().m_Com_Step.m_Com_MyAvatar.m_Txt_Name.SetText(ActivityCrossRiver::OwnInitial());
    ui().m_Com_Gold.m_Txt_GoldCnt.SetText(ToText(CrossRiver().TotalGoldCnt));
}
