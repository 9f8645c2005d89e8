#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_LevelSuccessUIWin.h"

// A won level: its stars, the way to the next new goods, and a wheel that multiplies the stars for a video. The stars are the player's
// already; here they are only counted, and what the wheel adds is added before it is shown.
class LevelSuccessUIWin_UIView final : public ScreenOf<GuiGameStage::UI_LevelSuccessUIWin>
{
public:
    void OnOpen(GameWinData win);

    // What the wheel shows at a place, from its left edge; 0 beside it.
    static double Multiplier(float x);

private:
    void OnShow() override;
    void Update() override;
    Task<> Appear();
    Task<> FlyStar();
    void OnStarLanded();

    void SetUpWheel();
    void StopWheel();
    void OnClickReceive();
    Task<> CountUp();
    void SkipCounting();

    void Finish();         // the stars are taken
    Task<> ContinueGame(); // home
    void NextLevel();

    GameWinData gameWinData;
    int starCount = 0;
    bool isNoAd = false; // the wheel's video was seen
    bool isTurning = false;
    double multiplyCount = 0;
    int targetStarCount = 0, nowStarNum = 0;
};
