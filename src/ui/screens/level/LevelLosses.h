#pragma once

namespace GuiGameStage
{
class UI_Com_FailedUIInfo;
}

// Lists what the player loses by leaving the level: a life, gold, stars and progress in activities.
void InitLoseResCom(GuiGameStage::UI_Com_FailedUIInfo &info);

// For a level with a first-win reward, which replaces the list: shows it crossed out, beside the life, gold and stars.
void InitDisposableLevelRewardCom(GuiGameStage::UI_Com_FailedUIInfo &info);
