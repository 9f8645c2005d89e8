#pragma once
#include <optional>
#include <string_view>

// The kinds of activities. Tables use these names and saved data uses these numbers, so neither may change.
enum class ActivityType
{
    Null = 0,
    StarChest = 1,
    LevelChect = 2,
    LittlePig = 3,
    NoAd = 4,
    NoAdBundle = 5,
    Race = 8,
    SignIn = 9,
    NewPlayerBundle = 10,
    LimitedGifts = 11,
    BattlePass = 12,
    DailyChallenge = 13,
    DayOfWeek = 14,
    EndlessTreasure = 15,
    ActivityDungeon = 16,
    ActivityModeRace = 17,
    ActivityTeamShopping = 18,
    ActivityStreakClimb = 19,
    StreakRank = 20,
    ActivitySurprise = 21,
    ActivityFestival = 22,
    ActivityWatchAds = 23,
    ActivityPreroundBuff = 24,
    TreasureHunting = 25,
    NewTreasure = 26,
    CrossRiver = 27,
    ActivityBreakIce = 28,
    ActivityInstance = 29,
    ActivityTurnTable = 30,
    ActivityCollect = 99
};

std::string_view ToName(ActivityType type); // the name used in tables; "" for an unknown value
std::optional<ActivityType> ToActivityType(std::string_view name);
