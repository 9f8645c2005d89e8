#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <cstdint>
#include <tuple>

namespace scene
{
// How a mesh is drawn. Every node has its own copy and may change it in each frame; nodes with the same mesh are still drawn in one call.
// Textures are given as numbers from Models::FindTexture.
struct Material
{
    enum class Look : std::uint8_t
    {
        Surface, // lit, with the colours and labels of the mesh: toys, wood, walls
        Flat,    // an unlit picture: numbers, bars, signs
        Shadow,  // a soft dark ellipse that fills the mesh
        Gold,    // a cover over a good, drawn where the mask is opaque
        Ice,
    };
    Look look = Look::Surface;
    bool fade = false; // transparent, by the alpha of its colour
    // Render order: higher values draw later. Scenery has 5. Shadows automatically add 8, transparent materials 10.
    std::int32_t order = 0;

    std::int32_t texture = -1;      // laid over the colours of the mesh instead of its labels; -1: none
    std::int32_t mask = -1;         // of a cover; projected onto the whole mesh from the front
    Vec4 tiling = Vec4(1, 1, 0, 0); // of the texture: repetitions in x and y, then its offset
    Color color;                    // multiplies the lit result
    Color base;                     // multiplies the colours of the mesh before lighting
    float shininess = 1;            // multiplies the gloss of the mesh
    float fill = 1;                 // the visible part of a centred mesh whose largest side is its width, from the left
    float thickness = 0;            // enlarges the mesh on all sides, in units
    float ground = 1;               // how much the floor darkens its lower part; 0 for walls and lifted goods
    float depth = 0;                // moves it away from the camera in the depth test only, in units; below 0: towards the camera

    auto Fields() { return std::tie(look, fade, order, texture, mask, tiling, color, base, shininess, fill, thickness, ground, depth); }
};
}
