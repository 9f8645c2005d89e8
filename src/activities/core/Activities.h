#pragma once
#include "activities/core/Registry.h"
#include "data/ports/ActivityAnswers.h"

class InAppPurchaseInfo;

// Adds the calendar, the collection and the registered activities to the player's data, and answers the lower layers' questions by asking
// the activities that play the matching role (Roles.h).
class Activities final : public ActivityAnswers
{
public:
    explicit Activities(DataManager &data, const ActivityRegistry::Filter &wanted = {}); // before the records are loaded
    ~Activities() override;
    static void ConnectStore(InAppPurchaseInfo &store); // routes purchases to the sellers

    bool CollectsGoods() const override;
    bool FillsStarChest() const override;
    bool FillsLevelChest() const override;
    int BattlePassProgress(int levelHard) const override;
    int InstanceTickets(int levelHard) const override;
    bool DungeonFillsBattlePass() const override;
    void UpdateDayOfWeekProgress() const override;
    void DownloadTeamShoppingData() const override;
    bool NeedReturnToMainMenu(int stars, int levels) const override;

    std::optional<StreakClimbFloor> GetReachedFloor() const override;
    StreakLeavelType GetStreakLeaveType() const override;
    bool FallsFromTower() const override;
    Streaks GetStreaks() const override;
    void FailPopWindow() const override;
    void StopTowerPoping() const override;

    bool HuntsTreasure() const override;
    int CrossRiverRound() const override;
    int PigProgress() const override;
    bool PigCanBeBought() const override;
    std::optional<RaceSeries> GetRaceSeries() const override;
    void AddModeRaceProgress(const std::string &modeName) const override;

    DailyHost &Daily() const override;
    DungeonHost &Dungeon() const override;
    InstanceHost &Instance() const override;

    std::vector<LevelOffer> GetLevelOffers() const override;
    std::vector<int> GetOfferedPurchases() const override;
    std::optional<LevelOffer> GetShopOffer(ActivityType type) const override;
    std::optional<UISortingOrder> GetOfferScreen(ActivityType type) const override;

private:
    const DataManager &data;
};
