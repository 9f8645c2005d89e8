/*
 * Publishes the helper of the newest manager, and a plain PlatformHelper when there is none, so
 * callers always get a usable reference.
 */
#include "platform/device/CrossPlatformManager.h"

static PlatformHelper *current = nullptr;

CrossPlatformManager::CrossPlatformManager(std::unique_ptr<PlatformHelper> helper) : helper(std::move(helper))
{
    // Needs `this->`, because the parameter of the same name has been moved from.
    current = this->helper.get();
}

CrossPlatformManager::~CrossPlatformManager()
{
    // A newer manager may have taken over, and its helper must stay current.
    if(current == helper.get())
        current = nullptr;
}

PlatformHelper &CrossPlatformManager::Helper()
{
    static PlatformHelper nothing;
    return current ? *current : nothing;
}
