#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <cstdint>
#include <tuple>

namespace scene
{
// How a mesh is drawn. Every node has its own copy and may change it in each frame: nodes with the same mesh still go to the graphics
// card together. Textures are those of the library that the mesh comes from, by the number that it gives out.
struct Material
{
    enum class Look : std::uint8_t
    {
        Surface, // polished toys, wood, walls: lit, with the colours and labels of the mesh
        Flat,    // a drawing as it is: numbers, bars, signs
        Shadow,  // a soft dark ellipse that fills the mesh
        Gold,    // covers over a good, shown where the mask is
        Ice,
    };
    Look look = Look::Surface;
    bool fade = false; // lets through what lies behind, as much as the alpha of its colour says
    // What has a larger one is drawn later. Scenery has 5; shadows are 8 later by themselves, what can be seen through 10.
    std::int32_t order = 0;

    std::int32_t texture = -1;      // over the colours of the mesh, in place of its own labels
    std::int32_t mask = -1;         // of a cover, as seen from the front of the whole mesh
    Vec4 tiling = Vec4(1, 1, 0, 0); // of the texture: repeats to the right and up, then how far it is moved
    Color color;                    // of the light that comes from it
    Color base;                     // of what it is made of: multiplies the colours of the mesh
    float shininess = 1;            // of the gloss that the mesh has
    float fill = 1;                 // how much of a drawing is there, from the left
    float thickness = 0;            // grows by so many units on all sides
    float ground = 1;               // how much the floor darkens its foot: 0 for walls, and for what is held in the air
    float depth = 0;                // hidden only by what stands so much nearer: nothing that touches it sinks in

    auto Fields() { return std::tie(look, fade, order, texture, mask, tiling, color, base, shininess, fill, thickness, ground, depth); }
};
}
