#pragma once
#include "engine/base/Task.h"
#include "frame/Device.h"
#include <functional>
#include <string>
#include <vector>

// The price of a product in the player's currency.
struct ProductDetail
{
    int goodsId = 0;
    std::string productId;
    std::string priceFormatted; // empty: unknown
    bool permanent = false;     // bought once, and restored on another device
};

// The result of a purchase. A receipt is consumed after its goods were granted; until then the store reports it again.
struct PurchaseResult
{
    bool ok = false;
    int code = 0; // the store's error code
    std::string productId, msg;
    std::string token; // the receipt; must never be logged
    std::string orderId;
};

enum class AnalysisPlatform
{
    SS = 0,
    AF = 1,
    FB = 2
};

// The device and its services, with one implementation for each platform. Operations that take time are routines, which never end within
// the call. This base class has no services: no ads, no store and no analytics.
class PlatformHelper : public Device
{
public:
    // Analytics events of the lower layers pass through AnalysisHelper, like all others.
    void TraceEventWithData(const std::string &event, const AnalysisProperties &data) final;
    void ChangeUserProperties(const std::string &property, const AnalysisValue &value) final;
    void TraceAllChangeUserProperties() final;

    virtual int GetDeviceLevel() const { return 2; } // 1: low quality
    virtual std::string GetRegionCode() const { return "US"; }
    virtual void NativeSaveOperate(const std::string & /*key*/, float /*value*/) {}
    virtual void Vibrate(double /*seconds*/, int /*repeat*/) {}
    virtual void OpenNativeUrl(const std::string & /*url*/) {}

    virtual bool IsRewardedLoaded() { return false; }
    virtual Task<std::string> ShowRewarded(std::string placement, std::function<void()> earned); // returns why it failed, or ""
    virtual bool IsInterstitialLoaded() { return false; }
    virtual Task<> ShowInterstitial(std::string placement);
    virtual bool IsBannerLoaded() { return false; }
    virtual void ShowBanner(bool /*visible*/) {}

    virtual Task<std::vector<ProductDetail>> QueryProducts(std::vector<ProductDetail> products);
    virtual Task<PurchaseResult> Purchase(ProductDetail product);
    virtual Task<bool> Consume(std::string token);
    virtual Task<std::vector<PurchaseResult>> QueryUnconsumed();
    virtual Task<std::vector<std::string>> QueryOwned(); // permanent products that the player owns

    struct LoginResult
    {
        std::string error, id; // error: empty if the login succeeded
    };
    virtual Task<LoginResult> Login(bool silent);
    virtual Task<std::string> Logout(); // returns an error, or an empty text

    virtual void SetCustomerUserId(const std::string & /*id*/) {} // the desktop keeps its events on the device and needs none
    virtual void Track(AnalysisPlatform /*service*/, int /*type*/, const std::string & /*name*/, const std::string & /*json*/,
                       bool /*allowed*/)
    {
    }
    virtual bool CanNotify() { return false; }
    // `timeType` selects the kind of alarm, where a device has several. `repeatEvery` is in seconds; 0: once.
    virtual void Schedule(int /*id*/, const std::string & /*title*/, const std::string & /*text*/, long long /*inSeconds*/,
                          int /*timeType*/, long long /*repeatEvery*/)
    {
    }
    virtual void Cancel(int /*id*/) {}
};
