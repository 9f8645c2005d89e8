#pragma once
#include "data/ports/LevelHosts.h"
#include "frame/ActivityType.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

enum class UISortingOrder;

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

// Which win streaks end if the player leaves the level.
enum class StreakLeavelType
{
    None = 0,
    StreakClimb = 1,
    StreakRank = 2,
    StreakClimbNRank = 3
};

// The player's win streaks, for analytics.
struct Streaks
{
    int climbLevel = 0;               // floor of the streak tower
    int winStreakCount = 0, rank = 0; // in the streak cup
};

// The player's place in the streak tower.
struct StreakClimbFloor
{
    int floor = 0;
    int skinType = 0; // of this season's tower
};

// The series of goods that counts in the running round of the model race.
struct RaceSeries
{
    int series = 0;
    float probability = 0; // that a main level deals this series first
};

// What the player's records, the levels and the shop ask of the activities. The defaults mean that no activity is running.
class ActivityAnswers
{
public:
    virtual ~ActivityAnswers() = default;

    // ---- after a win ----

    virtual bool CollectsGoods() const { return false; } // golden goods count
    virtual bool FillsStarChest() const { return false; }
    virtual bool FillsLevelChest() const { return false; }
    virtual int BattlePassProgress(int /*levelHard*/) const { return 0; } // keys that the level earns
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }    // tickets that the level earns
    virtual bool DungeonFillsBattlePass() const { return false; }
    virtual void UpdateDayOfWeekProgress() const {}  // after a won main level
    virtual void DownloadTeamShoppingData() const {} // after a win in any mode
    // True if something waits on the home screen, given these stars and levels that have not been booked there yet.
    virtual bool NeedReturnToMainMenu(int /*stars*/, int /*levels*/) const { return false; }

    // ---- streaks ----

    virtual std::optional<StreakClimbFloor> GetReachedFloor() const { return {}; } // none until the player has seen the tower
    virtual StreakLeavelType GetStreakLeaveType() const { return StreakLeavelType::None; }
    virtual bool FallsFromTower() const { return false; } // leaving now drops the player to the last checkpoint
    virtual Streaks GetStreaks() const { return {}; }
    virtual void FailPopWindow() const {}   // a level was given up; the tower may open its window
    virtual void StopTowerPoping() const {} // the pre-level window of the next try was closed instead

    // ---- around a level ----

    virtual bool HuntsTreasure() const { return false; } // wins earn hammers
    virtual int CrossRiverRound() const { return -1; }   // rounds that the player has survived; -1 while not taking part
    virtual int PigProgress() const { return 0; }        // coins in the piggy bank
    virtual bool PigCanBeBought() const { return false; }
    virtual std::optional<RaceSeries> GetRaceSeries() const { return {}; }      // none unless a round of the model race runs
    virtual void AddModeRaceProgress(const std::string & /*modeName*/) const {} // three of this good have vanished

    // ---- activities with levels of their own ----

    virtual DailyHost &Daily() const { return DefaultHost<DailyHost>(); }
    virtual DungeonHost &Dungeon() const { return DefaultHost<DungeonHost>(); }
    virtual InstanceHost &Instance() const { return DefaultHost<InstanceHost>(); }

    // ---- offers ----

    virtual std::vector<LevelOffer> GetLevelOffers() const { return {}; } // beside a lost level, in display order
    virtual std::vector<int> GetOfferedPurchases() const { return {}; }   // products that the resident box must not repeat
    // Both are empty while that activity does not show. A shop offer with purchaseId 0 is sold out.
    virtual std::optional<LevelOffer> GetShopOffer(ActivityType) const { return {}; }
    virtual std::optional<UISortingOrder> GetOfferScreen(ActivityType) const { return {}; }

private:
    template <class Host> static Host &DefaultHost()
    {
        static Host host;
        return host;
    }
};
