#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_PauseUIWin.h"

// Over a running level, which waits: the player's switches, and the way out with what it costs.
class PauseUIWin_UIView final : public ScreenOf<GuiGameStage::UI_PauseUIWin>
{
public:
    void OnOpen(int page); // 1: asks at once whether to leave

private:
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override;
    void ShowSwitches();
    Task<> OnClickQuit();
    static void OnClickQuitConfirm();
    static void OnClickRestart();
    static void CloseGame();
    static void TryGame();
    static void GoAway(std::function<void()> then = {});
};
