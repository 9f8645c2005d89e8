#pragma once
#include <string>
#include <vector>

// A named parameter of a rewarded-video placement.
struct RewardADConfig
{
    int id = 0;
    int ControllerID = 0; // -1: the default for all controllers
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
