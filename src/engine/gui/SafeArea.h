#pragma once

namespace gui
{
class Component;

// Screens are placed below the notch. This extends all elements that span the screen's whole upper edge, such as backgrounds, behind it.
void ReachUnderNotch(Component &screen, float notch);
}
