#pragma once
#include "engine/base/Geometry.h"
#include <memory>

struct RewardSetInfo;
namespace gui
{
class Component;
}

// How a strip shows a prize that is about to be lost, and what goes with it. As it stands: one that can still be won.
struct StripLosses
{
    int fontColor = 0; // of the prize's numbers: 1 warns
    bool showCross = false;
    bool loseHeart = false;
    int collectGoldCount = 0, starCount = 0;
};

// The prize for a first try: its rewards side by side, evenly over the width, and smaller where they would touch.
std::unique_ptr<gui::Component> GetDisposableLevelRewardUI(const RewardSetInfo &rewardSetInfo, Vec2 size, const StripLosses &losses = {});

// Such a strip fills the place, instead of what lay there.
void ShowRewardStrip(gui::Component &place, const RewardSetInfo &rewards, const StripLosses &losses = {});
