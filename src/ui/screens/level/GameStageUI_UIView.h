#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "game/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include <array>

// Over the board of a running level: title, clock, progress, stars, and the five props. It only shows what the level says and hands taps
// back.
class GameStageUI_UIView final : public ScreenOf<GuiGameStage::UI_GameStageUI>, public Hud
{
public:
    void OnOpen();

    void InitUI(const Look &look) override;
    void TweenStartUIPos(std::function<void()> done) override;
    void RefreshProgressBar(int left) override;
    void RefreshProp() override;
    void RefreshTimeCom(float left) override;
    void PlayEliminateAnimation(Vec2 pixel) override;
    void PlayAddStarAnimation(Vec2 pixel, int combo, int stars) override;
    void ShowComboNumAni(int combo) override;
    void ShowCombo(float whole, float left) override;
    void HideCombo() override;
    void PlayGoldAnimation(Vec2 pixel, int count, bool isIce) override;
    void PlayFrostAnimation(float seconds) override;
    void StopFrostAnimation() override;
    void SetFrostPaused(bool paused) override;

private:
    struct PropButton // and the level from which on the player has it
    {
        PropType prop;
        GuiGameStage::UI_PropBtn &button;
        int level;
    };
    std::array<PropButton, 5> Props() const;
    void OnDisable() override;
    static int GetPropCost(PropType prop);
    bool ButProp(PropType prop);
    void UseProp(PropType prop);
    Vec2 FromPixel(Vec2 pixel) const;
    void Fly(const char *picture, Vec2 from, const gui::Object &to, std::function<void()> landed);

    Look look;
    int shownSeconds = -1;
};
