#include "game/board/BoardGeometry.h"
#include <algorithm>
#include <glm/trigonometric.hpp>

BoardGeometry::BoardGeometry(const MapData &map) : unifyScale(29 / map.mapSize.x), map(map) { InitCellPosition(); }

BoardGeometry::CellPosition BoardGeometry::CalculateCellPosition(const MapData &map, const Rect &shelf, float angle, int axis, Vec2 place,
                                                                 float depth)
{
    const float c = std::cos(glm::radians(angle)), s = std::sin(glm::radians(angle)), u = place.x - shelf.x;
    CellPosition cell;
    if(axis == 2 || (axis == 0 && shelf.x < map.mapSize.x * 0.5f)) // the right end stays in place
    {
        const float k = shelf.width - u;
        cell.position = Vec3(shelf.x + shelf.width - k * c - depth * s, place.y, depth * c - k * s);
        cell.rotation = Vec3(0, -angle, 0);
        cell.direction = Vec3(-s, 0, c);
    }
    else
    {
        cell.position = Vec3(shelf.x + u * c + depth * s, place.y, depth * c - u * s);
        cell.rotation = Vec3(0, angle, 0);
        cell.direction = Vec3(s, 0, c);
    }
    return cell;
}

// Each shelf sets the cells of its own row and of the six rows above it.
void BoardGeometry::InitCellPosition()
{
    const std::vector<LogicBlock> &boards = map.logicMap[0].blocks;
    for(std::size_t i = 0; i < boards.size(); ++i)
    {
        const Rect &shelf = boards[i].ract;
        const float angle = i < map.boardAngles.size() ? float(map.boardAngles[i]) : 0;
        const int axis = i < map.boardAxis.size() ? map.boardAxis[i] : 0;
        for(int column = 0; float(column) < shelf.width; ++column)
            for(int row = 0; row <= 6; ++row)
            {
                const Vec2 place = shelf.Corner() + Vec2{float(column), float(row)};
                cellPositions.try_emplace({int(place.x), int(place.y)}, CalculateCellPosition(map, shelf, angle, axis, place, 0));
            }
    }
}

BoardGeometry::CellPosition BoardGeometry::FindCell(const Rect &ract) const
{
    const auto cell = cellPositions.find({int(ract.x), int(ract.y)});
    return cell == cellPositions.end() ? CellPosition{.position = Vec3(ract.x, ract.y, 0)} : cell->second;
}

Vec3 BoardGeometry::GetBlockRealPosition(const Rect &ract, float depth) const
{
    const CellPosition cell = FindCell(ract);
    return cell.position + cell.direction * depth;
}

Vec3 BoardGeometry::GetBoxBlockRealPosition(const Rect &box, const Rect &ract) const
{
    const float inset = (6 - ract.width) * 0.5f;
    return GetBlockRealPosition(box) + Vec3(inset, ract.height == 3 ? 1.2f : 0.7f, inset);
}

std::vector<std::vector<float>> BoardGeometry::Depths(const std::vector<Goods> &layers, std::size_t count) const
{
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
            cells(block->ract, [&](int cell) { depth = std::max(depth, cell); });
            ofLayer.push_back(float(depth));
        }
        for(std::size_t i = 0; i < layers[k].size(); ++i)
            cells(layers[k][i]->ract, [&](int &cell) { cell = int(ofLayer[i]) + layers[k][i]->Width(); });
    }
    return depths;
}
