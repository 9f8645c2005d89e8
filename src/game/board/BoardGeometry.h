#pragma once
#include "engine/base/Space.h"
#include "game/board/Board.h"
#include <map>
#include <vector>

// Where columns, rows and layers of a board lie in the scene, in units of the container that holds its goods: one column and one row are
// one unit, x to the right, y up, z away from the player.
class BoardGeometry
{
public:
    static constexpr float Depth = 18; // from the front of a shelf to the wall

    struct CellPosition
    {
        Vec3 position = Vec3(0);
        Vec3 rotation = Vec3(0);        // degrees
        Vec3 direction = Vec3(0, 0, 1); // into the shelf
    };

    explicit BoardGeometry(const MapData &map);

    float GetUnifyScale() const { return unifyScale; } // of the container: every board is as wide on the screen
    Vec3 ContainerPosition() const { return Vec3(0, 0, (1 - unifyScale) * Depth); }

    // A place on a shelf that may be turned about one of its ends.
    static CellPosition CalculateCellPosition(const MapData &map, const Rect &shelf, float angle, int axis, Vec2 place, float depth);

    // Of a good, a board or a box, so far behind the front of its shelf.
    Vec3 GetBlockRealPosition(const Rect &ract, float depth = 0) const;
    Vec3 GetBlockRealRotation(const Rect &ract) const { return FindCell(ract).rotation; } // degrees
    Vec3 GetBoxBlockRealPosition(const Rect &box, const Rect &ract) const;
    static Vec3 GetBoxBlockRealRotation() { return Vec3(0); } // boxes are never turned

    // How deep the goods of the first layers stand: behind the widths of all that is before them.
    std::vector<std::vector<float>> Depths(const std::vector<Goods> &layers, std::size_t count) const;

private:
    void InitCellPosition();
    CellPosition FindCell(const Rect &ract) const;

    float unifyScale;
    const MapData &map;
    std::map<std::pair<int, int>, CellPosition> cellPositions; // by column and row
};
