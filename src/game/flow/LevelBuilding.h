#pragma once

struct MapData;
struct RunningLevel;

namespace LevelBuilding
{
void AdaptDifficulty(RunningLevel &game, MapData &map);                  // to the player's recent failures and other rules
void Build(RunningLevel &game, MapData map, bool usesDynamicDifficulty); // deals the goods and creates the rules
}
