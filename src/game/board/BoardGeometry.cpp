/*
 * Turns grid places into scene positions, allowing for shelves that are rotated about one end.
 * FindCell looks up the shelf that carries a place and passes its angle and axis to
 * CalculateCellPosition. Depths works out separately how far back the goods of each layer must
 * stand.
 */
#include "game/board/BoardGeometry.h"
#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

BoardGeometry::CellPosition BoardGeometry::CalculateCellPosition(const MapData &map, const Rect &shelf, float angle, int axis, Vec2 place,
                                                                 float depth)
{
    const float c = std::cos(glm::radians(angle)), s = std::sin(glm::radians(angle)), u = place.x - shelf.x;
    // Axis 2 fixes the right end; axis 0 does so for shelves that start in the left half of the
    // map. Example: shelf from 0 to 10, right end fixed, 90 degrees, column 4, depth 0 gives k = 6
    // and the position x = 10, z = -6, towards the player.
    if(axis == 2 || (axis == 0 && shelf.x < map.mapSize.x * 0.5f)) // the right end stays in place
    {
        const float k = shelf.width - u;
        return {Vec3(shelf.x + shelf.width - k * c - depth * s, place.y, depth * c - k * s), Vec3(0, -angle, 0)};
    }
    return {Vec3(shelf.x + u * c + depth * s, place.y, depth * c - u * s), Vec3(0, angle, 0)};
}

// A shelf carries its own row and the six rows above it. What stands on no shelf is not rotated.
BoardGeometry::CellPosition BoardGeometry::FindCell(const Rect &ract, float depth) const
{
    constexpr int carried = 6;
    const Vec2 place = {std::floor(ract.x), std::floor(ract.y)};
    const std::vector<LogicBlock> &boards = map.logicMap[0].blocks;
    // The first matching shelf in map order wins. A shelf at row 3 carries rows 3 to 9; a missing
    // angle or axis counts as 0.
    for(std::size_t i = 0; i < boards.size(); ++i)
        if(const Rect &shelf = boards[i].ract;
           place.x >= shelf.x && place.x < shelf.Right() && place.y >= shelf.y && place.y <= shelf.y + carried)
            return CalculateCellPosition(map, shelf, i < map.boardAngles.size() ? float(map.boardAngles[i]) : 0,
                                         i < map.boardAxis.size() ? map.boardAxis[i] : 0, place, depth);
    return {Vec3(ract.x, ract.y, depth)};
}

Vec3 BoardGeometry::GetBoxBlockRealPosition(const Rect &box, const Rect &ract) const
{
    // Centres the good in six columns: a width of 4 leaves 1 on the left and 1 in front.
    const float inset = (6 - ract.width) * 0.5f;
    return GetBlockRealPosition(box) + Vec3(inset, ract.height == 3 ? 1.2f : 0.7f, inset);
}

std::vector<std::vector<float>> BoardGeometry::Depths(const std::vector<Goods> &layers, std::size_t count) const
{
    // Includes the rows above the screen. Parts of a good outside this grid are ignored.
    const int columns = int(map.mapSize.x), rows = int(map.mapSize.y) + map.overScreenRow;
    std::vector<int> grid(std::size_t(columns) * rows);
    const auto cells = [&](const Rect &r, auto visit) {
        for(int x = std::max(0, int(r.x)); x < std::min(columns, int(r.Right())); ++x)
            for(int y = std::max(0, int(r.y)); y < std::min(rows, int(Top(r))); ++y)
                visit(grid[std::size_t(x) * rows + y]);
    };
    std::vector<std::vector<float>> depths;
    for(std::size_t k = 0; k < std::min(count, layers.size()); ++k)
    {
        std::vector<float> &ofLayer = depths.emplace_back();
        for(const Block *block : layers[k])
        {
            int depth = 0;
            // The deepest occupied cell under the good decides, so it clears what stands in front
            // of it.
            cells(block->ract, [&](int cell) { depth = std::max(depth, cell); });
            ofLayer.push_back(float(depth));
        }
        // Written after the whole layer has been read, so goods of one layer do not push each
        // other back. The width serves as thickness: behind a good 4 wide at depth 0 the next
        // starts at 4, and if that one is 3 wide, the cells then hold 7.
        for(std::size_t i = 0; i < layers[k].size(); ++i)
            cells(layers[k][i]->ract, [&](int &cell) { cell = int(ofLayer[i]) + layers[k][i]->Width(); });
    }
    return depths;
}
