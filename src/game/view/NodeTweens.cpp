/*
 * Keeps all running animations in one list, which Step advances. The tween functions for position,
 * scale and rotation pass through Start, which settles conflicts with a running tween of the same
 * kind; Motion and After append their entries directly. Replaced, stopped and finished entries are
 * merely marked as over, and Step erases them at its end. This lets actions start, stop or clear
 * tweens while Step is still going through the list.
 */
#include "game/view/NodeTweens.h"
#include "frame/EffectConfig.h"
#include <algorithm>
#include <glm/gtc/quaternion.hpp>

static Vec4 ToVec4(Quat q) { return Vec4(q.x, q.y, q.z, q.w); }
// The constructor of Quat takes w first, whereas the Vec4 holds it last.
static Quat ToQuat(Vec4 v) { return Quat(v.w, v.x, v.y, v.z); }

void NodeTweens::Set(scene::Node &node, Kind kind, Vec4 value)
{
    if(kind == Kind::Position)
        node.SetPosition(Vec3(value));
    else if(kind == Kind::Scale)
        node.SetScale(Vec3(value));
    else
        node.SetRotation(ToQuat(value));
}

void NodeTweens::Start(Kind kind, scene::Node &node, Vec4 end, float time, Curve curve, Action action)
{
    // Entries that are over are skipped, so an action can start a tween of the kind that has just
    // ended without being compared with it.
    const auto running =
        std::find_if(tweens.begin(), tweens.end(), [&](const Tween &t) { return !t.over && t.kind == kind && t.node.Get() == &node; });
    if(running != tweens.end())
    {
        // The running tween goes on with its own time, curve and action; the new ones are dropped.
        // A time of zero skips this test, so the node still jumps to its end.
        if(time > 0 && glm::length(running->end - end) < 1e-4f)
            return;
        running->over = true;
    }
    // Here the action runs before Start returns, not in a later Step.
    if(time <= 0)
    {
        Set(node, kind, end);
        if(action)
            action();
        return;
    }
    const Vec4 start = kind == Kind::Position ? Vec4(node.Position(), 0)
                       : kind == Kind::Scale  ? Vec4(node.Scale(), 0)
                                              : ToVec4(node.Rotation());
    // With an action the tween is needed even if nothing moves, because it delays the action by
    // `time`.
    if(start == end && !action) // most goods stay where they are
        return;
    tweens.push_back({kind, &node, start, end, time, 0, curve, std::move(action)});
}

void NodeTweens::TweenPositionFunction(scene::Node &node, Vec3 end, float time, Curve curve, Action action)
{
    Start(Kind::Position, node, Vec4(end, 0), time, curve, std::move(action));
}
void NodeTweens::TweenScaleFunction(scene::Node &node, Vec3 end, float time, Curve curve, Action action)
{
    Start(Kind::Scale, node, Vec4(end, 0), time, curve, std::move(action));
}
void NodeTweens::TweenRotationFunction(scene::Node &node, Quat end, float time, Curve curve, Action action)
{
    Start(Kind::Rotation, node, ToVec4(end), time, curve, std::move(action));
}

void NodeTweens::TweenDropPositionFunction(scene::Node &node, Vec3 end, Action action, bool spring)
{
    constexpr int rebounds = 2;
    const float time = EffectConfig::DropDuration.Value();
    // `fall` is taken before the tween starts, while the node is still at the top. On landing, the
    // rebound starts before `landed` runs, so a position tween started by `landed` replaces it.
    if(spring)
        action = [this, &node, fall = end - node.Position(), time, landed = std::move(action)] {
            Rebound(node, fall, time, rebounds);
            if(landed)
                landed();
        };
    TweenPositionFunction(node, end, time, Curve::easeInQuad, std::move(action));
}

// Bounces with a part of the impact speed and falls back under the same gravity. Each rebound starts the next one.
void NodeTweens::Rebound(scene::Node &node, Vec3 fall, float fallTime, int count)
{
    // Time shrinks with the damping, height with its square, which keeps the gravity equal. With a
    // damping of 0.5, a fall of -4 in 0.4 s gives a rebound of 0.2 s up to 1 above the ground;
    // subtracting the negative height moves the node up.
    const float damping = EffectConfig::Damping.Value(), time = fallTime * damping;
    const Vec3 ground = node.Position(), height = fall * damping * damping;
    if(count == 0 || time <= 0)
        return;
    TweenPositionFunction(node, ground - height, time, Curve::easeOutQuad, [this, &node, ground, height, time, count] {
        TweenPositionFunction(node, ground, time, Curve::easeInQuad,
                              [this, &node, height, time, count] { Rebound(node, height, time, count - 1); });
    });
}

void NodeTweens::Motion(scene::Node &node, float time, Pose pose, Action action)
{
    // Replaces only another Motion of this node; its position, scale and rotation tweens go on.
    for(Tween &tween : tweens)
        tween.over |= tween.kind == Kind::Motion && tween.node.Get() == &node;
    pose(0);
    tweens.push_back({Kind::Motion, &node, {}, {}, time, 0, Curve::Linear, std::move(action), std::move(pose)});
}

void NodeTweens::After(float seconds, Action action)
{
    // Without a node, StopTween cannot reach this entry; Clear can.
    tweens.push_back({Kind::Wait, nullptr, {}, {}, seconds, 0, Curve::Linear, std::move(action)});
}

void NodeTweens::StopTween(const scene::Node &node)
{
    for(Tween &tween : tweens)
        tween.over |= tween.node.Get() == &node;
}

void NodeTweens::Clear()
{
    // Erasing here would upset the loop in Step if an action calls Clear.
    for(Tween &tween : tweens)
        tween.over = true;
}

void NodeTweens::Step(float seconds)
{
    for(std::size_t i = 0; i < tweens.size(); ++i) // actions may add tweens, which start with the next step
    {
        Tween &tween = tweens[i];
        scene::Node *const node = tween.node.Get();
        // If the node no longer exists, its tween ends without calling the action.
        if(tween.over || (tween.kind != Kind::Wait && !node))
        {
            tween.over = true;
            continue;
        }
        tween.elapsed += seconds;
        // A time of zero gives 1 at once, without a division by zero.
        const float t = tween.elapsed < tween.time ? tween.elapsed / tween.time : 1;
        // Rotations clamp the curve to the range 0 to 1, whereas positions and scales may
        // overshoot. At t = 1 the latter take the exact end value, whatever the curve returns.
        if(tween.kind == Kind::Motion)
            tween.pose(t);
        else if(tween.kind == Kind::Rotation)
            Set(*node, tween.kind,
                ToVec4(glm::normalize(glm::slerp(ToQuat(tween.start), ToQuat(tween.end), std::clamp(UseCurve(tween.curve, t), 0.f, 1.f)))));
        else if(node)
            Set(*node, tween.kind, t < 1 ? tween.start + (tween.end - tween.start) * UseCurve(tween.curve, t) : tween.end);
        if(t < 1)
            continue;
        tween.over = true;
        // The action is moved out first because it may add tweens: the vector can then reallocate,
        // which leaves `tween` dangling. For the same reason the loop uses an index.
        if(const Action action = std::move(tween.action))
            action();
    }
    std::erase_if(tweens, [](const Tween &tween) { return tween.over; });
}
