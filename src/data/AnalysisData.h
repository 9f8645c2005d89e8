#pragma once
#include "data/PlayerRecord.h"
#include <cstdint>
#include <string>
#include <vector>

// Since when, from where and how regularly the player plays.
class AnalysisData
{
public:
    std::string Campaign;        // that brought the player
    std::int64_t CreateTime = 0; // of the account, when the server has told
    std::int64_t RegisterTs = 0; // of the first start
    int LastLoginDayRecord = 0;  // days since the player was here before; 0: today
    int LastLoginDay = 0;        // number of that day
    std::vector<int> WeekLoginInfo;

    void SaveToLocal() const;
    void OnClientLunch(); // the game was started

    std::int64_t GetCreateTime() const { return CreateTime ? CreateTime : RegisterTs; }
    const std::vector<int> &GetWeekLoginInfo(); // numbers of the days with play among the last seven, today included

    static void Members(auto &&member)
    {
        member("Campaign", &AnalysisData::Campaign);
        member("CreateTime", &AnalysisData::CreateTime);
        member("RegisterTs", &AnalysisData::RegisterTs);
        member("LastLoginDayRecord", &AnalysisData::LastLoginDayRecord);
        member("LastLoginDay", &AnalysisData::LastLoginDay);
        member("WeekLoginInfo", &AnalysisData::WeekLoginInfo);
    }

private:
    void CheckDay();
};
