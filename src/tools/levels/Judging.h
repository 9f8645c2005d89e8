#pragma once
#include "tools/levels/SimulatedPlayers.h"
#include <array>

struct Trial;

// What the simulated players make of a level, and what it asks of a finger: a row of content/levels/LevelRates.csv.
struct LevelRates
{
    int id = 0;                                   // of the map
    float careless = 0, average = 0, careful = 0; // percentage of first tries that they win
    int seconds = 0;                              // that the average player needs to win
    float hopeless = 0; // percentage of the average player's lost games that a careful one could not win any more from half-time on
    int lost = 0;       // games that `hopeless` rests on
    int front = 0;      // goods in the front layer
    float width = 0;    // of the median one among them, in mm on a phone that is 68 mm wide

    static void Columns(auto &&column)
    {
        column("id", &LevelRates::id);
        column("careless", &LevelRates::careless);
        column("average", &LevelRates::average);
        column("careful", &LevelRates::careful);
        column("seconds", &LevelRates::seconds);
        column("hopeless", &LevelRates::hopeless);
        column("lost", &LevelRates::lost);
        column("front", &LevelRates::front);
        column("width", &LevelRates::width);
    }
};

float FirstTriesWon(const Trial &trial, const PlayerModel &player, int times); // in percent; the same luck on every call
LevelRates Judge(const Trial &trial, int times);

// How many goods the tray held at most: the number of games for 0 to 7 goods. Triples that vanish at once do not count.
std::array<int, 8> FullestTrays(const Trial &trial, const PlayerModel &player, int times);
