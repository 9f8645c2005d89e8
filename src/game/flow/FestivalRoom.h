#pragma once
#include <string>

struct GameInfo;

// During a festival, levels are played in a festival room. After a number of wins, the usual room returns for some levels.
namespace FestivalRoom
{
std::string GetFestivalBgModelName(int level);              // "" for the level's own room
void AddFestivalBgModelCount();                             // call after each won level
void Furnish(GameInfo &levelInfo, const std::string &room); // applies the room with its matching shelves and boxes
}
