#pragma once

namespace gui
{
class Button;
}

// The player's four switches, which the settings and the paused level both show: each button shows its setting, and changes it at once.
void BindSwitches(gui::Button &musicBtn, gui::Button &soundBtn, gui::Button &vibrateBtn, gui::Button &outLineTipBtn);
