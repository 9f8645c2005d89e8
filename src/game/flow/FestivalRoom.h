#pragma once
#include <string>

struct GameInfo;

// During a festival some levels are played in its room: after so many won ones comes the usual room for a while, and then it is back.
namespace FestivalRoom
{
std::string GetFestivalBgModelName(int level);              // "": the level's own room
void AddFestivalBgModelCount();                             // a level was won
void Furnish(GameInfo &levelInfo, const std::string &room); // moves the level into the room, with the shelves and boxes that match it
}
