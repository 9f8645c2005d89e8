/*
 * Collects the adders that activities register at start-up and runs them in LoadOrder, since the
 * map sorts by that key.
 */
#include "activities/core/Registry.h"
#include <cassert>
#include <map>

static std::map<LoadOrder, ActivityRegistry::Adder> &Adders()
{
    // Created on first use, because static objects in other source files register here in no fixed
    // order.
    static std::map<LoadOrder, ActivityRegistry::Adder> adders;
    return adders;
}

void ActivityRegistry::Register(LoadOrder order, Adder adder)
{
    [[maybe_unused]] const bool isNew = Adders().emplace(order, adder).second;
    assert(isNew && "two activities share one LoadOrder");
}

void ActivityRegistry::AddAll(DataManager &data, const Filter &wanted)
{
    for(const auto &[order, add] : Adders())
        add(data, wanted);
}
