#pragma once
#include "platform/device/PlatformHelper.h"
#include <memory>

// Holds the bridge to the device while a game runs. A game without one, as most tests are, gets a device that has nothing.
class CrossPlatformManager
{
public:
    explicit CrossPlatformManager(std::unique_ptr<PlatformHelper> helper);
    ~CrossPlatformManager();
    CrossPlatformManager(const CrossPlatformManager &) = delete;

    static PlatformHelper &Helper();

private:
    std::unique_ptr<PlatformHelper> helper;
};
