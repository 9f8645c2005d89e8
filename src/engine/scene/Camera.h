#pragma once
#include "engine/scene/Node.h"

namespace scene
{
struct Ray
{
    Vec3 origin, direction; // of length 1
};

// A camera, which looks along its own z axis. It converts positions in the world to pixels on the screen and back. Pixels are counted from
// the lower left corner; the third number is the depth in units.
class Camera : public Node
{
public:
    using Node::Node;

    float fieldOfView = 60; // degrees from the lower to the upper edge
    float height = 0;       // above 0: a parallel projection of this height, in units
    float nearest = 0.3f, farthest = 1000;
    Vec2 screen = {1080, 1920}; // pixels

    Matrix View() const;
    Matrix Projection() const;
    Vec3 ToScreen(Vec3 place) const;
    Vec3 FromScreen(Vec3 pixel) const;
    Ray Through(Vec2 pixel) const;
    float HeightAt(float depth) const; // visible height in units at this distance
};
}
