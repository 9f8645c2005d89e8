#pragma once
#include "engine/base/Geometry.h"
#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

// The stored form of the effects: written by the packer, read by the game. Lengths are in design units, y points up; angles are in degrees,
// 0 to the right and 90 up. content/effects/README.md explains each value.
struct Span // a value, or a range from which each particle takes a random one
{
    float from = 0, to = 0;
    float operator()(float random) const { return from + (to - from) * random; } // random: 0 to 1
};

struct EmitterData
{
    std::string name; // of the part, for Effect::Play
    std::vector<std::int32_t> sprites;
    std::vector<std::vector<Color>> colors; // each over life; sprites and colours are taken in turn
    std::int32_t count = 1;
    float delay = 0, time = 0, loop = 0;
    Span life, radius, angle, speed, drag, gravity, swirl, size, stretch, turn, spin, flip;
    Vec2 at, box, sway;
    std::vector<float> grow, alpha; // over the particle's life, as evenly spaced keys
    float add = 0;
    std::int32_t ghosts = 0; // how often it is drawn again at earlier ages, down to "ghostTime"
    float ghostTime = 0;
    bool follow = false;
    auto Fields()
    {
        return std::tie(name, sprites, colors, count, delay, time, loop, life, radius, angle, speed, drag, gravity, swirl, size, stretch,
                        turn, spin, flip, at, box, sway, grow, alpha, add, ghosts, ghostTime, follow);
    }
};

struct EffectData
{
    std::string name;
    float scale = 1; // Effect::scale starts with it
    float rate = 0;  // steps a second; 0: one in each frame
    bool hold = false, moves = false;
    std::vector<EmitterData> emitters;
    auto Fields() { return std::tie(name, scale, rate, hold, moves, emitters); }
};

struct EffectsData
{
    static constexpr std::uint32_t version = 2; // raise it with every change
    static constexpr int spriteSize = 128;      // pixels a side; they lie in the bundle as pictures "0", "1", ...
    std::vector<EffectData> effects;
    std::vector<std::string> sprites;
    auto Fields() { return std::tie(effects, sprites); }
};
