#pragma once
#include <string>

struct ADGroup;

// Which variants of the tables the player plays with: the row of ADGroup that fits the player names them, test group by test group.
// Every start begins with the base tables.
class TableVariants
{
public:
    // The first row of the player's campaign whose conditions all hold, else row 1; then the tables that come with it.
    void CheckCampaignExisted();
    bool CanChangeType(const ADGroup &group) const;
    void HandleLevelType();

    int GetActivityUnlockInfoIndex() const;

    // In force now; 1 is the base table. For developers and analytics.
    int LevelType = 1, RewardType = 1, ConfigType = 1, InpurType = 1, AdaptDiffType = 1;

private:
    const ADGroup *Group() const; // null: no variants
};
