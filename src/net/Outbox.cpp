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

std::vector<Outbox::Letter> Outbox::Kept() const
{
    std::vector<Letter> letters;
    const std::string text = GameEntry::PlayerSettingComponent().ReadSetting(setting);
    if(text.empty())
        return letters;
    try
    {
        for(const json &item : json::parse(text))
        {
            const auto message = item.at("message").get<std::vector<unsigned char>>();
            letters.push_back({item.at("path"), std::string(message.begin(), message.end()), item.at("ts")});
        }
    }
    catch(const json::exception &error)
    {
        Log::Error("{0}: {1}", setting.key, error.what());
    }
    return letters;
}

void Outbox::Keep(const std::vector<Letter> &letters)
{
    json list = json::array();
    for(const Letter &letter : letters)
        list.push_back({{"path", letter.path},
                        {"ts", letter.ts},
                        {"message", std::vector<unsigned char>(letter.message.begin(), letter.message.end())}});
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
    const Letter letter{path, message, net.User().SyncTs()};
    std::vector<Letter> letters = Kept();
    letters.push_back(letter);
    Keep(letters);
    co_return co_await Deliver(letter, true);
}

Task<> Outbox::SendRest()
{
    for(const Letter &letter : Kept())
        co_await Deliver(letter, false);
}

Task<ServerReply> Outbox::Deliver(Letter letter, bool mayGiveUp)
{
    for(double pause = firstPause;; pause = std::min(2 * pause, longestPause))
    {
        const ServerReply reply = co_await net.Send(net.Address() + letter.path, net.Envelope(letter.ts) + letter.message);
        const bool answered = reply.StatusCode != 0 && reply.StatusCode < 500;
        const bool neverSent = mayGiveUp && reply.failure == HttpReply::Failure::NotSent;
        if(answered || neverSent)
        {
            std::vector<Letter> letters = Kept();
            const bool first = std::erase(letters, letter) > 0; // a second login may have sent it again meanwhile
            Keep(letters);
            if(answered && first)
                Answered(letter.path).Fire(letter.message, reply);
            co_return reply;
        }
        mayGiveUp = false;
        co_await RealSeconds(pause);
    }
}
