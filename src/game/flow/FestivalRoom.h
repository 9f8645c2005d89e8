#pragma once
#include <string>

// During a festival some levels are played in its room: after so many won ones comes the usual room for a while, and then it is back.
namespace FestivalRoom
{
std::string GetFestivalBgModelName(int level); // "": the level's own room
void AddFestivalBgModelCount();                // a level was won
}
