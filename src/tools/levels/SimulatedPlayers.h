#pragma once
#include <array>

class Level;
class Random;
struct Block;

enum class Foresight
{
    None,
    Number, // prefers goods that free others
    Kinds   // also looks which others
};

// How somebody plays. All of them finish triples first, and never use props.
struct PlayerModel
{
    const char *name;
    float notices; // share of the visible goods that one look takes in
    float slips;   // share of taps that hit any good
    float secondsPerTap;
    Foresight foresight; // of what stands behind the front goods
};

inline constexpr std::array<PlayerModel, 3> playerModels{{
    {"careless", 0.65f, 0.03f, 2, Foresight::None},
    {"average", 0.85f, 0.02f, 1.3f, Foresight::Number},
    {"careful", 0.97f, 0.005f, 0.9f, Foresight::Kinds},
}};
inline constexpr const PlayerModel &carelessPlayer = playerModels[0], &averagePlayer = playerModels[1], &carefulPlayer = playerModels[2];

// The good that such a player taps next; null if it is better to wait for the belt, or if no good can be taken.
Block *ChooseTap(const PlayerModel &player, const Level &level, Random &random);
Block *TapWithCare(const Level &level, Random &random); // the careful player without slips
