#pragma once

// The steps of the home screen's pop-up queue, in the order in which they run.
enum class PopupOrder
{
    ForcedUpdate,
    Announcement,
    ReturningPlayer,
    LevelCoins,
    DailyChallengeResult,
    CollectedGoods,

    Tallies,          // the progress of the activities and the chests that it has filled
    CrossRiverResult, // runs within Tallies: after the progress has landed, and before the chests open
    FirstWinReward,
    SignIn,
    PiggyBank,
    CoinFlight,
    CardPacks,
    CollectionUnlock,
    NoAdBundle,
    NoAdOrBreakIce,
    SurpriseGift,
    NewPlayerBundle,
    BattlePassEnd,
    BattlePass,
    LimitedGifts,
    Festival,
    Race,
    RaceChest,
    ModeRace,
    ModeRaceChest,
    EndlessTreasure,
    DailyChallengeTip,
    DayOfWeek,
    TeamTreasureRewards,
    TeamTip,
    TeamShopping,
    DungeonReward,
    DungeonPreview,
    StreakRank,
    StreakClimb,
    WatchAds,
    AdWelfare,
    PreroundBuff,
    TreasureHuntingFarewell,
    TreasureHunting,
    CrossRiver,
    Instance,
    Review,
    CardGuide,
};

// Offers of anything for money or a video. Only one opens each time that the player comes home; the others wait for the next time. The
// surprise gift is missing, because it answers what the player has just done in the store.
constexpr bool IsOffer(PopupOrder step)
{
    using enum PopupOrder;
    return step == PiggyBank || step == NoAdBundle || step == NoAdOrBreakIce || step == NewPlayerBundle || step == LimitedGifts ||
           step == Festival || step == EndlessTreasure || step == WatchAds || step == AdWelfare || step == PreroundBuff;
}

// Offers, and what begins or ends with the calendar. They wait for the next return home once enough windows have opened. What the player
// has earned does not wait.
constexpr bool CanWait(PopupOrder step)
{
    using enum PopupOrder;
    return IsOffer(step) || step == BattlePass || step == Race || step == ModeRace || step == DailyChallengeTip || step == DayOfWeek ||
           step == TeamTip || step == TeamShopping || step == DungeonReward || step == DungeonPreview || step == StreakRank ||
           step == StreakClimb || step == TreasureHuntingFarewell || step == TreasureHunting || step == CrossRiver || step == Instance ||
           step == Review || step == CardGuide;
}
