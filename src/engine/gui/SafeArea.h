#pragma once

namespace gui
{
class Component;

// A screen stays clear of the notch. Its grounds do not: backgrounds and dimming, whatever fills it from edge to edge, grow under it.
void ReachUnderNotch(Component &screen, float notch);
}
