#pragma once
#include <vector>

// A season of the season pass.
struct Activity_BPMainInfo
{
    int id = 0;
    int GroupID = 0; // of its Activity_BPLvlInfo rows
    int SkinType = 0;
    int VipHpMax = 0;                 // lives with the premium pass
    std::vector<int> BattlePassValue; // keys for a won level, by its levelHard
    int MaxVaultCoins = 0;
    int AddCoinPerLevel = 0; // what the screens show for a vault step; it is worth GameConfig::AddCoinPerLevel

    static void Columns(auto &&column)
    {
        column("id", &Activity_BPMainInfo::id);
        column("GroupID", &Activity_BPMainInfo::GroupID);
        column("SkinType", &Activity_BPMainInfo::SkinType);
        column("VipHpMax", &Activity_BPMainInfo::VipHpMax);
        column("BattlePassValue", &Activity_BPMainInfo::BattlePassValue);
        column("MaxVaultCoins", &Activity_BPMainInfo::MaxVaultCoins);
        column("AddCoinPerLevel", &Activity_BPMainInfo::AddCoinPerLevel);
    }
};
