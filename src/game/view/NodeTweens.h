#pragma once
#include "engine/base/Space.h"
#include "engine/base/Weak.h"
#include "engine/scene/Node.h"
#include "game/view/Curve.h"
#include <functional>
#include <vector>

// Moves, rotates and scales nodes. A node has at most one tween of each kind: a new one replaces the old, unless both have the same target.
// An action is only called if its tween runs to the end.
class NodeTweens
{
public:
    using Action = std::function<void()>;
    using Pose = std::function<void(float t)>; // t runs from 0 to 1; must not start tweens

    void TweenPositionFunction(scene::Node &node, Vec3 end, float time, Curve curve = Curve::smooth, Action action = {});
    void TweenScaleFunction(scene::Node &node, Vec3 end, float time, Curve curve = Curve::smooth, Action action = {});
    void TweenRotationFunction(scene::Node &node, Quat end, float time, Curve curve = Curve::smooth, Action action = {});
    // Falls from rest, in EffectConfig::DropDuration. The action is called when the node lands; with `spring` it then rebounds twice.
    void TweenDropPositionFunction(scene::Node &node, Vec3 end, Action action = {}, bool spring = false);
    void Motion(scene::Node &node, float time, Pose pose, Action action = {}); // for any other animation of the node
    void StopTween(const scene::Node &node);
    void After(float seconds, Action action);
    void Clear();
    void Step(float seconds);

private:
    enum class Kind
    {
        Position,
        Scale,
        Rotation,
        Motion,
        Wait
    };
    struct Tween
    {
        Kind kind;
        Weak<scene::Node> node;
        Vec4 start, end;
        float time, elapsed;
        Curve curve;
        Action action;
        Pose pose = {};
        bool over = false;
    };
    void Start(Kind kind, scene::Node &node, Vec4 end, float time, Curve curve, Action action);
    void Rebound(scene::Node &node, Vec3 fall, float fallTime, int count);
    static void Set(scene::Node &node, Kind kind, Vec4 value);

    std::vector<Tween> tweens;
};
