/*
 * Lets lower layers reach the device and analytics through the Device interface, without depending
 * on the platform code. It has no state: questions go through PlatformUtilityManager to the
 * current helper, and events go to AnalysisHelper with its default type and region.
 */
#pragma once
#include "frame/Device.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/device/PlatformUtilityManager.h"

// Answers the lower layers' questions about the device from the platform bridge.
struct BridgedDevice final : Device
{
    std::string GetDeviceId() const override { return PlatformUtilityManager::GetDeviceId(); }
    std::string GetLanguageCode() const override { return PlatformUtilityManager::GetLanguageCode(); }
    std::string GetAppVersion() const override { return PlatformUtilityManager::GetAppVersion(); }
    int GetNetworkState() const override { return PlatformUtilityManager::GetNetworkState(); }
    int GetNotchHeight() const override { return PlatformUtilityManager::GetNotchHeight(); }
    void OpenFeedbackEmail() override { PlatformUtilityManager::OpenFeedbackEmail(); }
    void TraceEventWithData(const std::string &event, const AnalysisProperties &data) override
    {
        AnalysisHelper::TraceEventWithData(event, data);
    }
    void ChangeUserProperties(const std::string &property, const AnalysisValue &value) override
    {
        // Type 1 is sent as "user_set", so later values overwrite earlier ones. The change waits
        // in AnalysisHelper until TraceAllChangeUserProperties is called.
        AnalysisHelper::ChangeUserProperties(1, property, value);
    }
    void TraceAllChangeUserProperties() override { AnalysisHelper::TraceAllChangeUserProperties(); }
};
