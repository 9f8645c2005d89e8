#pragma once
#include "packer/sounds/Score.h"
#include <cmath>
#include <cstdint>

constexpr double sampleRate = 44100;
using Samples = std::vector<float>;

inline double Gain(double decibels) { return std::pow(10, decibels / 20); }
inline double Ease(double x) { return x <= 0 ? 0 : x >= 1 ? 1 : x * x * (3 - 2 * x); }

// One note of one voice. High notes ring shorter than low ones, and soft ones are darker than loud ones.
Samples PlayNote(const Voice &voice, const Note &note, std::uint32_t seed);
