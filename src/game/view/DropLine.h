#pragma once
#include "engine/scene/Material.h"
#include <string>
#include <utility>
#include <vector>

struct LevelStage;
struct ShelfLine;
namespace scene
{
class Node;
}

// The frame of a hanging shelf: as wide as the shelf, thicker on the ground, blue and with a number where more layers wait behind the
// first.
class DropLine
{
public:
    DropLine(const LevelStage &stage, const ShelfLine &line, scene::Node &board, const std::string &look);

    void SetThickness(float thickness, float time);
    void RefreshLayerCount();
    void SetMaterial(const scene::Material &wood, const scene::Material &wall);
    void RefreshMaterial(); // its own again
    void SetModelColor(Color color);

    scene::Node &body; // all of it, from its lower left corner

private:
    const LevelStage &stage;
    const ShelfLine &line;
    scene::Node &frame;
    std::vector<std::pair<scene::Node *, scene::Material>> surfaces; // with their own materials
};
