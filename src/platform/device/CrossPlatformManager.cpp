#include "platform/device/CrossPlatformManager.h"
#include "frame/CultureUtils.h"
#include "platform/analytics/AnalysisHelper.h"

static PlatformHelper *current = nullptr;

CrossPlatformManager::CrossPlatformManager(std::unique_ptr<PlatformHelper> helper) : helper(std::move(helper))
{
    current = this->helper.get();
}

CrossPlatformManager::~CrossPlatformManager()
{
    if(current == helper.get())
        current = nullptr;
}

PlatformHelper &CrossPlatformManager::Helper()
{
    static PlatformHelper nothing;
    return current ? *current : nothing;
}

std::string CrossPlatformManager::GetLanguageCode() const { return CultureUtils::ToUpper(helper->GetLanguageCode()); }

void CrossPlatformManager::TraceEventWithData(const std::string &event, const AnalysisProperties &data)
{
    AnalysisHelper::TraceEventWithData(event, data);
}

void CrossPlatformManager::ChangeUserProperties(const std::string &property, const AnalysisValue &value)
{
    AnalysisHelper::ChangeUserProperties(1, property, value);
}

void CrossPlatformManager::TraceAllChangeUserProperties() { AnalysisHelper::TraceAllChangeUserProperties(); }
