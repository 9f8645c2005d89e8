#pragma once
#include "data/ports/LevelHosts.h"
#include "frame/ActivityType.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

enum class UISortingOrder;

// What an activity sells beside a lost level, or above all else in the shop.
struct LevelOffer
{
    enum class Kind // FailedBoxType
    {
        Pig = 0,
        NewPlayer = 1,
        Time = 2,
        Resident = 3
    } kind = Kind::Resident;
    std::string title; // in the player's language
    int purchaseId = 0;
    int discount = 0;         // percent
    int coins = 0;            // in the piggy bank
    std::int64_t endTime = 0; // 0: it stays
};

// Where the player stands with the wins in a row.
struct Streaks
{
    int climbLevel = 0;               // of the tower
    int winStreakCount = 0, rank = 0; // in the ranks
};

// Where the player stands in the tower of wins.
struct StreakClimbFloor
{
    int floor = 0;
    int skinType = 0; // of this season's tower
};

// What the player's records ask the activities. These answers are those of a game without any; the activities give their own.
class ActivityAnswers
{
public:
    virtual ~ActivityAnswers() = default;

    // What a won level adds to each
    virtual bool CollectsGoods() const { return false; } // its golden goods count
    virtual bool FillsStarChest() const { return false; }
    virtual bool FillsLevelChest() const { return false; }
    virtual int BattlePassProgress(int /*levelHard*/) const { return 0; }
    virtual int InstanceTickets(int /*levelHard*/) const { return 0; }
    virtual bool DungeonFillsBattlePass() const { return false; }

    // After a won level; nothing while there is no tower, or the player has not been shown it yet
    virtual std::optional<StreakClimbFloor> GetReachedFloor() const { return {}; }

    // What a level that is left takes along: 1 the climb of the tower, 2 the row of wins that counts for the ranks, 3 both
    virtual int GetStreakLeaveType() const { return 0; }
    virtual bool FallsFromTower() const { return false; } // to the last checkpoint
    virtual Streaks GetStreaks() const { return {}; }
    virtual void FailPopWindow() const {}   // a level was given up: the tower may wish to be seen
    virtual void StopTowerPoping() const {} // the window before the next try was closed instead

    // Around a level
    virtual bool HuntsTreasure() const { return false; }                        // so that double hammers count
    virtual int CrossRiverRound() const { return -1; }                          // stones of the river behind the player; -1: not crossing
    virtual int PigProgress() const { return 0; }                               // coins in the piggy bank
    virtual void AddModeRaceProgress(const std::string & /*modeName*/) const {} // three of this good have vanished
    virtual void DownloadTeamShoppingData() const {}                            // after every win

    // Those that have levels of their own
    virtual DailyHost &Daily() const { return Nobody<DailyHost>(); }
    virtual DungeonHost &Dungeon() const { return Nobody<DungeonHost>(); }
    virtual InstanceHost &Instance() const { return Nobody<InstanceHost>(); }

    // After a lost level, in the order in which they are shown; and what is sold elsewhere at the same time
    virtual std::vector<LevelOffer> GetLevelOffers() const { return {}; }
    virtual std::vector<int> GetOfferedPurchases() const { return {}; }

    // Nothing while that activity does not show: what it sells at the top of the shop (purchaseId 0: all is sold), and its window
    virtual std::optional<LevelOffer> GetShopOffer(ActivityType) const { return {}; }
    virtual std::optional<UISortingOrder> GetOfferScreen(ActivityType) const { return {}; }

    // Something waits on the home screen, with these stars and levels not yet counted there.
    virtual bool NeedReturnToMainMenu(int /*stars*/, int /*levels*/) const { return false; }
    virtual bool PigCanBeBought() const { return false; }

private:
    template <class Host> static Host &Nobody()
    {
        static Host host;
        return host;
    }
};
