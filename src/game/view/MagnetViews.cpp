/*
 * Plays the flights of magnets and of the goods they attract. Call and Pull hand goods over from
 * GoodViews to a magnet; Step then advances each magnet's age, and Pose derives every position and
 * scale from that age. Once a magnet's age reaches isGone, Step destroys its nodes together with
 * those of its load.
 */
#include "game/view/MagnetViews.h"
#include "game/play/Level.h"
#include "game/view/GoodViews.h"
#include "game/view/LevelStage.h"
#include <algorithm>
#include <glm/common.hpp>

namespace
{
// Times of a magnet's animation in seconds
constexpr float arrives = 0.25f, pulls = 0.2f, sticks = 0.6f, leaves = 0.78f, isGone = 1.03f;

constexpr float magnetSize = 0.9f, loadSize = 0.42f;

// Progress within one phase, clamped outside it, so Pose can evaluate all phases at any age. From
// 0.2 to 0.6, an age of 0.4 gives 0.5.
float Between(float age, float from, float to) { return std::clamp((age - from) / (to - from), 0.f, 1.f); }
}

Vec3 MagnetViews::Place() const { return stage.camera.ToWorld(Vec3(0, -1.1f, 65)); }

MagnetViews::Flier MagnetViews::Adopt(Block &block)
{
    // Start position and scale are read once here; Pose blends from these fixed values instead of
    // accumulating movement.
    goods.Take(block);
    const GoodView view = goods.Release(block);
    return {view, view.holder->WorldPosition(), view.holder->Scale().y};
}

MagnetViews::Flier MagnetViews::MakeMagnet() const
{
    GoodView view;
    view.root = &stage.container.Add("Magnet");
    view.holder = &view.root->Add("Contaner");
    view.holder->SetRotation(Vec3(0, 180, 0));
    view.model = &stage.Create(stage.level.board.modeNames.at(Block::MagnetId), *view.holder);
    view.model->material.ground = 0;
    return {view, stage.camera.ToWorld(Vec3(0, 20, 65)), magnetSize};
}

void MagnetViews::Call(Block &magnet) { magnets.push_back({Adopt(magnet)}); }

void MagnetViews::Pull(Block &block)
{
    // A good's progress follows the age of its magnet, so goods join the latest one only until its
    // pull begins; after that they would start in mid-flight.
    if(magnets.empty() || magnets.back().age > pulls)
        magnets.push_back({MakeMagnet()});
    Magnet &magnet = magnets.back();
    magnet.load.push_back(Adopt(block));
    Pose(magnet);
}

// The collected goods hang below the magnet in rows of three.
void MagnetViews::Pose(Magnet &magnet) const
{
    const float unit = 1 / stage.geometry.GetUnifyScale(), away = UseCurve(Curve::easeInBack, Between(magnet.age, leaves, isGone));
    // The jolt is half a sine wave: 0 at ages 0.6 and 0.78, and 1 at 0.69, where it lifts the
    // magnet by 0.35. The size stays at 0.01 or more, so no scale becomes zero.
    const float jolt = std::sin(3.1416f * Between(magnet.age, sticks, leaves)), size = std::max(0.01f, 1 - away);
    const Vec3 poles = Place() + Vec3(0, 0.35f * jolt + 6 * away, 0);
    const auto fly = [&](const Flier &flier, Vec3 end, float scale, float t) {
        flier.view.holder->SetWorldPosition(glm::mix(flier.from, end, t));
        flier.view.holder->SetScale(glm::mix(flier.fromScale, scale * unit, t) * size);
    };
    fly(magnet.itself, poles, magnetSize, UseCurve(Curve::easeOutCubic, Between(magnet.age, 0, arrives)));
    for(std::size_t i = 0; i < magnet.load.size(); ++i)
    {
        const Flier &good = magnet.load[i];
        const float height = good.view.root->Scale().y * loadSize, row = float(i / 3);
        // For i = 4, the integer division gives row 1 and the remainder column 1: x is 0, y is
        // -height - 1.5 + 0.5, z is -2.
        const Vec3 place(1.5f * (float(i % 3) - 1), -height - 1.5f * row + (i % 3 == 1 ? 0.5f : 0), -1 - row);
        fly(good, poles + place * size, loadSize, UseCurve(Curve::easeInCubic, Between(magnet.age, pulls, sticks)));
    }
}

void MagnetViews::Step(float seconds)
{
    for(Magnet &magnet : magnets)
    {
        magnet.age += seconds;
        Pose(magnet);
        // The exchange lets this run once per magnet; one without a load is marked too, but fires
        // nothing.
        if(magnet.age >= sticks && !std::exchange(magnet.isFull, true) && !magnet.load.empty())
            collected.Fire(stage.Pixel(Place()));
    }
    // New magnets are appended and all age equally, so the front one is the oldest and the loop
    // can stop at the first that is not finished.
    for(; !magnets.empty() && magnets.front().age >= isGone; magnets.pop_front())
    {
        magnets.front().itself.view.root->Destroy();
        for(const Flier &good : magnets.front().load)
            good.view.root->Destroy();
    }
}
