#pragma once
#include "packer/sounds/Description.h"
#include <array>

using Stereo = std::vector<std::array<float, 2>>;

// Renders a finished sound: plays all notes, adds the room and sets the loudness.
Stereo Render(const Description &description, const Instruments &shared);
