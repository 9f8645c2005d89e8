#pragma once
#include <vector>

// The rules of the river crossing: how many players survive each round.
struct Activity_CrossRiverConfig
{
    int id = 0;
    int GoldCnt = 0;
    std::vector<float> UseZeroPropSurvivalRatio, UseOnePropSurvivalRatio, UsePluralPropSurvivalRatio;
    std::vector<float> RevivalSurvivalRatio;
    std::vector<int> RoundIndex, RoundSurvivalMinThreshold, RoundSurvivalMaxThreshold;

    static void Columns(auto &&column)
    {
        column("id", &Activity_CrossRiverConfig::id);
        column("GoldCnt", &Activity_CrossRiverConfig::GoldCnt);
        column("UseZeroPropSurvivalRatio", &Activity_CrossRiverConfig::UseZeroPropSurvivalRatio);
        column("UseOnePropSurvivalRatio", &Activity_CrossRiverConfig::UseOnePropSurvivalRatio);
        column("UsePluralPropSurvivalRatio", &Activity_CrossRiverConfig::UsePluralPropSurvivalRatio);
        column("RevivalSurvivalRatio", &Activity_CrossRiverConfig::RevivalSurvivalRatio);
        column("RoundIndex", &Activity_CrossRiverConfig::RoundIndex);
        column("RoundSurvivalMinThreshold", &Activity_CrossRiverConfig::RoundSurvivalMinThreshold);
        column("RoundSurvivalMaxThreshold", &Activity_CrossRiverConfig::RoundSurvivalMaxThreshold);
    }
};
