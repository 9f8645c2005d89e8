#pragma once
#include "packer/sounds/Mix.h"
#include "packer/sounds/Score.h"

// Measures that describe how a sound is heard. content/sounds/README.md explains them.
struct Figures
{
    double seconds, peak, loudness, wait, edge, harsh, tuning, rub;
};
Figures Measure(const Stereo &sound, const Score &score, bool isSong);

// Prints all measures of a sound, and marks those out of range with "!". Returns the number of marks.
int Judge(const std::string &name, const Figures &figures, bool isSong);
void PrintHeading();
