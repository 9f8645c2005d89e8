#pragma once
#include "frame/ui/ScreenOf.h"
#include "game/view/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

// The HUD of a running level. Shows the state of the level and forwards taps. Handles the title, the theme and the combo; the classes in
// hud/ handle everything else.
class GameStageUI_UIView final : public ScreenOf<GuiGameStage::UI_GameStageUI>, public Hud
{
public:
    GameStageUI_UIView();
    ~GameStageUI_UIView() override;
    void OnOpen(const Look &look);

    void TweenStartUIPos(std::function<void()> done) override;
    void PlayWinStreakAnimation(int wins) override;
    bool IsWinStreakAnimationPlay() const override;
    void RefreshProgressBar(int left) override;
    void RefreshProp() override;
    void EditorUseTipProp() override;
    void RefreshTimeCom(float left) override;
    void PlayAddTimeAnimation(Vec2 pixel, float seconds) override;
    void PlayTimeAddAnimation(int bonus) override;

    void InitConveyorTargetUI(const std::vector<Target> &targets) override;
    void RefreshConveyorTarget(int target, int left) override;
    void PlayConveyorEliminateAnimation(Vec2 pixel, int target, int left) override;
    void PlayTargetCollectAnimation(int target, Vec2 lock) override;
    void PlayClearConveyorAnimation(Vec2 pixel) override;

    void PlayEliminateAnimation(Vec2 pixel) override;
    void PlayAddStarAnimation(Vec2 pixel, int combo, int stars) override;
    void ShowComboNumAni(int combo) override;
    void ShowCombo(float whole, float left) override;
    void HideCombo() override;
    void PlayGoldAnimation(Vec2 pixel, int count, bool isIce) override;
    void PlayBombExplode(Vec2 pixel) override;
    void PlayRevertAnimation(Vec2 pixel) override;
    void PlayBreakBoardAnimation(Vec2 pixel) override;
    void PlayStartAddOneZoneAnimation(Vec2 pixel) override;

    void PlayFrostAnimation(float seconds) override;
    void StopFrostAnimation() override;
    bool IsGameFrozenPlaying() const override;
    void PlayStopWatchAnimation(float seconds) override;
    void SetFrostPaused(bool paused) override;

    GuideDisplay &GetGuideDisplay() override;

    void FlyToButton(PropType prop, Vec2 from); // `from` is a position on the stage
    static int GetPropCost(PropType prop);

    Weak<gui::Object> EndStar;     // the star of a won level, which waits here for the window that counts the stars
    void SetStartVis(bool visible) // shows or hides that star
    {
        if(EndStar)
            EndStar->SetVisible(visible);
    }

private:
    struct Parts;

    void OnLanguage() override;
    void OnDisable() override;
    void InitUI();
    void InitUiLookType(int lookType);
    void InitActInsUILookType(int difficulty);
    void SelectLookType(const std::string &page);
    void ToggleDebugInfo();

    Look look;
    std::unique_ptr<Parts> parts;
};
