#pragma once
#include "game/board/EditLevelInfo.h"
#include <optional>

struct MapData;

// Between the layout of a level file and the record that its rules read.
namespace LevelConverter
{
constexpr int containerThickness = 1;

std::optional<EditLevelInfo> ConvertToLevelInfo(const MapData &mapData); // nothing when the layout has no layer of goods
MapData ConvertToMapData(const EditLevelInfo &levelInfo);
}
