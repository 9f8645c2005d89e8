/*
 * Produces repeatable random numbers from a 64-bit state; ranges and weighted choices draw on
 * Next, so the order of calls affects the results.
 */
#include "engine/base/Random.h"

void Random::Seed(std::uint64_t seed)
{
    state = seed * 6364136223846793005u + 1442695040888963407u;
    Next();
}

// PCG: small, fast, and without visible patterns.
std::uint32_t Random::Next()
{
    const std::uint64_t old = state;
    state = old * 6364136223846793005u + 1442695040888963407u;
    const std::uint32_t mixed = std::uint32_t(((old >> 18) ^ old) >> 27);
    const unsigned turn = unsigned(old >> 59);
    // Rotates right; the mask avoids an undefined shift by 32 when turn is 0.
    return mixed >> turn | mixed << (-turn & 31);
}

int Random::Range(int from, int below)
{
    if(below <= from)
        return from;
    const std::uint64_t span = std::uint64_t(std::int64_t(below) - from);
    // Scales without division: for 3 to 8, a draw of 2^31 gives 3 + 2 = 5.
    return int(from + std::int64_t(Next() * span >> 32));
}

float Random::Range(float from, float to) { return from + (to - from) * float(Next() >> 8) * (1.f / 16777216.f); }

int Random::Weighted(const std::vector<float> &weights)
{
    float sum = 0;
    for(const float weight : weights)
        sum += weight;
    float rest = Value() * sum;
    int last = -1;
    for(std::size_t i = 0; i < weights.size(); ++i)
    {
        if(weights[i] <= 0)
            continue;
        last = int(i);
        if((rest -= weights[i]) < 0)
            break;
    }
    // Stays -1 if no weight is positive.
    return last;
}
