#pragma once
#include "packer/sounds/Description.h"

struct Note
{
    double start, seconds;
    int pitch;
    double force;
    Player player;
};

// All notes of a piece, with their instruments and times.
struct Score
{
    std::vector<Note> notes;
    std::vector<double> sections; // when each begins
    double seconds = 0;
};

Score ReadScore(const Description &description);
