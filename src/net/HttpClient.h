#pragma once
#include "engine/base/Task.h"
#include <memory>
#include <string>

// What became of a request. Without an answer the status is 0 and the failure says why.
struct HttpReply
{
    enum class Failure
    {
        None,
        NotSent,  // nobody was reached: the server never heard of it
        NoAnswer, // it may have been carried out
        Refused   // not an address that the game may talk to, or more bytes than asked for
    };
    int status = 0;
    std::string body;
    Failure failure = Failure::None;
};

// Requests over HTTPS, and over plain HTTP to this computer only. They run on the game's own frames, as many at a time as anybody likes;
// a request ends with the routine that waits for it.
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
