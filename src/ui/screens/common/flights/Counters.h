#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Weak.h"
#include "frame/SoundComponent.h"
#include <vector>

namespace gui
{
class Object;
class Transition;
}
namespace GuiGameStage
{
class UI_MainMenuGoldButton;
}

// Finds the targets of flying rewards on the screens that are showing.
namespace Counters
{
struct Landing
{
    Weak<gui::Object> place;        // empty if no visible screen has a target for the reward
    gui::Transition *hop = nullptr; // Played on arrival. Valid as long as `place` is.
    SoundType sound = SoundType::get_star;
};

// Lives fly to their counter, card packs to the album, everything else to the play button. Bought props fly to the home tab, which is
// also visible from the shop.
Landing FindLanding(RewardType type, bool bought = false);

std::vector<GuiGameStage::UI_MainMenuGoldButton *> GoldCounters(); // coins fly to the first one
gui::Object *GoalReward();                                         // the prize at the end of the goal bar
}
