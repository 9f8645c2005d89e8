#pragma once

namespace GuiGameStage
{
class UI_Com_FailedUIInfo;
}

// Fills the list of what the player loses with the running level: a life, gold and stars, and the prize for a first try.
void InitLoseResCom(GuiGameStage::UI_Com_FailedUIInfo &info);
