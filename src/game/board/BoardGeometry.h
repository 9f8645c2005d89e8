#pragma once
#include "engine/base/Space.h"
#include "game/board/Board.h"
#include <vector>

// Converts columns, rows and layers of a board into positions in the scene. The units are those of the container that holds the goods: one
// column or row is one unit, x points right, y up, and z away from the player.
class BoardGeometry
{
public:
    static constexpr float Depth = 18; // from the front of a shelf to the wall

    struct CellPosition
    {
        Vec3 position;
        Vec3 rotation = Vec3(0); // degrees
    };

    explicit BoardGeometry(const MapData &map) : unifyScale(29 / map.mapSize.x), map(map) {}

    float GetUnifyScale() const { return unifyScale; } // scale of the container, which makes all boards equally wide on the screen
    Vec3 ContainerPosition() const { return Vec3(0, 0, (1 - unifyScale) * Depth); }

    // The position on a shelf that may be rotated about one of its ends.
    static CellPosition CalculateCellPosition(const MapData &map, const Rect &shelf, float angle, int axis, Vec2 place, float depth);

    // The position of a good, shelf or box, `depth` units behind the front edge of its shelf.
    Vec3 GetBlockRealPosition(const Rect &ract, float depth = 0) const { return FindCell(ract, depth).position; }
    Vec3 GetBlockRealRotation(const Rect &ract) const { return FindCell(ract, 0).rotation; } // degrees
    Vec3 GetBoxBlockRealPosition(const Rect &box, const Rect &ract) const;
    static Vec3 GetBoxBlockRealRotation() { return Vec3(0); } // boxes are never rotated

    // The depth of each good in the first `count` layers, so that it stands behind all goods in front of it.
    std::vector<std::vector<float>> Depths(const std::vector<Goods> &layers, std::size_t count) const;

private:
    CellPosition FindCell(const Rect &ract, float depth) const;

    float unifyScale;
    const MapData &map;
};
