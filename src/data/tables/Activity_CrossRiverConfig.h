#pragma once
#include <vector>

// The rules of the river run: how many players survive each round.
struct Activity_CrossRiverConfig
{
    int id = 0;
    int GoldCnt = 0; // the pool
    // The least and the largest share of survivors, by the help that the player used in the level
    std::vector<float> UseZeroPropSurvivalRatio, UseOnePropSurvivalRatio, UsePluralPropSurvivalRatio;
    std::vector<float> RevivalSurvivalRatio;
    // In these rounds, if more than the minimum would survive, their number is drawn between the two thresholds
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
