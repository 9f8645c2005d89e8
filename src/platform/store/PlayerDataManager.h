#pragma once
#include "frame/GameEntry.h"
#include "platform/store/InAppPurchaseInfo.h"

// Owns the object that grants purchased goods.
class PlayerDataManager
{
public:
    InAppPurchaseInfo inAppPurchaseInfo;
    void OnCrossDay() const; // only logs the new local day

private:
    GameEntry::Registered<PlayerDataManager> registered{*this};
};
