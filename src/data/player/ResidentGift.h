#pragma once
#include <cstdint>
#include <vector>

class Random;

// The personal offer after a lost level, chosen by money spent, account age and level. When it expires, another one is drawn.
struct ResidentGift
{
    int purchaseId = 0; // 0: there is none
    std::int64_t endTime = 0;

    static ResidentGift Get(Random &random, const std::vector<int> &offeredElsewhere);
    static void Bought(); // hides the offer until the next level
};
