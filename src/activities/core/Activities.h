#pragma once
#include "activities/core/Registry.h"

class InAppPurchaseInfo;

namespace Activities
{
// Adds the calendar, the collection and the registered activities to the player's data. Call it before the records are loaded.
void AddTo(DataManager &data, const ActivityRegistry::Filter &wanted = {});
void ConnectStore(InAppPurchaseInfo &store); // routes purchases to the sellers
}
