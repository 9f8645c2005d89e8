/*
 * Applies messages pushed by the server: one kind sets a level for interstitials, another hands an
 * announcement to the notice record. Each message is read on its own, and all ids are then
 * acknowledged in a single call.
 */
#include "data/player/AdData.h"
#include "data/player/DataManager.h"
#include "data/player/NoticeNRewardData.h"
#include "engine/base/Log.h"
#include "frame/GameEvents.h"
#include "net/NetManager.h"
#include <nlohmann/json.hpp>

// Returns the members of "params" as texts. Numbers may arrive quoted or unquoted.
static std::map<std::string, std::string> ReadParams(const std::string &content)
{
    const auto json = nlohmann::json::parse(content);
    std::map<std::string, std::string> params;
    // Both "12" and 12 become the text 12. Content without "params" gives an empty map, and
    // malformed JSON throws to the caller's catch.
    if(json.is_object() && json.contains("params"))
        for(const auto &[name, value] : json.at("params").items())
            params[name] = value.is_string() ? value.get<std::string>() : value.dump();
    return params;
}

// An unreadable message does not block the others. It is acknowledged too, or the server would send it again.
void DataManager::HandleShuShuPush(const HandleShuShuPushEventArg &push)
{
    NetManager &net = GameEntry::NetManager();
    std::vector<std::int64_t> ids;
    for(const auto &[id, content, channel] : push.ShuShuMessageTuple)
    {
        // Collected before any check, so messages that were read before or have an unknown channel
        // are acknowledged too.
        ids.push_back(id);
        if(net.IsRead(id))
            continue;
        try
        {
            const auto params = ReadParams(content);
            if(const auto level = params.find("level"); channel == "interLevel" && level != params.end())
            {
                // stoi throws on text without a number and the catch below logs it, leaving the
                // old level in place. A negative level such as -3 becomes 0.
                AdData.ShuShuInterAdLevel = std::max(std::stoi(level->second), 0);
                AdData.SaveToLocal();
            }
            else if(channel == "announcement" && !params.empty())
                NoticeNReward.ReceiveAnnouncement(id, params);
        }
        catch(const std::exception &error)
        {
            Log::Error("The pushed message {0} ({1}) cannot be read: {2}", id, channel, error.what());
        }
    }
    net.GetShuShuReadInfo(nullptr, nullptr, ids);
}
