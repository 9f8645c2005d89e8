#pragma once
#include "packer/sounds/Mix.h"
#include "packer/sounds/Score.h"

// What can be told of a sound without hearing it. content/sounds/README.md explains the figures.
struct Figures
{
    double seconds, peak, loudness, wait, edge, harsh, tuning, rub;
};
Figures Measure(const Stereo &sound, const Score &score, bool isSong);

// Prints them all for a sound, and marks with "!" what is out of its range. Gives the number of marks.
int Judge(const std::string &name, const Figures &figures, bool isSong);
void PrintHeading();
