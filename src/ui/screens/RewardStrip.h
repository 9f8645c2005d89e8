#pragma once

struct RewardSetInfo;
namespace gui
{
class Component;
}

// Shows rewards side by side, evenly over the width of the place.
void ShowRewardStrip(gui::Component &place, const RewardSetInfo &rewards);
