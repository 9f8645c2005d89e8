#pragma once
#include "data/ports/ActivityAnswers.h"

struct InPurchaseConfig;
enum class InPurchaseType;

// Small interfaces through which levels, the shop and the player's records reach an activity without knowing its class. An activity derives
// from the roles it plays, and Activities forwards each question of ActivityAnswers to it. A role is asked at any time, also while its
// activity is closed or locked. DailyHost, DungeonHost and InstanceHost of LevelHosts.h are roles too.

// ---- roles that several activities play ----

// Can replace the "Next" button after a win by a return to the home screen.
class NeedsHomeScreen
{
public:
    // `stars` and `levels` have been won and not yet booked at home.
    virtual bool NeedReturnToMainMenu(int stars, int levels) const = 0;
};

// Sells products of the store.
class Seller
{
public:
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

// Is told when an interstitial ad has closed.
class InterstitialListener
{
public:
    virtual void OnInterstitialAdHidden() = 0;
};

// ---- roles of one activity each; ActivityAnswers explains the questions ----

class PiggyBankRole
{
public:
    virtual int PigProgress() const = 0;
    virtual bool PigCanBeBought() const = 0;
    virtual int PiggyBankCoins() const = 0; // what a purchase grants now
};

class BattlePassRole
{
public:
    virtual int BattlePassProgress(int levelHard) const = 0;
    virtual bool DungeonFillsBattlePass() const = 0;
};

class InstanceTicketRole
{
public:
    virtual int InstanceTickets(int levelHard) const = 0;
};

class StreakTowerRole
{
public:
    virtual std::optional<StreakClimbFloor> GetReachedFloor() const = 0;
    virtual bool LosesClimbOnLeaving() const = 0; // StreakLeavelType::StreakClimb
    virtual bool FallsFromTower() const = 0;
    virtual int GetClimbLevel() const = 0;
    virtual void FailPopWindow() = 0;
    virtual void StopTowerPoping() = 0;
};

class StreakRankRole
{
public:
    virtual bool LosesStreakOnLeaving() const = 0; // StreakLeavelType::StreakRank
    virtual int GetWinStreakCount() const = 0;
    virtual int GetStreakRank() const = 0;
};

class TreasureHuntRole
{
public:
    virtual bool HuntsTreasure() const = 0;
};

class CrossRiverRole
{
public:
    virtual int CrossRiverRound() const = 0;
};

class ModeRaceRole
{
public:
    virtual std::optional<RaceSeries> GetRaceSeries() const = 0;
    virtual void AddModeRaceProgress(const std::string &modeName) = 0;
};

class TeamShoppingRole
{
public:
    virtual void DownloadTeamShoppingData() = 0;
};

class DayOfWeekRole
{
public:
    virtual void UpdatePlayerProgress(int count) = 0; // called only while the activity shows
};
