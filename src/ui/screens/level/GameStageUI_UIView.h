#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "game/Hud.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"
#include "ui/GuiGameStage/UI_TargetEliminateItem.h"
#include "ui/screens/level/GuideOverlay.h"
#include <array>

struct RewardSetInfo;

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

    void InitConveyorTargetUI(const std::vector<Target> &targets) override;
    void PlayConveyorEliminateAnimation(Vec2 pixel, int target, int left) override;

    void PlayEliminateAnimation(Vec2 pixel) override;
    void PlayAddStarAnimation(Vec2 pixel, int combo, int stars) override;
    void ShowComboNumAni(int combo) override;
    void ShowCombo(float whole, float left) override;
    void HideCombo() override;
    void PlayGoldAnimation(Vec2 pixel, int count, bool isIce) override;
    void PlayBombExplode(Vec2 pixel) override;
    void PlayRevertAnimation(Vec2 pixel) override;
    void PlayStartAddOneZoneAnimation(Vec2 pixel) override;

    void PlayFrostAnimation(float seconds) override;
    void StopFrostAnimation() override;
    void SetFrostPaused(bool paused) override;

    GuideDisplay &GetGuideDisplay() override { return *guideOverlay; }

    static int GetPropCost(PropType prop);

private:
    struct PropButton // and the level from which on the player has it
    {
        PropType prop;
        GuiGameStage::UI_PropBtn &button;
        int level;
    };
    std::array<PropButton, 5> Props() const;
    void OnDisable() override;

    void InitPropBtn(const PropButton &prop) const;
    static void SetUIPropBtnLight(GuiGameStage::UI_PropBtn &button, float light);
    void OnPropClick(PropType prop);
    bool ButProp(PropType prop);
    void OnClickWatchVideo(PropType prop);

    void InitDisposableLevelRewardCom();
    void ShowDisposableReward(bool visible);
    Task<> HideRewardLater();

    Vec2 FromPixel(Vec2 pixel) const;
    gui::Graph &PlayEffect(Vec2 place, const char *name, float scale);
    void UpdateStarNum(int endValue);
    GuiGameStage::UI_TargetEliminateItem &TargetItem(int target) const;
    void RefreshConveyorTarget(int target, int left);

    Look look;
    std::vector<Target> wanted;           // to be found in this level
    const RewardSetInfo *prize = nullptr; // for winning it at the first try
    Task<> hidingReward;
    int shownSeconds = -1;
    float timeLeft = 0;
    std::optional<GuideOverlay> guideOverlay;
};
