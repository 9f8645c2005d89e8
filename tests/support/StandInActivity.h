#pragma once
#include "activities/core/Roles.h"

// An activity that exists only in a test, and never shows. Derive it from the roles that the test needs:
//
//   struct River : StandInActivity, CrossRiverRole
//   {
//       int CrossRiverRound() const override { return 2; }
//   } river;
struct StandInActivity : ActivityBase
{
    void Load() override {}
    ActivityType GetActivityType() const override { return ActivityType::ActivitySurprise; } // it needs no button
    bool ActivityCanShow() const override { return false; }
    bool ActivityCanOpen() const override { return false; }
    ActivityFace Face() const override { return {}; }
};

// Sells in the shop, or to a player who declines to buy lives.
struct StandInSeller : StandInActivity, Seller
{
    explicit StandInSeller(ActivityType type, std::optional<UISortingOrder> screen = {}) : type(type), screen(screen) {}
    ActivityType GetActivityType() const override { return type; }
    bool ActivityCanShow() const override { return shopOffer || screen; }
    std::optional<LevelOffer> GetShopOffer() const override { return shopOffer; }
    std::optional<UISortingOrder> GetOfferScreen() const override { return screen; }

    const ActivityType type;
    std::optional<LevelOffer> shopOffer;
    std::optional<UISortingOrder> screen;
};
