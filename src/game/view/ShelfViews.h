#pragma once
#include "engine/base/Space.h"
#include "game/play/LevelListener.h"
#include <map>
#include <memory>
#include <vector>

class BoardGeometry;
class Level;
class NodeTweens;
namespace scene
{
class Models;
class Node;
}

// Shelves that hang by themselves, with their locks, ribbons and curtains.
class ShelfViews
{
public:
    ShelfViews(const scene::Models &models, scene::Node &container, NodeTweens &tweens, const Level &level, const std::string &look);

    void Move(ShelfLine &line, bool falls);
    void Remove(ShelfLine &line);
    void Restore(ShelfLine &line);
    void SetLocks(ShelfLine &line, int left);
    void BreakLink(ShelfLine &line);
    void SetCurtain(ShelfLine &line, bool open, float time);
    scene::Node &Board(const ShelfLine &line) { return *views[&line].board; }
    void RefreshLayers(); // how many are left behind the first

private:
    struct View
    {
        scene::Node *board = nullptr, *frame = nullptr, *label = nullptr, *flower = nullptr, *curtain = nullptr;
        std::vector<scene::Node *> locks; // the lowest first
    };
    void Add(ShelfLine &line, const std::string &look);
    Vec3 Place(const ShelfLine &line) const;

    const scene::Models &models;
    scene::Node &container;
    NodeTweens &tweens;
    const Level &level;
    std::map<const ShelfLine *, View> views;
};
