#pragma once
#include <iosfwd>
#include <string>
#include <vector>

// Packs the UI: bundles of pictures and components, and the classes that the game is compiled with. False: something in the content is
// wrong; every mistake has been written. More folders like content/ui hold what is no part of the game.
bool PackUI(const std::string &content, const std::string &bundles, const std::string &generated, std::ostream &messages,
            const std::vector<std::string> &more = {});
