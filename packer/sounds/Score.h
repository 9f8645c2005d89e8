#pragma once
#include "packer/sounds/Description.h"

struct Note
{
    double start, seconds;
    int pitch;
    double force;
    Player player;
};

// Who plays what, when.
struct Score
{
    std::vector<Note> notes;
    double seconds = 0;
};

Score ReadScore(const Description &description);
