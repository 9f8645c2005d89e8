#pragma once
#include "activities/core/Registry.h"
#include "data/ports/ActivityAnswers.h"

class InAppPurchaseInfo;

// Adds the calendar, the collection and the registered activities to the player's data, and answers the questions of the player's records
// by asking the activities that play the matching role (Roles.h).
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
    bool PigCanBeBought() const override;
    bool NeedReturnToMainMenu(int stars, int levels) const override;

private:
    const DataManager &data;
};
