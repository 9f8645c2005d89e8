#pragma once
#include "platform/device/PlatformHelper.h"
#include <memory>

// Holds the platform bridge while a game runs. Without one, as in most tests, the device has no services.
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
