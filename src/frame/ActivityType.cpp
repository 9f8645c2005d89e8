/*
 * Translates between activity numbers and their names by searching one table in both directions.
 * The table is checked during compilation, so a number given to two differently named activities
 * stops the build.
 */
#include "frame/ActivityType.h"
#include <utility>

using enum ActivityType;

// An activity missing here has no name and can't be found by one. The text is what gets compared,
// so its spelling must stay as it is, "LevelChect" included.
static constexpr std::pair<ActivityType, std::string_view> names[] = {
    {Null, "Null"},
    {StarChest, "StarChest"},
    {LevelChect, "LevelChect"},
    {LittlePig, "LittlePig"},
    {NoAd, "NoAd"},
    {NoAdBundle, "NoAdBundle"},
    {Race, "Race"},
    {SignIn, "SignIn"},
    {NewPlayerBundle, "NewPlayerBundle"},
    {LimitedGifts, "LimitedGifts"},
    {BattlePass, "BattlePass"},
    {DailyChallenge, "DailyChallenge"},
    {DayOfWeek, "DayOfWeek"},
    {EndlessTreasure, "EndlessTreasure"},
    {ActivityDungeon, "ActivityDungeon"},
    {ActivityModeRace, "ActivityModeRace"},
    {ActivityTeamShopping, "ActivityTeamShopping"},
    {ActivityStreakClimb, "ActivityStreakClimb"},
    {StreakRank, "StreakRank"},
    {ActivitySurprise, "ActivitySurprise"},
    {ActivityFestival, "ActivityFestival"},
    {ActivityWatchAds, "ActivityWatchAds"},
    {ActivityPreroundBuff, "ActivityPreroundBuff"},
    {TreasureHunting, "TreasureHunting"},
    {NewTreasure, "NewTreasure"},
    {CrossRiver, "CrossRiver"},
    {ActivityBreakIce, "ActivityBreakIce"},
    {ActivityInstance, "ActivityInstance"},
    {ActivityTurnTable, "ActivityTurnTable"},
    {ActivityCollect, "ActivityCollect"},
};

// Compares every entry with every other. Were NewTreasure also 25, ToName would return
// "TreasureHunting" for both. Only activities listed in the table are checked.
static constexpr bool HaveOwnNumbers()
{
    for(const auto &one : names)
        for(const auto &other : names)
            if(one.first == other.first && one.second != other.second)
                return false;
    return true;
}
static_assert(HaveOwnNumbers(), "two activities have the same number, perhaps after a merge");

// The numbers have gaps, so the table is searched and not indexed. A 6 from saved data, for
// example, matches no entry.
std::string_view ToName(ActivityType type)
{
    for(const auto &[one, name] : names)
        if(one == type)
            return name;
    return "";
}

// Upper and lower case matter. The name "Null" gives the activity Null, while an unknown name
// gives an empty result, and callers must tell the two apart.
std::optional<ActivityType> ToActivityType(std::string_view name)
{
    for(const auto &[type, one] : names)
        if(one == name)
            return type;
    return std::nullopt;
}
