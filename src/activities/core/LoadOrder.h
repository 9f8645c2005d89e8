#pragma once

// The order in which activities load their records, and therefore the order in which events reach them.
enum class LoadOrder
{
    LevelChest,
    StarChest,
    LittlePig,
    Collect,
    NoAd,
    NoAdBundle,
    SignIn,
    NewPlayerBundle,
    DailyChallenge,
    DayOfWeek,
    EndlessTreasure,
    StreakClimb,
    Surprise,
    StreakRank,
    LimitedGifts,
    Festival,
    WatchAds,
    PreroundBuff,
    TreasureHunting,
    NewTreasure,
    BreakIce,
    CrossRiver,
    TurnTable,

    // Run by the server
    Race,
    BattlePass,
    Dungeon,
    ModeRace,
    TeamShopping,
    Instance,
};
