#pragma once
#include <iosfwd>
#include <string>
#include <vector>

// Packs the UI: writes the bundles of pictures and components, and the classes that the game is compiled with. Returns false after printing
// all errors in the content. Further folders like content/ui are for programs other than the game.
bool PackUI(const std::string &content, const std::string &bundles, const std::string &generated, std::ostream &messages,
            const std::vector<std::string> &more = {});
