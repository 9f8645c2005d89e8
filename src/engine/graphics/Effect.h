#pragma once
#include "engine/base/Geometry.h"
#include <memory>
#include <string_view>
#include <vector>

class Bundle;
struct EffectData;
struct EmitterData;

// A burst of light, stars or paper that plays: in the UI (gui::EffectGuest) or in the scene (scene::Node::effect). A particle is a
// formula of its age, so every frame rate shows the same. Lengths are units of the design, y runs up.
class Effect
{
public:
    static void Load(std::shared_ptr<const Bundle> bundle); // all there are, once; none is no error
    static bool Exists(std::string_view name);

    // An unknown one is over at once: nothing ever waits for an effect. Those with the same seed look the same; 0: like no other.
    explicit Effect(std::string_view name, unsigned seed = 0);
    ~Effect();

    void Play();                      // again, from the start
    void Play(std::string_view part); // only this part
    void Stop();                      // nothing more is born; what lives goes on to its end
    void SetSkin(std::string_view sprite);
    bool Over() const;

    // The place is where the game has moved it: particles stay behind, or follow, as the effect says.
    void Step(float seconds, Vec2 place = {});
    bool Moves() const; // made to leave a trail
    float scale = 1;    // at first the one at which it has its own size

    // One draw call into the current target. The matrix puts the effect's space there, its columns one after the other.
    void Draw(const float *matrix, float alpha = 1) const;

    struct Quad
    {
        Vec2 at, right, up; // its middle, and from there to two of its edges
        float sprite, add;
        Color color; // red below 0: the sprite keeps its own colours
    };
    void Collect(std::vector<Quad> &quads) const;
    static void DrawAll(const std::vector<Quad> &quads, const float *matrix, float alpha = 1);

private:
    struct Particle
    {
        const EmitterData *emitter;
        double born;
        Vec2 home;
        unsigned index, seed;
        float angle;
    };
    struct Source // an emitter at work
    {
        double since = -1; // below 0: it waits
        unsigned births = 0;
    };
    static Vec2 Path(const Particle &particle, float age);
    void Bear(std::size_t source);

    std::shared_ptr<const EffectData> data;
    std::vector<Source> sources;
    std::vector<Particle> living;
    double now = 0, last = 0;
    Vec2 place, before; // now, and at the step before
    unsigned seed;
    int skin = -1;
    bool held = false; // until the game plays it
};
