#pragma once
#include "engine/base/Text.h"
#include "frame/AnalysisValue.h"
#include "frame/GameEntry.h"
#include <string>

// What the lower layers need of the device. PlatformHelper adds the services for the higher ones. The defaults describe a desktop computer
// without any services.
class Device
{
public:
    virtual ~Device() = default;
    virtual std::string GetDeviceId() const { return ""; }
    std::string GetShownId() const { return ShownId(GetDeviceId()); }
    virtual std::string GetLanguageCode() const { return "EN"; } // two capital letters
    virtual std::string GetAppVersion() const { return ""; }
    virtual int GetNetworkState() const { return 1; } // 0: there is no network
    virtual int GetNotchHeight() const { return 0; }  // in pixels
    virtual void OpenFeedbackEmail() {}

    virtual void TraceEventWithData(const std::string & /*event*/, const AnalysisProperties & /*data*/) {}
    virtual void ChangeUserProperties(const std::string & /*property*/, const AnalysisValue & /*value*/) {} // queued
    virtual void TraceAllChangeUserProperties() {}
};
