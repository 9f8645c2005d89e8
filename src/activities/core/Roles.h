#pragma once
#include "activities/core/ActivityBase.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct InPurchaseConfig;
enum class InPurchaseType;
enum class UISortingOrder;

// Small interfaces through which levels and the shop reach an activity without knowing its class. An activity derives from the roles it
// plays, and others ask for the role:
//
//   win.starPigCount = ActivityBase::Ask<PiggyBankRole>().PigProgress();
//
// The defaults answer in a game without that activity. A role is asked at any time, also while its activity is closed or locked. DailyHost,
// DungeonHost and InstanceHost of LevelHosts.h are roles too.

// ---- roles that several activities play ----

// The boxes beside a lost level, in the order in which they are shown.
enum class FailedBoxType
{
    Pig = 0,
    NewPlayer = 1,
    Time = 2,
    Resident = 3
};

// What an activity sells beside a lost level, or in the shop's featured row.
struct LevelOffer
{
    FailedBoxType kind = FailedBoxType::Resident;
    std::string title; // in the player's language
    int purchaseId = 0;
    int discount = 0;         // percent
    int coins = 0;            // in the piggy bank
    std::int64_t endTime = 0; // 0: no time limit
};

// Sells products of the store.
class Seller
{
public:
    static const Seller *FindShowing(ActivityType type); // null while that activity does not show

    // The kind of product that this activity grants itself; none if it only advertises.
    virtual std::optional<InPurchaseType> GetPurchaseType() const { return {}; }
    // Grants a verified purchase of that kind, which may arrive after a restart or in a later period. Return false to have the product's
    // own reward set granted instead.
    virtual bool OnPurchased(const InPurchaseConfig &) { return false; }
    // A reward set that replaces that of any product with a surprise reward; 0 for none.
    virtual int GetSurpriseReward(const InPurchaseConfig &) { return 0; }
    // The offer that a product belongs to, for analytics; empty if it is not this activity's.
    virtual std::string GetOfferName(const InPurchaseConfig &) const { return {}; }

    virtual std::optional<LevelOffer> GetLevelOffer() const { return {}; }      // its box beside a lost level
    virtual std::vector<int> GetOfferedPurchases() const { return {}; }         // products to keep out of the resident box
    virtual std::optional<LevelOffer> GetShopOffer() const { return {}; }       // the shop's featured row; purchaseId 0 means sold out
    virtual std::optional<UISortingOrder> GetOfferScreen() const { return {}; } // shown after the player declines to buy lives
};

// ---- roles of one activity each ----

class PiggyBankRole
{
public:
    virtual int PigProgress() const { return 0; }    // coins in the piggy bank
    virtual int PiggyBankCoins() const { return 0; } // what a purchase grants now
};

// The player's place in the streak tower.
struct StreakClimbFloor
{
    int floor = 0;
    int skinType = 0; // of this season's tower
};

class StreakTowerRole
{
public:
    virtual std::optional<StreakClimbFloor> GetReachedFloor() const { return {}; } // none until the player has seen the tower
    virtual bool LosesClimbOnLeaving() const { return false; }                     // the win streak ends if the player leaves the level
    virtual bool FallsFromTower() const { return false; }                          // leaving now drops the player to the last checkpoint
    virtual int GetClimbLevel() const { return 0; }
    virtual void FailPopWindow() {}   // a level was given up; the tower may open its window
    virtual void StopTowerPoping() {} // the pre-level window of the next try was closed instead
};

class StreakRankRole
{
public:
    virtual bool LosesStreakOnLeaving() const { return false; }
    virtual int GetWinStreakCount() const { return 0; }
    virtual int GetStreakRank() const { return 0; }
};

class CrossRiverRole
{
public:
    virtual int CrossRiverRound() const { return -1; } // rounds that the player has survived; -1 while not taking part
};

// The series of goods that counts in the running round of the model race.
struct RaceSeries
{
    int series = 0;
    float probability = 0; // that a main level deals this series first
};

class ModeRaceRole
{
public:
    virtual std::optional<RaceSeries> GetRaceSeries() const { return {}; } // none unless a round runs
    virtual void AddModeRaceProgress(const std::string & /*modeName*/) {}  // three of this good have vanished
};

class TeamShoppingRole
{
public:
    virtual void DownloadTeamShoppingData() {} // after a win in any mode
};
