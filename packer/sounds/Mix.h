#pragma once
#include "packer/sounds/Description.h"
#include <array>

using Stereo = std::vector<std::array<float, 2>>;

// The finished sound: every note played, put into a room and brought to its loudness.
Stereo Render(const Description &description, const Instruments &shared);
