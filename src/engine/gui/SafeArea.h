#pragma once

namespace gui
{
class Component;

// A screen stays clear of the notch. Its grounds do not: whatever lies along its whole upper edge grows under it.
void ReachUnderNotch(Component &screen, float notch);
}
