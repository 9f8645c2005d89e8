#pragma once
#include "packer/sounds/Instrument.h"
#include <algorithm>
#include <cmath>
#include <numbers>

// A filter of 12 decibels per octave without resonance. It returns both the low and the high part.
class Filter
{
public:
    double low = 0, high = 0;

    explicit Filter(double hertz) { Tune(hertz); }
    void Tune(double hertz)
    {
        tuning = std::tan(std::numbers::pi * std::clamp(hertz, 10.0, 20000.0) / sampleRate);
        scale = 1 / (1 + tuning * (tuning + damping));
    }
    void Step(double in)
    {
        high = (in - (damping + tuning) * bandState - lowState) * scale;
        const double band = tuning * high + bandState;
        low = tuning * band + lowState;
        bandState = tuning * high + band;
        lowState = tuning * band + low;
    }

private:
    static constexpr double damping = std::numbers::sqrt2;
    double tuning = 0, scale = 0, bandState = 0, lowState = 0;
};
