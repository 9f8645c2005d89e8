#pragma once
#include <string>

// A country, and whether all its players may be tracked.
struct CountryRegionInfo
{
    int id = 0;
    std::string RegionISOCode, Name;
    int TrackAll = 0;

    static void Columns(auto &&column)
    {
        column("id", &CountryRegionInfo::id);
        column("RegionISOCode", &CountryRegionInfo::RegionISOCode);
        column("Name", &CountryRegionInfo::Name);
        column("TrackAll", &CountryRegionInfo::TrackAll);
    }
};
