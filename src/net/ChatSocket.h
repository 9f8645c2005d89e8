#pragma once
#include <functional>
#include <memory>
#include <string>

class ServerKey;

// A socket for encrypted datagrams to and from one address. Its thread decrypts what arrives and passes it on. Datagrams that were not
// encrypted with the key are dropped.
class ChatSocket
{
public:
    using Deliver = std::function<void(std::string sealed, std::string plain)>; // called by the thread

    ChatSocket(const std::string &address, std::shared_ptr<const ServerKey> key, Deliver deliver); // "chat.example.com:8091"; throws
    ~ChatSocket();
    ChatSocket(const ChatSocket &) = delete;
    void Send(const std::string &plain);

private:
    struct Connection;
    const std::shared_ptr<Connection> connection; // shared with its thread, which ends by itself
};
