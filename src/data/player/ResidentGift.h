#pragma once
#include <cstdint>
#include <vector>

class Random;

// The personal offer after a lost level: by what the player has spent, since when they play and how far they are. One stays for its time,
// then another one is drawn.
struct ResidentGift
{
    int purchaseId = 0; // 0: there is none
    std::int64_t endTime = 0;

    static ResidentGift Get(Random &random, const std::vector<int> &offeredElsewhere);
    static void Bought(); // none until the next level
};
