#pragma once

class ActivityStreakRank;
namespace GuiActivityStreakRank
{
class UI_StreakRankSteps;
}

// Writes the points of each streak step on its flame and enlarges the one that the player's next win scores.
void ShowStreakSteps(GuiActivityStreakRank::UI_StreakRankSteps &steps, const ActivityStreakRank &cup);
