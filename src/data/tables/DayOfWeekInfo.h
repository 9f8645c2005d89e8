#pragma once

// The task of a weekday (0 is Sunday).
struct DayOfWeekInfo
{
    int id = 0;
    int dayOfWeekEnum = 0;
    int type = 0; // 0: no task, 1: wins in total, any other: wins in a row
    int LevelNum = 0, CoinNum = 0;

    static void Columns(auto &&column)
    {
        column("id", &DayOfWeekInfo::id);
        column("dayOfWeekEnum", &DayOfWeekInfo::dayOfWeekEnum);
        column("type", &DayOfWeekInfo::type);
        column("LevelNum", &DayOfWeekInfo::LevelNum);
        column("CoinNum", &DayOfWeekInfo::CoinNum);
    }
};
