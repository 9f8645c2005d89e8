#pragma once
#include "frame/Device.h"
#include "platform/device/PlatformHelper.h"
#include <memory>

// Holds the platform's helper while a game runs, and answers the lower layers' questions about the device from it. Without one, as in most
// tests, the device has no services.
class CrossPlatformManager final : public Device
{
public:
    explicit CrossPlatformManager(std::unique_ptr<PlatformHelper> helper);
    ~CrossPlatformManager() override;
    CrossPlatformManager(const CrossPlatformManager &) = delete;

    static PlatformHelper &Helper();

private:
    std::string GetDeviceId() const override { return helper->GetDeviceId(); }
    std::string GetLanguageCode() const override;
    std::string GetAppVersion() const override { return helper->GetAppVersion(); }
    int GetNetworkState() const override { return helper->GetNetworkState(); }
    int GetNotchHeight() const override { return helper->GetNotchHeight(); }
    void OpenFeedbackEmail() override { helper->OpenFeedbackEmail(); }
    void TraceEventWithData(const std::string &event, const AnalysisProperties &data) override;
    void ChangeUserProperties(const std::string &property, const AnalysisValue &value) override;
    void TraceAllChangeUserProperties() override;

    std::unique_ptr<PlatformHelper> helper;
};
