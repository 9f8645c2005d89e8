/*
 * Plays the part of a phone's services on a desktop. Ads, purchases and logins are answered by the
 * simulation settings or, if these say Ask and there is a panel, by the person at the screen; most
 * of them pass through Ask, which yields the index of a button. What must outlast a run lies in
 * JSON files in the player's folder: device.json for the id and single values, store.json for
 * purchases. Changes read the whole file, alter it and write it back, with no co_await between
 * reading and writing.
 */
#include "platform/device/DesktopPlatformHelper.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "net/protocol/ServerKey.h"
#include <SDL.h>
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

using nlohmann::json;
using Answer = Simulation::Answer;

static constexpr double rewardedSeconds = 5, interstitialSeconds = 3, productsAfter = 1;
// 5 << 20 is 5,242,880 bytes, or 5 MiB.
static constexpr std::uintmax_t longestLog = 5 << 20;

// Returns "" if the member is missing or not a text.
static std::string TextOf(const json &object, const char *name)
{
    const auto member = object.find(name);
    return member != object.end() && member->is_string() ? member->get<std::string>() : "";
}

// Values that the device stores outside the game's records.
struct DesktopPlatformHelper::Files
{
    explicit Files(std::string folder) : folder(std::move(folder)) {}

    // Always returns an object. A file that is absent, is not valid JSON or holds something else
    // counts as empty; the `false` makes the parser return a discarded value instead of throwing.
    json Read(const char *name) const
    {
        Bytes bytes;
        json value = ReadFile(folder + "/" + name, bytes) ? json::parse(bytes, nullptr, false) : json::object();
        return value.is_object() ? value : json::object();
    }
    // Both lists are arrays afterwards, even in a new store, so callers can append and loop
    // without checks.
    json ReadStore() const
    {
        json store = Read("store.json");
        for(const char *list : {"unconsumed", "owned"})
            if(!store[list].is_array())
                store[list] = json::array();
        return store;
    }
    // A failure is only logged, so the caller goes on as if the value were stored.
    void Write(const char *name, const json &value) const
    {
        const std::string text = value.dump(1);
        if(!WriteFile(folder + "/" + name, text.data(), text.size()))
            Log::Error("{0}/{1} cannot be written", folder, name);
    }

    const std::string folder;
    std::ofstream events;
};

// Reads options.folder and not wanted.folder, because `wanted` has been moved from by then. The id
// comes from the options, else from device.json, else it is newly made and saved. An id from the
// options is not written to the file.
DesktopPlatformHelper::DesktopPlatformHelper(Options wanted) : options(std::move(wanted)), files(std::make_unique<Files>(options.folder))
{
    options.language = ToUpper(options.language);
    deviceId = options.deviceId;
    json device = files->Read("device.json");
    if(deviceId.empty())
        deviceId = TextOf(device, "id");
    if(deviceId.empty())
    {
        device["id"] = deviceId = RandomToken();
        files->Write("device.json", device);
    }
}

// Defined here, where Files is complete, because unique_ptr needs the full type to delete it.
DesktopPlatformHelper::~DesktopPlatformHelper() = default;

void DesktopPlatformHelper::NativeSaveOperate(const std::string &key, float value)
{
    // The whole file is read first, so that the device id and the other keys survive the write.
    json device = files->Read("device.json");
    device[key] = value;
    files->Write("device.json", device);
}

void DesktopPlatformHelper::OpenFeedbackEmail()
{
    if(options.feedbackAddress.empty())
        Log::Info("There is no address for feedback");
    else
        OpenNativeUrl("mailto:" + options.feedbackAddress);
}

// SDL passes it to the desktop's opener as a single argument. Without a panel there is no user, so nothing is opened.
void DesktopPlatformHelper::OpenNativeUrl(const std::string &url)
{
    if(!options.panel)
        Log::Info("Would open {0}", url);
    else if(SDL_OpenURL(url.c_str()) != 0)
        Log::Warning("Cannot open {0}", url);
}

// ---- asking the player, or the settings ----

// For services that never ask. Its three buttons stand for the answers yes, no and fail.
static const SimulationPanel::Question unasked{"", "", {"", "", ""}};

// Waits at least one frame, so callers never get their answer within the frame of the call.
// Without a question on the panel, yes gives 0, no gives 1 and fail gives 2. The clamp keeps the
// result a valid index: with three buttons it stays within 0 to 2.
Task<int> DesktopPlatformHelper::Ask(Simulation::Service service, SimulationPanel::Question question)
{
    co_await NextFrame();
    if(service.delay > 0)
        co_await RealSeconds(service.delay);
    if(service.answer == Answer::Ask && options.panel)
        co_return co_await options.panel->Ask(question);
    // The buttons are in the order of the answers, starting with yes.
    co_return std::clamp(int(service.answer) - int(Answer::Yes), 0, int(question.buttons.size()) - 1);
}

