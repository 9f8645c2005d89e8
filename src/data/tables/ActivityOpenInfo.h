/*
 * Describes one calendar row as plain data: a row number, a date in three integers, and one text
 * cell per activity. Columns pairs each field with its column name and hands the pairs to a
 * visitor, so code that loads or prints a row needs no field list of its own. The cells stay
 * unparsed text here, and their reader has to split them into start and end.
 */
#pragma once
#include <string>

// The activities that run on one UTC day. Each cell holds its activity's whole period: "y,m,d,h/y,m,d,h". A kind of activity without a
// column is always open; a new column is filled by content/tables/generate/activity_calendar.py.
struct ActivityOpenInfo
{
    int id = 0;
    // The defaults form no real date, since there is no month 0 or day 0, so a row that was never
    // filled cannot match a calendar day.
    int year = 0, month = 0, day = 0;
    // A cell such as "2030,5,1,8/2030,5,3,8" starts on 1 May at hour 8 and ends on 3 May at hour
    // 8. The rows of those days repeat the same text, because each cell carries the whole period
    // and not just its own day.
    std::string ActivityTeamShopping;
    std::string Race;
    std::string ActivityModeRace;
    std::string ActivityInstance;
    std::string ActivityStreakClimb;
    std::string CrossRiver;
    std::string TreasureHunting;
    std::string EndlessTreasure;
    std::string NewTreasure;
    std::string BattlePass;
    std::string StreakRank;
    std::string ActivityDungeon;
    std::string StarChest;
    std::string LevelChect;
    std::string SignIn;
    std::string DailyChallenge;
    std::string ActivityCollect;
    std::string NewPlayerBundle;
    std::string LimitedGifts;
    std::string LittlePig;
    std::string NoAd;
    std::string NoAdBundle;
    std::string ActivityFestival;
    std::string ActivityWatchAds;
    std::string ActivitySurprise;
    std::string ActivityPreroundBuff;
    std::string ActivityBreakIce;
    std::string DayOfWeek;
    std::string ActivityTurnTable;

    // The visitor is called with pointers to int and to std::string members, so it must accept
    // both types. A new field also needs a line here, or the visitor never learns of it.
    static void Columns(auto &&column)
    {
        column("id", &ActivityOpenInfo::id);
        column("year", &ActivityOpenInfo::year);
        column("month", &ActivityOpenInfo::month);
        column("day", &ActivityOpenInfo::day);
        column("ActivityTeamShopping", &ActivityOpenInfo::ActivityTeamShopping);
        column("Race", &ActivityOpenInfo::Race);
        column("ActivityModeRace", &ActivityOpenInfo::ActivityModeRace);
        column("ActivityInstance", &ActivityOpenInfo::ActivityInstance);
        column("ActivityStreakClimb", &ActivityOpenInfo::ActivityStreakClimb);
        column("CrossRiver", &ActivityOpenInfo::CrossRiver);
        column("TreasureHunting", &ActivityOpenInfo::TreasureHunting);
        column("EndlessTreasure", &ActivityOpenInfo::EndlessTreasure);
        column("NewTreasure", &ActivityOpenInfo::NewTreasure);
        column("BattlePass", &ActivityOpenInfo::BattlePass);
        column("StreakRank", &ActivityOpenInfo::StreakRank);
        column("ActivityDungeon", &ActivityOpenInfo::ActivityDungeon);
        column("StarChest", &ActivityOpenInfo::StarChest);
        // The string and the member are independent: renaming the member leaves the column name as
        // it is.
        column("LevelChect", &ActivityOpenInfo::LevelChect);
        column("SignIn", &ActivityOpenInfo::SignIn);
        column("DailyChallenge", &ActivityOpenInfo::DailyChallenge);
        column("ActivityCollect", &ActivityOpenInfo::ActivityCollect);
        column("NewPlayerBundle", &ActivityOpenInfo::NewPlayerBundle);
        column("LimitedGifts", &ActivityOpenInfo::LimitedGifts);
        column("LittlePig", &ActivityOpenInfo::LittlePig);
        column("NoAd", &ActivityOpenInfo::NoAd);
        column("NoAdBundle", &ActivityOpenInfo::NoAdBundle);
        column("ActivityFestival", &ActivityOpenInfo::ActivityFestival);
        column("ActivityWatchAds", &ActivityOpenInfo::ActivityWatchAds);
        column("ActivitySurprise", &ActivityOpenInfo::ActivitySurprise);
        column("ActivityPreroundBuff", &ActivityOpenInfo::ActivityPreroundBuff);
        column("ActivityBreakIce", &ActivityOpenInfo::ActivityBreakIce);
        column("DayOfWeek", &ActivityOpenInfo::DayOfWeek);
        column("ActivityTurnTable", &ActivityOpenInfo::ActivityTurnTable);
    }
};
