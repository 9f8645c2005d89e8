#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Models.h"
#include "engine/scene/Scene.h"
#include "frame/SoundType.h"
#include "game/board/BoardGeometry.h"
#include "game/view/NodeTweens.h"

class Level;

// What the views of a level share: the rules, the scene, animations and sounds.
struct LevelStage
{
    static constexpr float time1 = 1;                       // duration of slow animations in seconds
    inline static const Vec3 remapBoxPosition{14.5f, 1, 0}; // in world coordinates: the centre of the board's lower front edge

    const Level &level;
    const scene::Models &models;
    scene::Scene &world;
    const scene::Camera &camera;
    scene::Node &container; // parent of everything on the board; its units are columns and rows
    const BoardGeometry geometry;
    NodeTweens &tweens;
    const Event<SoundType> &sounded;
    const Event<Vec2> &returned;

    scene::Node &Create(std::string_view model, scene::Node &parent) const { return *models.Create(model, parent); }
    Vec2 Pixel(Vec3 inWorld) const // from the lower left corner
    {
        const Vec3 pixel = camera.ToScreen(inWorld);
        return {pixel.x, pixel.y};
    }
};