// Drops the number, because the callers of Within care only whether an answer came in time.
static Task<> Answered(Task<int> task) { co_await task; }

Task<std::string> DesktopPlatformHelper::ShowRewarded(std::string, std::function<void()> earned)
{
    const Simulation::Service service = options.simulation.ads;
    if(service.answer == Answer::Ask && options.panel)
    {
        const SimulationPanel::Question watch{"Simulated ad", "Watch to the end to get your reward.", {"Skip"}, rewardedSeconds};
        // True if Skip was pressed within the 5 seconds. If the time runs out, the video counts as
        // watched.
        const bool skipped = co_await Within(rewardedSeconds, Answered(options.panel->Ask(watch)));
        if(!skipped)
            earned(); // the panel has closed, so the player sees the reward arrive
        // Skipping also returns an empty text, since it is not a failure. The reward is reported
        // through earned() alone.
        co_return std::string();
    }
    const int answer = co_await Ask(service, unasked);
    if(answer == 0)
        earned();
    co_return answer == 2 ? std::string("show_failed") : std::string();
}

Task<> DesktopPlatformHelper::ShowInterstitial(std::string)
{
    const Simulation::Service service = options.simulation.ads;
    if(service.answer == Answer::Ask && options.panel)
    {
        const SimulationPanel::Question watch{"Simulated ad", "The game goes on in a moment.", {}, interstitialSeconds};
        co_await Within(interstitialSeconds, Answered(options.panel->Ask(watch)));
    }
    else
        co_await RealSeconds(service.delay);
}

void DesktopPlatformHelper::ShowBanner(bool visible)
{
    // Hiding always gets through, while showing also needs the banner switched on in the
    // simulation.
    if(options.panel)
        options.panel->ShowBanner(visible && options.simulation.banner);
}

// ---- the store ----

Task<std::vector<ProductDetail>> DesktopPlatformHelper::QueryProducts(std::vector<ProductDetail> products)
{
    co_await RealSeconds(productsAfter);
    co_return products;
}

Task<PurchaseResult> DesktopPlatformHelper::Purchase(ProductDetail product)
{
    const SimulationPanel::Question question{
        "Simulated purchase", "It costs you nothing.", {"Buy", "Cancel", "Let it fail", "Pay but crash"}, 0, product.priceFormatted};
    // The index matches the buttons: 0 buys, 1 cancels, 2 fails, and 3 pays but reports no
    // success.
    const int answer = co_await Ask(options.simulation.store, question);
    PurchaseResult result;
    result.productId = product.productId;
    if(answer == 1 || answer == 2)
    {
        result.code = answer;
        result.msg = answer == 1 ? "cancelled" : "the store refused";
        co_return result;
    }

    result.token = "sim-" + RandomToken();
    result.orderId = "order-" + RandomToken().substr(0, 12);
    // Read only after the answer, because the file may have changed while the question was open.
    // The purchase is saved before the result goes back, so after "Pay but crash" QueryUnconsumed
    // still finds it and the game can deliver it later.
    json store = files->ReadStore();
    store["unconsumed"].push_back({{"product", product.productId}, {"token", result.token}, {"order", result.orderId}});
    // A permanent product is in both lists. Consume clears only the first, so it remains owned.
    if(product.permanent)
        store["owned"].push_back(product.productId);
    files->Write("store.json", store);
    result.ok = answer == 0;
    if(!result.ok)
        result.msg = "paid, and the game did not hear of it";
    co_return result;
}

// Keeps every purchase with a different token. An unknown token changes nothing and still gives
// true.
Task<bool> DesktopPlatformHelper::Consume(std::string token)
{
    co_await NextFrame();
    json store = files->ReadStore(), rest = json::array();
    for(const json &purchase : store["unconsumed"])
        if(TextOf(purchase, "token") != token)
            rest.push_back(purchase);
    store["unconsumed"] = rest;
    files->Write("store.json", store);
    co_return true;
}

Task<std::vector<PurchaseResult>> DesktopPlatformHelper::QueryUnconsumed()
{
    co_await NextFrame();
    std::vector<PurchaseResult> results;
    json store = files->ReadStore();
    for(const json &purchase : store["unconsumed"])
    {
        PurchaseResult &result = results.emplace_back();
        result.ok = true;
        result.productId = TextOf(purchase, "product");
        result.token = TextOf(purchase, "token");
        result.orderId = TextOf(purchase, "order");
    }
    co_return results;
}

