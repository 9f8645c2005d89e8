#pragma once
#include "activities/core/Registry.h"

class InAppPurchaseInfo;

// Adds the calendar, the collection and the registered activities to the player's data.
class Activities final
{
public:
    explicit Activities(DataManager &data, const ActivityRegistry::Filter &wanted = {}); // before the records are loaded
    ~Activities();
    static void ConnectStore(InAppPurchaseInfo &store); // routes purchases to the sellers
};
