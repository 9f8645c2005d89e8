#pragma once
#include "engine/base/Geometry.h"
#include <memory>

struct RewardSetInfo;
namespace gui
{
class Component;
}

// Marks the prize of a strip as about to be lost and lists what else is lost with it. The defaults show a prize that can still be won.
struct StripLosses
{
    int fontColor = 0; // Colour of the prize's amounts: 1 is the warning colour.
    bool showCross = false;
    bool loseHeart = false;
    int collectGoldCount = 0, starCount = 0;
};

// Builds the row of rewards for winning a level at the first try.
std::unique_ptr<gui::Component> GetDisposableLevelRewardUI(const RewardSetInfo &rewardSetInfo, Vec2 size, const StripLosses &losses = {});

// Replaces the children of `place` with such a row.
void ShowRewardStrip(gui::Component &place, const RewardSetInfo &rewards, const StripLosses &losses = {});

// Spaces the children evenly over the width and shrinks them where they would touch.
void SpreadCells(gui::Component &strip);
