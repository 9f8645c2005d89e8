#pragma once
#include <iosfwd>
#include <string>

// Packs the UI: bundles of pictures and components, and the classes that the game is compiled with. False: something in the content is
// wrong; every mistake has been written.
bool PackUI(const std::string &content, const std::string &bundles, const std::string &generated, std::ostream &messages);
