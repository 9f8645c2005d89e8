#pragma once
#include "data/player/PlayerRecord.h"

// The player's country, as the device says unless the server knows better.
class RegionData
{
public:
    std::string CurRegionCode; // "US"

    void SaveToLocal() const;
    void CheckRegionCode(); // asks the device when none is known
    std::string DataToString() const;
    void SyncToLocal(const std::string &serverString);

    bool IsInADRegion() const;
    static bool IsTracked(const std::string &regionCode); // all players there may be

    static void Members(auto &&member) { member("CurRegionCode", &RegionData::CurRegionCode); }
};
