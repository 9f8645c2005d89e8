#pragma once
#include "engine/base/Event.h"
#include "net/HttpTaskPB.h"
#include <map>
#include <string>
#include <vector>

// Requests that the server must carry out exactly once, even if the reply is lost or the game ends. Each is saved until it is answered, and
// identified by its time.
class Outbox
{
public:
    explicit Outbox(NetManager &net) : net(net) {}

    Task<ServerReply> Send(std::string path, std::string message); // relative to the servers' address
    Task<> SendRest();                                             // sends the requests of an earlier run that were not answered

    // The serialised request and its reply. Fired in the frame in which the request is forgotten, so both are saved together.
    using Answer = Event<const std::string &, const ServerReply &>;
    Answer &Answered(const std::string &path) { return answers[path]; }

private:
    struct Request
    {
        std::string path, message;
        std::int64_t ts = 0;
        bool operator==(const Request &) const = default;
    };
    Task<ServerReply> Deliver(Request request, bool mayGiveUp);
    std::vector<Request> ReadSaved() const;
    void Save(const std::vector<Request> &requests);

    NetManager &net;
    std::map<std::string, Answer> answers;
};
