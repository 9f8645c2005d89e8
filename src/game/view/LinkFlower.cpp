/*
 * Spans a ribbon with a bow across a shelf and breaks it in a single motion. One pose function
 * derives swelling, shrinking and falling from the same progress t, and the nodes are removed at
 * its end.
 */
#include "game/view/LinkFlower.h"
#include "game/view/LevelStage.h"
#include <glm/common.hpp>

using scene::Node;

namespace
{
constexpr float linkFlowerScale1Time = 0.1f, linkFlowerScale2Time = 0.1f, linkFlowerDownTime = 0.2f; // swells, shrinks, falls
constexpr float breakTime = linkFlowerScale1Time + linkFlowerScale2Time + linkFlowerDownTime;
const Vec3 flowerTargetScale(1.4f, 1.1f, 1);

// Height of a falling half: it rises to 1.5 at x = 0.4, is back at 0 at 0.8 and ends at -1.88.
float GetParabola(float x) { return -9.4f * x * (x - 0.8f); }
}

LinkFlower::LinkFlower(const LevelStage &stage, Node &board, int width) : stage(stage), linkFlower(stage.Create("LinkFlower", board))
{
    linkFlower.SetPosition(Vec3(0, 2.3f, -0.7f));
    linkFlower.Find("line")->SetScale(Vec3(float(width) / 9, 0.6f, 1));
    linkFlower.Find("flower")->SetPosition(Vec3(float(width) / 2, 0, 0));
}

void LinkFlower::LinkBoardBreakAnimation(std::function<void()> done)
{
    Node &line = *linkFlower.Find("line"), &flower = *linkFlower.Find("flower");
    const auto pose = [&line, &flower, lineStartScale = line.Scale()](float t) {
        // Turns t into the progress of each phase. Of 0.4 s in all, swelling ends at t = 0.25 and
        // shrinking at 0.5.
        const float swell = t * breakTime / linkFlowerScale1Time, shrink = (t * breakTime - linkFlowerScale1Time) / linkFlowerScale2Time;
        // Stays 0 up to t = 0.5, is 0.5 at 0.75 and 1 at the end.
        const float down = std::max(0.f, 1 - (1 - t) * breakTime / linkFlowerDownTime);
        const float swollen = swell < 1 ? UseCurve(Curve::smooth, swell) : 1 - UseCurve(Curve::easeInOutBounce, std::min(1.f, shrink));
        flower.SetScale(glm::mix(Vec3(1), flowerTargetScale, swollen));
        for(const int side : {0, 1})
        {
            const float outward = side ? 1 : -1;
            flower.Child(side).SetPosition(Vec3(3 * down * outward, GetParabola(down), 0));
            flower.Child(side).SetRotation(Vec3(0, 0, -30 * UseCurve(Curve::smooth, down) * outward));
        }
        line.SetScale(lineStartScale * Vec3(std::max(0.001f, 1 - UseCurve(Curve::smooth, down)), 1, 1));
    };
    stage.tweens.After(linkFlowerScale1Time + linkFlowerScale2Time,
                       [&world = stage.world, place = flower.WorldPosition()] { world.Play("LinkBreakEffect", place); });
    // The callbacks hold the nodes instead of this object, so it may go while they run. done
    // follows the removal.
    stage.tweens.Motion(linkFlower, breakTime, pose, [gone = &linkFlower, done] {
        gone->Destroy();
        done();
    });
}
