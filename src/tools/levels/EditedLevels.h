#pragma once
#include "engine/assets/Bundle.h"

// Puts the files that the level editor saved in a folder among the files of the level bundle, each in place of the map with its number.
// A damaged or unplayable file is left out. Returns one note for every finding.
std::vector<std::string> PackEditedLevels(const std::string &folder, std::map<std::string, Bytes> &packed);
