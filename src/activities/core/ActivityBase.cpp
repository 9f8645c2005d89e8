/*
 * Keeps a shared list of the living activity objects: construction enters an object and
 * destruction removes it. Lookups by kind and the visibility test work on that list. The readiness
 * test remembers success, so later calls return without asking for the bundles again.
 */
#include "activities/core/ActivityBase.h"
#include "frame/AssetBundleManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include <algorithm>

ActivityBase::ActivityBase() { all.push_back(this); }
ActivityBase::~ActivityBase() { std::erase(all, this); }

// A bundle may still be downloading. One that is present but fails to load is given up after four tries.
bool ActivityBase::CheckAssetReady() const
{
    if(IsAssetReady)
        return true;
    const std::vector<ResBundleEnum> needed = NeedAssetList();
    if(needed.empty())
        return IsAssetReady = true;
    const auto arrived = [](ResBundleEnum bundle) { return GameEntry::Resource().HasBundle(bundle); };
    const auto loads = [](ResBundleEnum bundle) { return GameEntry::Resource().LoadAB(bundle) != nullptr; };
    if(loadAssetErrorCount > 3 || !std::all_of(needed.begin(), needed.end(), arrived))
        return false;
    // Loading stops at the first failure, so one call adds at most one failed try.
    IsAssetReady = std::all_of(needed.begin(), needed.end(), loads);
    if(IsAssetReady)
        GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
    else
        ++loadAssetErrorCount;
    return IsAssetReady;
}

ActivityBase *ActivityBase::Find(ActivityType type)
{
    // Searches from the back: if two activities report the same kind, the one constructed last is
    // found.
    const auto found = std::find_if(all.rbegin(), all.rend(), [type](const ActivityBase *one) { return one->GetActivityType() == type; });
    return found == all.rend() ? nullptr : *found;
}

bool ActivityBase::Shows(ActivityType type)
{
    const ActivityBase *activity = Find(type);
    return activity && activity->ActivityCanShow();
}