Task<std::vector<std::string>> DesktopPlatformHelper::QueryOwned()
{
    co_await NextFrame();
    std::vector<std::string> products;
    json store = files->ReadStore();
    // Buying a permanent product twice stores it twice, so repeats are left out here, as are
    // entries that are not texts.
    for(const json &product : store["owned"])
        if(product.is_string() && std::find(products.begin(), products.end(), product) == products.end())
            products.push_back(product);
    co_return products;
}

// ---- social login ----

static constexpr const char *loggedIn = "IsLoggedIn"; // stays set between two runs, until the player logs out

Task<PlatformHelper::LoginResult> DesktopPlatformHelper::Login(bool silent)
{
    // A silent login must not open a window, so Ask is turned into yes.
    Simulation::Service service = options.simulation.login;
    if(silent && service.answer == Answer::Ask)
        service.answer = Answer::Yes;
    const SimulationPanel::Question question{"Simulated login", "", {"Okay", "Cancel", "Let it fail"}};
    const int answer = co_await Ask(service, question);
    LoginResult result;
    // Tested before the answer, so a silent login succeeds only after an earlier login that was
    // not followed by a logout. A missing key reads as null, which differs from 1; the stored
    // float 1.0 equals it.
    if(silent && files->Read("device.json")[loggedIn] != 1)
        result.error = "logged out";
    else if(answer == 0)
    {
        NativeSaveOperate(loggedIn, 1);
        // Made from the device id, so the same device gets the same account each time: "sim" and
        // 12 characters of the hash.
        result.id = "sim" + Sha256(deviceId).substr(0, 12);
    }
    else
        result.error = answer == 1 ? "cancelled" : "no connection";
    co_return result;
}

Task<std::string> DesktopPlatformHelper::Logout()
{
    Simulation::Service service = options.simulation.login;
    if(service.answer == Answer::Ask)
        service.answer = Answer::Yes;
    const int answer = co_await Ask(service, unasked);
    // On failure the stored mark stays, so a later silent login can still succeed.
    if(answer != 0)
        co_return "no connection";
    NativeSaveOperate(loggedIn, 0);
    co_return std::string();
}

// ---- analytics and reminders ----

// Writes one line of JSON for each event.
void DesktopPlatformHelper::Track(AnalysisPlatform service, int type, const std::string &name, const std::string &properties, bool allowed)
{
    // The order must match the values of AnalysisPlatform, which serve as the index.
    static const char *const services[] = {"SS", "AF", "FB"};
    const std::string path = options.folder + "/analytics.jsonl";
    std::error_code error;
    // A full log becomes analytics.old.jsonl and replaces the previous one, so at most two files
    // exist. If renaming fails, the error is ignored and the same file grows on.
    if(files->events.is_open() && std::uintmax_t(files->events.tellp()) > longestLog)
    {
        files->events.close();
        std::filesystem::rename(path, options.folder + "/analytics.old.jsonl", error);
    }
    if(!files->events.is_open())
        files->events.open(path, std::ios::app | std::ios::ate);
    // The name is dumped as JSON to get its quotes and escapes, while `properties` is JSON already
    // and goes in as it is. std::endl flushes, so finished lines are on file if the game stops
    // suddenly.
    files->events << Format("{\"time\":{0},\"sink\":\"{1}\",\"type\":{2},\"name\":{3},\"properties\":{4},\"sent\":{5}}",
                            TimeComponent::GetUnixTimeStamp(), services[int(service)], type, json(name).dump(), properties, allowed)
                  << std::endl;
}

static Task<> Remind(std::string title, std::string text, long long seconds, long long repeatEvery)
{
    // Starting with 60 and repeating every 3600, it logs after 60 seconds, then after 3660 and so
    // on. A repeat of 0 ends it after the first time, and a start of 0 or less logs nothing.
    for(; seconds > 0; seconds = repeatEvery)
    {
        co_await RealSeconds(double(seconds));
        Log::Info("Reminder: {0} {1}", title, text);
    }
}

void DesktopPlatformHelper::Schedule(int id, const std::string &title, const std::string &text, long long inSeconds, int /*timeType*/,
                                     long long repeatEvery)
{
    // The map owns the running task. Scheduling an id again replaces its reminder.
    reminders[id] = Remind(title, text, inSeconds, repeatEvery);
}

void DesktopPlatformHelper::Cancel(int id) { reminders.erase(id); }
