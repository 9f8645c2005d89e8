#pragma once

struct MapData;
struct RunningLevel;

// Creates the level that GameController enters.
namespace LevelBuilding
{
void AdaptDifficulty(RunningLevel &game, MapData &map);                  // to the player's recent failures and other rules
void Build(RunningLevel &game, MapData map, bool usesDynamicDifficulty); // deals the goods and creates the rules
}
