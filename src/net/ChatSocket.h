#pragma once
#include <functional>
#include <memory>
#include <string>
#include <thread>

class ServerKey;

// A socket for encrypted datagrams to and from one address. Its thread decrypts what arrives and passes it on. Datagrams that were not
// encrypted with the key are dropped.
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
