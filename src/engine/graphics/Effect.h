#pragma once
#include "engine/base/Geometry.h"
#include <memory>
#include <string_view>
#include <vector>

class Bundle;
struct EffectData;
struct EmitterData;

// A particle effect, in the UI (gui::EffectGuest) or in the scene (scene::Node::effect). Each particle is computed from its age, so it
// looks the same at every frame rate. Lengths are in design units; y points up.
class Effect
{
public:
    static void Load(std::shared_ptr<const Bundle> bundle); // all effects, once; null: the game has none
    static bool Exists(std::string_view name);

    // An unknown effect ends at once. Effects with the same seed look the same; 0: random.
    explicit Effect(std::string_view name, unsigned seed = 0);
    ~Effect();

    void Play();                      // again, from the start
    void Play(std::string_view part); // only this part
    void Stop();                      // creates no more particles; the existing ones finish
    void SetSkin(std::string_view sprite);
    bool Over() const;

    // `place` is the effect's current position. The effect defines whether existing particles follow it or stay behind.
    void Step(float seconds, Vec2 place = {});
    bool Moves() const; // leaves a trail when it is moved
    float scale = 1;    // initially that of its description

    // One draw call into the current target. The matrix transforms the effect's space to the target; it is stored by columns.
    void Draw(const float *matrix, float alpha = 1) const;

    struct Quad
    {
        Vec2 at, right, up; // its centre, and the vectors from there to two of its edges
        float sprite, add;
        Color color; // red below 0: the sprite keeps its own colours
    };
    void Collect(std::vector<Quad> &quads) const;
    // Inside a scene, nearer things hide them.
    static void DrawAll(const std::vector<Quad> &quads, const float *matrix, float alpha = 1, bool insideScene = false);

private:
    struct Particle
    {
        const EmitterData *emitter;
        double born;
        Vec2 home;
        unsigned index, seed;
        float angle;
    };
    struct Source // the state of an emitter
    {
        double since = -1; // below 0: not started
        unsigned births = 0;
    };
    static Vec2 Path(const Particle &particle, float age);
    void Emit(std::size_t source);

    std::shared_ptr<const EffectData> data;
    std::vector<Source> sources;
    std::vector<Particle> living;
    double now = 0, last = 0;
    float waiting = 0;  // seconds since the last step
    Vec2 place, before; // now, and at the previous step
    unsigned seed;
    int skin = -1;
    bool held = false; // waits until the game plays it
};
