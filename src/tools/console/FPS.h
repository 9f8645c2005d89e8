#pragma once
#include "engine/base/Geometry.h"

// Measures the frame rate over periods of one second.
class FPS
{
public:
    void Calculate(double realSeconds) // once per frame
    {
        ++frameNumber;
        if((frameTime += realSeconds) < 1)
            return;
        fps = int(frameNumber / frameTime);
        frameNumber = 0;
        frameTime = 0;
    }

    int Value() const { return fps; }

    // White, yellow, red or black, by the quarter of the target rate that is reached.
    Color ColorFor(int target) const
    {
        return fps > target * 3 / 4   ? Color{1, 1, 1, 1}
               : fps > target * 2 / 4 ? Color{1, 0.92156863f, 0.015686275f, 1}
               : fps > target / 4     ? Color{1, 0, 0, 1}
                                      : Color{0, 0, 0, 1};
    }

private:
    int fps = 0, frameNumber = 0;
    double frameTime = 0;
};
