/*
 * Turns events and user properties into JSON and hands them to the platform helper's Track. Events
 * go out at once, while property changes collect in a map until TraceAllChangeUserProperties
 * empties it. Whether the player's region permits tracking is worked out at the moment of sending
 * and passed along as a flag, so an event that is not allowed still reaches the helper. S2SReport
 * is separate: it sends a numbered request to the game's own server.
 */
#include "platform/analytics/AnalysisHelper.h"
#include "engine/base/Text.h"
#include "frame/PlayerSettingComponent.h"
#include "net/NetManager.h"
#include "net/protocol/ServerKey.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/device/PlatformUtilityManager.h"
#include <nlohmann/json.hpp>

using nlohmann::json;

namespace
{
struct Change
{
    int eventType;
    AnalysisValue value;
    int regionType;
};
// Keyed by property name, so each property has one pending change.
std::map<std::string, Change> changes;
}

static constexpr DevicePlatform thisDevice = DevicePlatform::Android; // the desktop reports the events of the phone version

// As long as RegionCanTrack is not set, WhereAllowed counts as not allowed.
static bool IsAllowed(int regionType)
{
    return regionType == AnalysisHelper::Everywhere ||
           (regionType == AnalysisHelper::WhereAllowed && AnalysisHelper::RegionCanTrack && AnalysisHelper::RegionCanTrack());
}

static json ToJson(const AnalysisValue &value)
{
    // The parentheses matter: braces could make json build an array with one element.
    return std::visit([](const auto &v) { return json(v); }, static_cast<const AnalysisValue::Base &>(value));
}

// Texts written by players are private: only their length is reported.
static std::string ToJson(const AnalysisProperties &properties)
{
    json object = json::object();
    for(const auto &[name, value] : properties)
        if(const auto *text = std::get_if<std::string>(&value); text && name == "chat_content")
            object[name] = CountCharacters(*text);
        else
            object[name] = ToJson(value);
    // Gives a single line without indentation. Invalid UTF-8 is replaced, where the default
    // setting of dump would throw.
    return object.dump(-1, ' ', false, json::error_handler_t::replace);
}

void AnalysisHelper::TraceEventWithData(const std::string &eventName, const AnalysisProperties &properties, int type, int regionType)
{
    // Merging adds only the names that are absent: if the event says level 7 and the common
    // properties say level 5, 7 is sent.
    AnalysisProperties all = properties;
    if(CommonProperties)
        all.merge(CommonProperties()); // the event's own rule
    CrossPlatformManager::Helper().Track(AnalysisPlatform::SS, type, eventName, ToJson(all), IsAllowed(regionType));
}

// Unlike TraceEventWithData, this adds no common properties. Events meant for iOS alone are
// dropped, since thisDevice is Android.
void AnalysisHelper::TraceEvent(const std::string &eventName, AnalysisPlatform platform, DevicePlatform device,
                                const AnalysisProperties &data, int ssType, const std::string &revenue, int regionType)
{
    if(device != DevicePlatform::Both && device != thisDevice)
        return;
    AnalysisProperties all = data;
    if(!revenue.empty())
        all.emplace("revenue", revenue);
    CrossPlatformManager::Helper().Track(platform, ssType, eventName, ToJson(all), IsAllowed(regionType));
}

void AnalysisHelper::ChangeUserProperties(int eventType, const std::string &property, const AnalysisValue &value, int regionType)
{
    // Replaces the whole entry, with its type and region. Setting a property to 50 and then to 70
    // sends 70 once.
    changes.insert_or_assign(property, Change{eventType, value, regionType});
}

void AnalysisHelper::TraceAllChangeUserProperties()
{
    // The map is emptied before the first Track call, so a change that arrives during the loop
    // waits for the next round and is not lost.
    for(const auto &[property, change] : std::exchange(changes, {}))
        CrossPlatformManager::Helper().Track(AnalysisPlatform::SS, change.eventType, change.eventType == 1 ? "user_set" : "user_set_once",
                                             json{{property, ToJson(change.value)}}.dump(-1, ' ', false, json::error_handler_t::replace),
                                             IsAllowed(change.regionType));
}

void AnalysisHelper::SetCustomerUserId(const std::string &id) { CrossPlatformManager::Helper().SetCustomerUserId(id); }

static Task<> Report(int number)
{
    // The device id is sent only as a hash. The map is a local of the coroutine, so it lives until
    // the request has ended.
    const std::map<std::string, std::string> about = {
        {"os", "desktop"}, {"gps_adid", Sha256(PlatformUtilityManager::GetDeviceId())}, {"num", ToText(number)}};
    co_await GameEntry::NetManager().GetSigned("/orvanta/install", about, 1024);
}

void AnalysisHelper::S2SReport(bool loginOrPass)
{
    auto &settings = GameEntry::PlayerSettingComponent();
    // The setting holds the last number used, and a negative one means that nothing was reported.
    // From -1, a login sends 0, later logins send nothing, and each passed level sends 1, 2 and so
    // on.
    const int reported = settings.ReadSetting(PlayerSettingEnum::S2SReportNum);
    if(loginOrPass && reported >= 0)
        return;
    // Stored before the request starts, so that a second call meanwhile takes the next number.
    settings.SaveSetting(PlayerSettingEnum::S2SReportNum, reported + 1);
    GameEntry::Run(Report(reported + 1));
}
