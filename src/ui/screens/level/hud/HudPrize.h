#pragma once
#include "engine/base/Task.h"
#include "ui/GuiGameStage/UI_GameStageUI.h"

struct RewardSetInfo;

// The box with the prize for winning at the first try. It opens by itself when the level begins, and on a tap; two seconds later, or
// with a touch anywhere else, it closes.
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
