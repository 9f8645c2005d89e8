#pragma once
#include <cstdint>
#include <utility>
#include <vector>

// Random numbers that a test can repeat: the same seed gives the same game on every computer.
class Random
{
public:
    explicit Random(std::uint64_t seed = 1) { Seed(seed); }
    void Seed(std::uint64_t seed);
    std::uint32_t Next();

    int Range(int from, int below); // from, from + 1, ... below - 1; from when there is nothing between
    float Range(float from, float to);
    float Value() { return Range(0.f, 1.f); }
    bool Chance(float probability) { return Value() < probability; }
    int Weighted(const std::vector<float> &weights); // an index; -1 when all weights are 0

    template <class T> T &Pick(std::vector<T> &list) { return list[Range(0, int(list.size()))]; }
    template <class T> const T &Pick(const std::vector<T> &list) { return list[Range(0, int(list.size()))]; }
    template <class T> void Shuffle(std::vector<T> &list)
    {
        for(int i = int(list.size()) - 1; i > 0; --i)
            std::swap(list[i], list[Range(0, i + 1)]);
    }

private:
    std::uint64_t state = 0;
};
