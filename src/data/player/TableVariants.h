#pragma once
#include <string>

struct ADGroup;

// Selects the table variants for the player from the matching ADGroup row and the player's test groups. Every run starts with the base
// tables.
class TableVariants
{
public:
    // Selects the first matching row of the player's campaign, or row 1, and applies its variants.
    void CheckCampaignExisted();
    bool CanChangeType(const ADGroup &group) const;
    void HandleLevelType();

    int GetActivityUnlockInfoIndex() const;

    // The variants in use; 1 is the base table. For developers and analytics.
    int LevelType = 1, RewardType = 1, ConfigType = 1, InpurType = 1, AdaptDiffType = 1;

private:
    const ADGroup *Group() const; // null: no variants
};
