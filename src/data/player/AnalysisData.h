#pragma once
#include "data/player/PlayerRecord.h"
#include <cstdint>
#include <string>
#include <vector>

// The player's history for analytics and targeting: origin, account age, login days and usage counters.
class AnalysisData
{
public:
    std::string Campaign;        // the install campaign
    std::int64_t CreateTime = 0; // account creation time from the server; 0 if unknown
    std::int64_t RegisterTs = 0; // time of the first launch
    int LastLoginDayRecord = 0;  // days since the previous login; 0: the same day
    int LastLoginDay = 0;        // day number of the last login
    std::vector<int> WeekLoginInfo;
    bool ReturnPlayer = false; // returned after a long absence; a reward is pending
    std::string use_free;      // the free revive of this level

    // Uses of props and of the club
    int TotalHint = 0, TotalWithdraw = 0, TotalFrozen = 0, TotalMess = 0, Total_onemore = 0, Total_onemore1 = 0, TotalMessage = 0,
        TotalHelps = 0;
    int TotalDungeons = 0, DungeonLevels = 0, TotalDungeonLevels = 0; // opened; levels won in the last one; levels won in all

    // Purchase statistics from the server
    float Inapp_Last_One_Max = 0; // the most expensive purchase
    std::int64_t LastPurchase = 0;

    void SaveToLocal() const;
    void OnClientLunch(); // call once per launch

    std::int64_t GetCreateTime() const { return CreateTime ? CreateTime : RegisterTs; }
    const std::vector<int> &GetWeekLoginInfo(); // login days among the last seven, including today

    int GetDuring_Time() const; // whole days since the last purchase
    void GetServerInAppInfo();

    void SaveTotalHint() { Count(TotalHint); }
    void SaveTotalWithdraw() { Count(TotalWithdraw); }
    void SaveTotalFrozen() { Count(TotalFrozen); }
    void SaveTotalMess() { Count(TotalMess); }
    void SaveTotalOnemore() { Count(Total_onemore); }
    void SaveTotalOnemore1() { Count(Total_onemore1); }
    void SaveTotalMessage() { Count(TotalMessage); }
    void SaveTotalHelps() { Count(TotalHelps); }
    void SaveTotalDungeonOpenNum();
    void SaveTotalDungeonPassedLevelNum();

    std::string DataToString() const;
    void SyncToLocal(const std::string &text);

    void ClampValues();
    static void Members(auto &&member)
    {
        member("Campaign", &AnalysisData::Campaign);
        member("CreateTime", &AnalysisData::CreateTime);
        member("RegisterTs", &AnalysisData::RegisterTs);
        member("LastLoginDayRecord", &AnalysisData::LastLoginDayRecord);
        member("LastLoginDay", &AnalysisData::LastLoginDay);
        member("WeekLoginInfo", &AnalysisData::WeekLoginInfo);
        member("ReturnPlayer", &AnalysisData::ReturnPlayer);
        member("use_free", &AnalysisData::use_free);
        member("TotalHint", &AnalysisData::TotalHint);
        member("TotalWithdraw", &AnalysisData::TotalWithdraw);
        member("TotalFrozen", &AnalysisData::TotalFrozen);
        member("TotalMess", &AnalysisData::TotalMess);
        member("Total_onemore", &AnalysisData::Total_onemore);
        member("Total_onemore1", &AnalysisData::Total_onemore1);
        member("TotalMessage", &AnalysisData::TotalMessage);
        member("TotalHelps", &AnalysisData::TotalHelps);
        member("TotalDungeons", &AnalysisData::TotalDungeons);
        member("DungeonLevels", &AnalysisData::DungeonLevels);
        member("TotalDungeonLevels", &AnalysisData::TotalDungeonLevels);
        member("Inapp_Last_One_Max", &AnalysisData::Inapp_Last_One_Max);
        member("LastPurchase", &AnalysisData::LastPurchase);
    }

private:
    void CheckDay();
    void Count(int &counter);
};
