#pragma once
#include "net/HttpClient.h"
#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

class NetManager;

// The game server's reply to a request.
//
//   if(pb::Club club; reply.StatusCode == 200 && reply.Read(club)) ...
struct ServerReply
{
    std::int64_t StatusCode = 0;            // of HTTP; 0: no answer, or one that cannot be read
    std::optional<std::string> DataAsBytes; // empty: a message in which nothing is set
    HttpReply::Failure failure = HttpReply::Failure::None;

    template <class Message> bool Read(Message &message) const { return DataAsBytes && message.ParseFromString(*DataAsBytes); }
};

// Logs why a request failed.
void HandleErr(const ServerReply &reply, std::string_view text);

// One request to the game server, for callers that exist as long as the game. Others use NetManager::Ask.
class HttpTaskPB : public ServerReply, public std::enable_shared_from_this<HttpTaskPB>
{
public:
    using Callback = std::function<void(HttpTaskPB &)>;

    HttpTaskPB(NetManager &net, std::string url, std::string body, Callback callback);

    // Calls back exactly once, in a later frame. If it is sent again, the server treats it as the same request and does not carry it out
    // twice.
    void SendPost();

private:
    static Task<> Run(std::shared_ptr<HttpTaskPB> self);
    NetManager &net;
    std::string url, body;
    Callback callback;
};
