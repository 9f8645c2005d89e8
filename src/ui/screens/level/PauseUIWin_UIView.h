#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_PauseUIWin.h"

// The pause window of a level: settings, and leaving the level with a list of what is lost.
class PauseUIWin_UIView final : public ScreenOf<GuiGameStage::UI_PauseUIWin>
{
public:
    void OnOpen(int page); // 1: starts with the question whether to leave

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
