#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_LevelSuccessUIWin.h"

// The result of a won level: the stars, the progress towards the next new goods, and a wheel that multiplies the stars for a video. The
// stars have already been granted, and so is the wheel's bonus before it is shown.
class LevelSuccessUIWin_UIView final : public ScreenOf<GuiGameStage::UI_LevelSuccessUIWin>
{
public:
    void OnOpen(GameWinData win);

    // The multiplier at this distance from the wheel's left edge; 0 outside the wheel.
    static double Multiplier(float x);

private:
    void ShowGold();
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

    void Finish();         // the player accepts the stars
    Task<> ContinueGame(); // returns home
    void NextLevel();

    GameWinData gameWinData;
    int starCount = 0;
    bool isNoAd = false; // the video was watched
    bool isTurning = false;
    double multiplyCount = 0;
    int targetStarCount = 0, nowStarNum = 0;
};
