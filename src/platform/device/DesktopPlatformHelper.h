/*
 * Declares the helper for desktop builds, set up once through Options. Short answers are given
 * inline from those options, while services that take time return tasks that the caller awaits.
 * Code outside asks the Is...Loaded methods before it shows an ad.
 */
#pragma once
#include "platform/device/PlatformHelper.h"
#include "platform/device/Simulation.h"
#include <map>

// A desktop computer. Missing services are simulated, and analytics events are written to the player's folder instead of being sent.
class DesktopPlatformHelper final : public PlatformHelper
{
public:
    struct Options
    {
        std::string folder; // of the player's data
        std::string version{};
        std::string deviceId{}; // replaces the one stored in the folder
        std::string language = "EN", region = "US";
        int notch = 0;
        std::string feedbackAddress{}; // of mail
        Simulation simulation;
        SimulationPanel *panel = nullptr; // without one, every question is answered with yes
    };
    explicit DesktopPlatformHelper(Options options);
    ~DesktopPlatformHelper() override;

    std::string GetDeviceId() const override { return deviceId; }
    int GetNetworkState() const override { return 1; }
    std::string GetLanguageCode() const override { return options.language; }
    std::string GetRegionCode() const override { return options.region; }
    int GetNotchHeight() const override { return options.notch; }
    std::string GetAppVersion() const override { return options.version; }
    void NativeSaveOperate(const std::string &key, float value) override;
    void OpenFeedbackEmail() override;
    void OpenNativeUrl(const std::string &url) override;

    // Ask, yes and no all count as loaded, since the outcome is decided during the show. Only Fail
    // means that there is no ad.
    bool IsRewardedLoaded() override { return options.simulation.ads.answer != Simulation::Answer::Fail; }
    // Calls `earned` before the task ends, and not at all if the video is skipped. The text
    // returned is the reason of a failure, or empty.
    Task<std::string> ShowRewarded(std::string placement, std::function<void()> earned) override;
    // Both kinds of ad share the one setting, simulation.ads.
    bool IsInterstitialLoaded() override { return IsRewardedLoaded(); }
    Task<> ShowInterstitial(std::string placement) override;
    bool IsBannerLoaded() override { return options.simulation.banner; }
    void ShowBanner(bool visible) override;

    Task<std::vector<ProductDetail>> QueryProducts(std::vector<ProductDetail> products) override;
    // A result that is not ok may still have been paid for: its token is then filled and the
    // purchase waits in QueryUnconsumed.
    Task<PurchaseResult> Purchase(ProductDetail product) override;
    Task<bool> Consume(std::string token) override;
    Task<std::vector<PurchaseResult>> QueryUnconsumed() override;
    Task<std::vector<std::string>> QueryOwned() override;

    // A silent login shows no question and fails if the player has not logged in before.
    Task<LoginResult> Login(bool silent) override;
    Task<std::string> Logout() override;

    void Track(AnalysisPlatform service, int type, const std::string &name, const std::string &json, bool allowed) override;
    bool CanNotify() override { return true; }
    void Schedule(int id, const std::string &title, const std::string &text, long long inSeconds, int timeType,
                  long long repeatEvery) override;
    void Cancel(int id) override;

private:
    // Only declared here, which keeps JSON and file streams out of this header.
    struct Files;
    Task<int> Ask(Simulation::Service service, SimulationPanel::Question question);

    // Must stay before `files`, because members are initialized in this order and the constructor
    // passes options.folder to Files.
    Options options;
    std::string deviceId;
    std::unique_ptr<Files> files;
    // One running task for each reminder id. They end with the program, as nothing about them is
    // stored.
    std::map<int, Task<>> reminders;
};
