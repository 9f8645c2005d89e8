#pragma once
#include <vector>

// The boxes of a month of the daily challenge.
struct DailyActivityReward
{
    int id = 0;
    int year = 0, month = 0;
    std::vector<int> RewardSetID;

    static void Columns(auto &&column)
    {
        column("id", &DailyActivityReward::id);
        column("year", &DailyActivityReward::year);
        column("month", &DailyActivityReward::month);
        column("RewardSetID", &DailyActivityReward::RewardSetID);
    }
};
