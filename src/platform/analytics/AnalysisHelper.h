#pragma once
#include "frame/AnalysisValue.h"
#include "platform/device/PlatformHelper.h"
#include <functional>
#include <map>
#include <string>

enum class DevicePlatform
{
    Both = 0,
    IOS = 1,
    Android = 2
};

// Sends analytics events and user properties.
//
//   AnalysisHelper::TraceEventWithData("team_change", {{"team_name", "Night Shelf"}, {"change_reason", "create"}});
class AnalysisHelper
{
public:
    enum Region
    {
        WhereAllowed = 1, // only where the player's region may be tracked
        Everywhere = 2
    };

    static void TraceEventWithData(const std::string &eventName, const AnalysisProperties &properties = {}, int type = 1,
                                   int regionType = WhereAllowed);
    static void TraceEvent(const std::string &eventName, AnalysisPlatform platform, DevicePlatform device,
                           const AnalysisProperties &data = {}, int ssType = 1, const std::string &revenue = "",
                           int regionType = WhereAllowed);

    // Kept until TraceAllChangeUserProperties sends it; a later value replaces an earlier one. Event type 1 sets it, others only once.
    static void ChangeUserProperties(int eventType, const std::string &property, const AnalysisValue &value, int regionType = WhereAllowed);
    static void TraceAllChangeUserProperties();

    static void SetCustomerUserId(const std::string &id);
    static void S2SReport(bool loginOrPass); // true: after a login, once; false: a level was passed

    // The properties common to all events, and whether the player's region may be tracked. Provided by the player's records.
    static inline std::function<AnalysisProperties()> CommonProperties;
    static inline std::function<bool()> RegionCanTrack;
};
