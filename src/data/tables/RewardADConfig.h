#pragma once
#include <string>
#include <vector>

// A named number for the places with rewarded videos.
struct RewardADConfig
{
    int id = 0;
    int ControllerID = 0; // -1: for all that say nothing else
    std::string FieldName;
    int Data = 0;
    std::vector<int> DataArray;

    static void Columns(auto &&column)
    {
        column("id", &RewardADConfig::id);
        column("ControllerID", &RewardADConfig::ControllerID);
        column("FieldName", &RewardADConfig::FieldName);
        column("Data", &RewardADConfig::Data);
        column("DataArray", &RewardADConfig::DataArray);
    }
};
