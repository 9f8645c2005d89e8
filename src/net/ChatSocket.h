#pragma once
#include <functional>
#include <memory>
#include <string>
#include <thread>

class ServerKey;

// A socket for sealed datagrams to and from one address. Its thread opens what comes and hands it over; whatever was not sealed with the
// key is dropped.
class ChatSocket
{
public:
    using Deliver = std::function<void(std::string sealed, std::string plain)>; // called by the thread

    ChatSocket(const std::string &address, std::shared_ptr<const ServerKey> key, Deliver deliver); // "127.0.0.1:8091"; throws
    ~ChatSocket();
    ChatSocket(const ChatSocket &) = delete;
    void Send(const std::string &plain);

private:
    void Run();
    const std::shared_ptr<const ServerKey> key;
    const Deliver deliver;
    int socket = -1, closing = -1;
    std::thread thread;
};
