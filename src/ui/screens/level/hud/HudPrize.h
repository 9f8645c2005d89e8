#pragma once
#include "engine/base/Task.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

struct RewardSetInfo;

// The box with the reward for winning at the first try. Opens when the level begins and when tapped. Closes after two seconds or with a tap
// anywhere else.
class HudPrize
{
public:
    HudPrize(GuiGameStage::UI_GameStageUI &ui, const RewardSetInfo &prize);
    ~HudPrize();

    void Show();

private:
    void Hide();
    Task<> HideLater();

    GuiGameStage::UI_DisposableLevelRewardCom &strip;
    bool isOpen = false;
    Task<> hideDisposableLevelRewardCo;
};
