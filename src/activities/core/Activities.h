#pragma once
#include "data/ports/ActivityAnswers.h"

class ActivityCollect;
class ActivityLevelChest;
class ActivityStarChest;
class CollectionData;
class DataManager;

// All that goes on around the levels: makes the activities and the collection parts of the player's data, and answers the records for them.
class Activities final : public ActivityAnswers
{
public:
    explicit Activities(DataManager &data); // before its records are loaded

    bool CollectsGoods() const override;
    bool FillsStarChest() const override;
    bool FillsLevelChest() const override;
    bool NeedReturnToMainMenu(int stars, int levels) const override;

private:
    const DataManager &data;
    ActivityLevelChest &levelChest;
    ActivityStarChest &starChest;
    ActivityCollect &collect;
};
