/*
 * Keeps requests in the player's settings until the server has answered them. Send stamps a
 * request with the server's time, saves it and passes it to Deliver, which posts it with growing
 * pauses, removes it from the list on the final reply and fires Answered for its path. SendRest
 * puts what an earlier run left behind through the same loop. The saved list is shared by all
 * deliveries, so it is read afresh before each change.
 */
#include "net/Outbox.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "frame/PlayerSettingComponent.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include <algorithm>
#include <nlohmann/json.hpp>

using nlohmann::json;

static constexpr PlayerSetting<std::string> setting{"UnansweredRequests"};
static constexpr double firstPause = 0.5, longestPause = 60; // seconds between two attempts

std::vector<Outbox::Request> Outbox::ReadSaved() const
{
    std::vector<Request> requests;
    const std::string text = GameEntry::PlayerSettingComponent().ReadSetting(setting);
    if(text.empty())
        return requests;
    try
    {
        for(const json &item : json::parse(text))
        {
            const auto message = item.at("message").get<std::vector<unsigned char>>();
            requests.push_back({item.at("path"), std::string(message.begin(), message.end()), item.at("ts")});
        }
    }
    catch(const json::exception &error)
    {
        Log::Error("{0}: {1}", setting.key, error.what());
    }
    return requests;
}

void Outbox::Save(const std::vector<Request> &requests)
{
    json list = json::array();
    // A serialised message can hold bytes that are not UTF-8, on which dump would throw, so it is
    // stored as an array of numbers.
    for(const Request &request : requests)
        list.push_back({{"path", request.path},
                        {"ts", request.ts},
                        {"message", std::vector<unsigned char>(request.message.begin(), request.message.end())}});
    GameEntry::PlayerSettingComponent().SaveSetting(setting, list.dump());
}

Task<ServerReply> Outbox::Send(std::string path, std::string message)
{
    // Without the server's time the request would have no name.
    if(net.User().SyncTs() == 0)
    {
        const bool answered = co_await net.GetUnixTime();
        if(!answered)
            co_return ServerReply{0, std::nullopt, HttpReply::Failure::NotSent};
    }
    const Request request{path, message, net.User().SyncTs()};
    std::vector<Request> requests = ReadSaved();
    requests.push_back(request);
    Save(requests);
    co_return co_await Deliver(request, true);
}

Task<> Outbox::SendRest()
{
    // Each request waits for the answer to the one before. None may be given up, since the earlier
    // run may already have reached the server with it.
    for(const Request &request : ReadSaved())
        co_await Deliver(request, false);
}

Task<ServerReply> Outbox::Deliver(Request request, bool mayGiveUp)
{
    // The pauses are 0.5, 1, 2 and so on up to 32 seconds, then 60 each time.
    for(double pause = firstPause;; pause = std::min(2 * pause, longestPause))
    {
        const ServerReply reply = co_await net.Send(net.Address() + request.path, net.Envelope(request.ts) + request.message);
        // No status, or one from 500 up, leads to a repetition; a refusal such as 404 is an answer
        // and ends the request.
        const bool answered = reply.StatusCode != 0 && reply.StatusCode < 500;
        const bool neverSent = mayGiveUp && reply.failure == HttpReply::Failure::NotSent;
        if(answered || neverSent)
        {
            std::vector<Request> requests = ReadSaved();
            const bool first = std::erase(requests, request) > 0; // a second login may have sent it again meanwhile
            Save(requests);
            if(answered && first)
                Answered(request.path).Fire(request.message, reply);
            co_return reply;
        }
        // After one failed attempt a later NotSent proves nothing: the earlier one may have
        // arrived and only its reply been lost.
        mayGiveUp = false;
        co_await RealSeconds(pause);
    }
}
