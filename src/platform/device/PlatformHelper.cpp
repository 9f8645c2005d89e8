/*
 * Gives the answers of a device without services and sends analytics events on to AnalysisHelper.
 * Each routine waits one frame and then reports a failure, an empty list or nothing at all.
 */
#include "platform/device/PlatformHelper.h"
#include "engine/base/Scheduler.h"
#include "platform/analytics/AnalysisHelper.h"

void PlatformHelper::TraceEventWithData(const std::string &event, const AnalysisProperties &data)
{
    AnalysisHelper::TraceEventWithData(event, data);
}

void PlatformHelper::ChangeUserProperties(const std::string &property, const AnalysisValue &value)
{
    AnalysisHelper::ChangeUserProperties(1, property, value);
}

void PlatformHelper::TraceAllChangeUserProperties() { AnalysisHelper::TraceAllChangeUserProperties(); }

Task<std::string> PlatformHelper::ShowRewarded(std::string, std::function<void()>)
{
    // The wait keeps the rule that a routine never ends within the call. The callback is not
    // called, and the returned text tells the caller why.
    co_await NextFrame();
    co_return "no ads here";
}

Task<> PlatformHelper::ShowInterstitial(std::string) { co_await NextFrame(); }

Task<std::vector<ProductDetail>> PlatformHelper::QueryProducts(std::vector<ProductDetail>)
{
    co_await NextFrame();
    co_return std::vector<ProductDetail>();
}

Task<PurchaseResult> PlatformHelper::Purchase(ProductDetail)
{
    co_await NextFrame();
    // A default result has ok set to false, so the caller gets no receipt to deliver.
    co_return PurchaseResult();
}

Task<bool> PlatformHelper::Consume(std::string)
{
    co_await NextFrame();
    co_return false;
}

Task<std::vector<PurchaseResult>> PlatformHelper::QueryUnconsumed()
{
    co_await NextFrame();
    co_return std::vector<PurchaseResult>();
}

Task<std::vector<std::string>> PlatformHelper::QueryOwned()
{
    co_await NextFrame();
    co_return std::vector<std::string>();
}

Task<PlatformHelper::LoginResult> PlatformHelper::Login(bool)
{
    co_await NextFrame();
    // The error comes first and the id second; a text in the error marks the login as failed.
    co_return LoginResult{"no social login here", ""};
}

Task<std::string> PlatformHelper::Logout()
{
    co_await NextFrame();
    co_return "no social login here";
}
