#pragma once

// The task of a weekday (0 is Sunday).
struct DayOfWeekInfo
{
    int id = 0;
    int dayOfWeekEnum = 0, type = 0, LevelNum = 0, CoinNum = 0;

    static void Columns(auto &&column)
    {
        column("id", &DayOfWeekInfo::id);
        column("dayOfWeekEnum", &DayOfWeekInfo::dayOfWeekEnum);
        column("type", &DayOfWeekInfo::type);
        column("LevelNum", &DayOfWeekInfo::LevelNum);
        column("CoinNum", &DayOfWeekInfo::CoinNum);
    }
};
