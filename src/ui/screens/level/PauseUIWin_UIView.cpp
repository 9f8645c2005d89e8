/*
 * Freezes the level while it is enabled, shows progress and switches, and leads the player through
 * quitting or restarting. Both decisions pass through AskAboutStreaks first: if it opens a
 * question, the callbacks given to it act later, otherwise the action runs at once. Since those
 * callbacks can come when the window is no longer showing, the leaving functions are static and
 * look the window up again instead of holding a pointer to it. CloseGame leaves the level, TryGame
 * starts it again in the way its mode needs, and GoAway then removes the window.
 */
#include "ui/screens/level/PauseUIWin_UIView.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "engine/base/Text.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "game/flow/GoodModels.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/settings/Switches.h"
#include "ui/screens/level/GainUI_UIView.h"
#include "ui/screens/level/LevelLosses.h"
#include "ui/screens/level/StreakQuestions.h"

static const Screen<PauseUIWin_UIView> screen(UISortingOrder::PauseUIWin_UIView);

void PauseUIWin_UIView::OnOpen(int page)
{
    auto &window = ui().m_PauseCom;
    window.m_Good.SetTexture(GameEntry::GoodModels().GetPicture("cocoa"));
    const LevelEntry &level = GameEntry::GameController().Entry();
    // The mode's number is used directly as the page, so the pages of this controller must stay in
    // the order of GameMode.
    window.m_ctrl_GameMode.Select(int(level.mode));
    window.m_com_DungeonTypeTop.m_DungeonType.Select(level.GetUiContorllerIndex());
    window.m_c1.Select(page);
    InitLoseResCom(window.m_com_FailedUIInfo);
    InitDisposableLevelRewardCom(window.m_com_FailedUIInfo);
    ShowSwitches();
    window.m_Btn_Resume.OnClick([this] { Close(); });
    window.m_Btn_Cancel.OnClick([this] { Close(); });
    window.m_Btn_Quit.OnClick([this] { Run(OnClickQuit()); });
    window.m_Btn_QuitConfirm.OnClick([] { OnClickQuitConfirm(); });
    window.m_Btn_Stay.OnClick([] { OnClickRestart(); });
    window.m_Btn_Continue.OnClick([] { TryGame(); });
}

// The pause follows enabling and disabling, not opening and closing, so each PauseGame has its
// StopPauseGame when the window leaves the screen.
void PauseUIWin_UIView::OnEnable() { GameEntry::GameController().PauseGame(); }
void PauseUIWin_UIView::OnDisable() { GameEntry::GameController().StopPauseGame(); }

void PauseUIWin_UIView::OnLanguage()
{
    ui().m_PauseCom.m_com_Progress.m_tex_Progress.SetVar("per", Format("{0}%", GameEntry::GameController().GetClearedPercent()));
}

// ---- switches ----

void PauseUIWin_UIView::ShowSwitches()
{
    auto &window = ui().m_PauseCom;
    window.m_ctrl_HasTipFunc.Select(GameEntry::DataManager().GameConfigData.TipOutLineFuncSwitch);
    BindSwitches(window.m_Btn_Music, window.m_Btn_Sound, window.m_Btn_Vibrate, window.m_Btn_OutLineTip);
}

// ---- leaving ----

Task<> PauseUIWin_UIView::OnClickQuit()
{
    if(GameEntry::GameController().GetCurentGameMode() == GameMode::instance)
    {
        // This mode has its own window for leaving. It opens as the close action, so that it
        // follows this one instead of lying over it.
        GoAway([] { GameEntry::UIManager().OpenUI(UISortingOrder::ActInsPauseUIWin_UIView); });
        co_return;
    }
    // The lock lives until the coroutine ends, so no tap reaches the buttons while the pages are
    // being exchanged.
    const InputLock lock(*this);
    auto &window = ui().m_PauseCom;
    // The page changes only once the closing animation has played, otherwise the content would
    // switch in full view.
    co_await window.m_WinClose.Played();
    window.m_c1.Select("quit");
    window.m_WinOpen.Play();
}

void PauseUIWin_UIView::OnClickQuitConfirm()
{
    using From = StreakClimbFailedUIPramData::From;
    if(!AskAboutStreaks(UISortingOrder::PauseUIWin_UIView, {.LeaveCallback = CloseGame},
                        {.E_StreakClimbFailedUI = From::PauseUICom_UIView_Quit, .LeaveCallback = CloseGame}))
        CloseGame();
}

void PauseUIWin_UIView::OnClickRestart()
{
    using From = StreakClimbFailedUIPramData::From;
    // The question about the tower offers both ways on, so it gets a callback for leaving and one
    // for restarting.
    if(!AskAboutStreaks(UISortingOrder::PauseUIWin_UIView, {.LeaveCallback = CloseGame},
                        {.E_StreakClimbFailedUI = From::PauseUICom_UIView_Restart, .LeaveCallback = CloseGame, .RestartCallback = TryGame}))
        TryGame();
}

// The question about win streaks may call back after this window was hidden or closed.
void PauseUIWin_UIView::GoAway(std::function<void()> then)
{
    auto *window = GameEntry::UIManager().GetShowingUI<PauseUIWin_UIView>();
    // `then` runs only as the close action of a showing window. A hidden one is closed directly
    // through the manager.
    if(!window)
        return GameEntry::UIManager().CloseUI(UISortingOrder::PauseUIWin_UIView);
    window->SetCloseAction(std::move(then));
    window->Close();
}

void PauseUIWin_UIView::CloseGame()
{
    GameEntry::GameController().LeaveGame(true);
    GoAway();
}

void PauseUIWin_UIView::TryGame()
{
    GameController &game = GameEntry::GameController();
    switch(game.GetCurentGameMode())
    {
    case GameMode::normal:
        game.GiveUpToRetry();
        OfferNextTry(GainState::NextTry);
        break;
    case GameMode::daily:
        // A false result means that the daily level did not start again. The flag records this,
        // and the early return keeps the pause window in place under the window for lives.
        GameEntry::UIController().isRetrying = !game.OpenDailyGame(game.GetCurrentPlayDateTime(), true);
        if(GameEntry::UIController().isRetrying) // the window for lives is open over the level
            return;
        // The ad waits for the close action, so it does not start while this window is still
        // closing.
        return GoAway([&game] { game.StartLevelInterstitialAd(); });
    case GameMode::dungeon:
    case GameMode::instance:
        game.PopRestartGameUI();
    }
    GoAway();
}
