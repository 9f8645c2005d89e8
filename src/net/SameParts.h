#pragma once

class Bundle;

// Whether the game's code works with a newer copy of its bundle. It addresses the parts of a screen by number, so pictures, places and
// texts may change, but not the parts themselves. Models may be added, but not removed, and the formats must be those of this version.
bool HasSameParts(const Bundle &packaged, const Bundle &newer);
