#pragma once
#include "engine/base/Task.h"
#include <memory>
#include <string>

// The result of a request. Without a reply the status is 0, and `failure` tells why.
struct HttpReply
{
    enum class Failure
    {
        None,
        NotSent,  // no connection: the server has not received it
        NoAnswer, // the server may have carried it out
        Refused   // the address is not allowed, or the reply is larger than allowed
    };
    int status = 0;
    std::string body;
    Failure failure = Failure::None;
};

// Sends requests over HTTPS, and over plain HTTP to this computer only. Any number of them run side by side, on the game's own frames. A
// request is cancelled with the routine that waits for it.
class HttpClient
{
public:
    static constexpr double defaultTimeout = 15; // seconds
    static constexpr std::size_t usualLimit = 4 << 20;

    HttpClient();
    ~HttpClient();

    Task<HttpReply> Post(std::string url, std::string body);
    Task<HttpReply> Get(std::string url, std::size_t limit = usualLimit, double seconds = defaultTimeout);

    // Blocks until no transfer is under way, for at most a minute. For games that are stepped faster than real time.
    void WaitForReplies();

private:
    class Transfer;
    struct Connections;
    Task<HttpReply> Run(std::unique_ptr<Transfer> transfer, double seconds);
    std::shared_ptr<Connections> connections;
};
