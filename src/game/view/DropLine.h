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

// The frame of a hanging shelf. It is thicker on the ground, and blue with a number while further layers are behind the first.
class DropLine
{
public:
    DropLine(const LevelStage &stage, const ShelfLine &line, scene::Node &board, const std::string &look);

    void SetThickness(float thickness, float time);
    void RefreshLayerCount();
    void SetMaterial(const scene::Material &wood, const scene::Material &wall);
    void RefreshMaterial(); // restores the original materials
    void SetModelColor(Color color);

    scene::Node &body; // the whole frame, with its origin at the lower left corner

private:
    const LevelStage &stage;
    const ShelfLine &line;
    scene::Node &frame;
    std::vector<std::pair<scene::Node *, scene::Material>> surfaces; // with their original materials
};
