#pragma once
#include "game/board/EditLevelInfo.h"
#include <optional>

struct MapData;

// Converts the layout of a level file into the record that the layout rules check, and back.
namespace LevelConverter
{
constexpr int containerThickness = 1;

std::optional<EditLevelInfo> ConvertToLevelInfo(const MapData &mapData); // empty if the layout has no layer of goods
MapData ConvertToMapData(const EditLevelInfo &levelInfo);                // reserved: nothing calls it
}
