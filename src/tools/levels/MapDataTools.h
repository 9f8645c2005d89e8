#pragma once
#include <optional>
#include <string>

struct MapData;

// The folder in which the level editor keeps its files, one encrypted <number>.txt for each map.
namespace MapDataTools
{
constexpr const char *editedFolder = "edited"; // beside the recipes

std::string PathOf(const std::string &folder, int levelNum);
std::optional<MapData> LoadMapData(const std::string &folder, int levelNum); // empty if there is no such file; throws if it is damaged

// Rewrites decrypted files with short or with full names. A file that cannot be converted is logged and left as it is. Throws, and changes
// nothing, if one of the files is still encrypted.
void Convert(const std::string &folder, bool SwitchSimple);
}
