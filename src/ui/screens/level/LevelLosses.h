#pragma once

namespace GuiGameStage
{
class UI_Com_FailedUIInfo;
}

// Fills the list of what the player loses with the running level: a life, gold and stars, and what it would bring the activities.
void InitLoseResCom(GuiGameStage::UI_Com_FailedUIInfo &info);

// In a level with a prize for the first try, that prize takes the place of the list: crossed out, beside the life, gold and stars.
void InitDisposableLevelRewardCom(GuiGameStage::UI_Com_FailedUIInfo &info);
