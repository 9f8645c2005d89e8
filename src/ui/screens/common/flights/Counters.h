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

// Where rewards land, on the screens that show at this moment.
namespace Counters
{
struct Landing
{
    Weak<gui::Object> place;        // none: nothing that shows holds such a reward
    gui::Transition *hop = nullptr; // lives as long as the place
    SoundType sound = SoundType::get_star;
};

// Lives in their counter, packs of cards in the album, the rest on the way into the next level. Helpers that were bought go to the home
// button of the bar, which is seen from the shop too.
Landing FindLanding(RewardType type, bool bought = false);

std::vector<GuiGameStage::UI_MainMenuGoldButton *> GoldCounters(); // coins fly to the first one
gui::Object *GoalReward();                                         // the prize at the end of the goal's bar
}
