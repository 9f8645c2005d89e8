#pragma once
#include <optional>
#include <string>

struct MapData;

// The folder in which the level editor keeps its files, <number>.txt each.
namespace MapDataTools
{
std::optional<MapData> LoadMapData(const std::string &folder,
                                   int levelNum); // nothing when there is no such file; throws when it is damaged

// Writes all files anew with short or with full names. Enciphered and damaged ones are refused before any file is touched.
void Convert(const std::string &folder, bool SwitchSimple);
}
