#pragma once
#include "data/player/PlayerRecord.h"

// The player's country: the device's, unless the server has restored another.
class RegionData
{
public:
    std::string CurRegionCode; // "US"

    void SaveToLocal() const;
    void CheckRegionCode(); // asks the device when none is known
    std::string DataToString() const;
    void SyncToLocal(const std::string &serverString);

    bool IsInADRegion() const;
    static std::string GetRegionCode();                   // the device's region
    static std::vector<std::string> GetTrackAllRegion();  // empty if the table cannot be read
    static bool IsTracked(const std::string &regionCode); // true if all players of that region may be tracked

    static void Members(auto &&member) { member("CurRegionCode", &RegionData::CurRegionCode); }
};
