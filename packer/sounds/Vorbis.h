#pragma once
#include "engine/assets/Bundle.h"
#include "packer/sounds/Mix.h"

// An Ogg Vorbis file, exactly as long as the sound. Quality runs from 0 to 1; 0.4 is hard to tell from the original.
Bytes EncodeVorbis(const Stereo &sound, float quality);
