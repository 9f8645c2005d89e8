#pragma once
#include "platform/device/PlatformHelper.h"
#include <memory>

// Holds the device while a game runs. Without one, as in most tests, there are no services.
class CrossPlatformManager
{
public:
    explicit CrossPlatformManager(std::unique_ptr<PlatformHelper> helper);
    ~CrossPlatformManager();

    static PlatformHelper &Helper();

private:
    std::unique_ptr<PlatformHelper> helper;
    GameEntry::Registered<Device> registered{*helper};
};
