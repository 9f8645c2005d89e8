#pragma once

struct RewardSetInfo;
namespace gui
{
class Component;
class Object;
}

// Shows the contents of a chest in a bubble that points at it: above the chest, or below it near the top of the screen. The bubble becomes
// a child of `screen`, so lists do not clip it, and removes itself at the next touch. An empty set shows nothing.
void ShowRewardBubble(gui::Component &screen, const gui::Object &chest, const RewardSetInfo &rewards);
void ShowRewardBubble(gui::Component &screen, const gui::Object &chest, int rewardSetId);
