/*
 * Describes a row with the conditions and products of an offer, stored as K and V1 to V5 in the
 * order of Columns.
 */
#pragma once
#include <vector>

// Which personal offer a player gets after a lost level.
struct ResidentGiftInfo
{
    int id = 0;
    std::vector<int> inPurchaseRange;
    // The elements are long long, so a value such as 3000000000, which an int column refuses, can
    // be stored here.
    std::vector<long long> installationTime;
    std::vector<int> levelRange, inpurchaseId;
    int duration = 0;

    static void Columns(auto &&column)
    {
        column("id", &ResidentGiftInfo::id);
        column("inPurchaseRange", &ResidentGiftInfo::inPurchaseRange);
        column("installationTime", &ResidentGiftInfo::installationTime);
        column("levelRange", &ResidentGiftInfo::levelRange);
        column("inpurchaseId", &ResidentGiftInfo::inpurchaseId);
        column("duration", &ResidentGiftInfo::duration);
    }
};
