#pragma once

namespace gui
{
class Button;
}

// Binds the four toggles of the settings and pause windows. Each shows its setting and applies a change immediately.
void BindSwitches(gui::Button &musicBtn, gui::Button &soundBtn, gui::Button &vibrateBtn, gui::Button &outLineTipBtn);
