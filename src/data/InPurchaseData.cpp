/*
 * Saves what the player has bought and answers, from the money spent and the game mode, whether
 * interstitials may be shown.
 */
#include "data/InPurchaseData.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "frame/GameTypes.h"

void InPurchaseData::SaveToLocal() const { SaveJson(PlayerSettingEnum::InPurchaseData, *this); }

bool InPurchaseData::IsNoAdInter(GameMode mode) const
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    // A total of exactly the limit still returns true; the switches count only above it.
    if(InPurchaseMoneyCnt <= float(config.NoAdInPurchaseMoneyCnt))
        return true;
    switch(mode)
    {
    case GameMode::normal:
        return config.NoAdInterNormalSwitch;
    case GameMode::daily:
        return config.NoAdInterDailySwitch;
    default:
        return config.NoAdInterDungeonSwitch;
    }
}
