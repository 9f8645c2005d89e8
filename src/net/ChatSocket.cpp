/*
 * Exchanges sealed datagrams with one address over a connected UDP socket. The constructor checks
 * the address and starts a detached thread that receives, opens and delivers, while Send seals and
 * sends on the caller's thread. Both sides share one Connection through a shared_ptr, so the
 * descriptors are closed when the last of them lets go. The destructor does not join the thread:
 * it clears the callback under the mutex and signals an eventfd that the thread polls.
 */
#include "net/ChatSocket.h"
#include "engine/base/Text.h"
#include "net/protocol/ServerKey.h"
#include <mutex>
#include <netdb.h>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// Limits what Send lets out and is also the size of the receive buffer. It stays below the 65,507
// bytes that a UDP datagram can carry over IPv4.
static constexpr std::size_t maxDatagram = 60'000;

struct ChatSocket::Connection
{
    ~Connection()
    {
        close(socket);
        close(closing);
    }
    bool Connect(int flags) const;
    void Run();

    std::string host, port;
    bool isConnected = false;
    std::shared_ptr<const ServerKey> key;
    int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0), closing = eventfd(0, EFD_CLOEXEC);
    std::mutex mutex;
    Deliver deliver; // null once the ChatSocket is gone
};

ChatSocket::ChatSocket(const std::string &text, std::shared_ptr<const ServerKey> key, Deliver deliver)
    : connection(std::make_shared<Connection>())
{
    const std::size_t colon = text.rfind(':');
    const long long port = colon == text.npos ? 0 : ToInteger(std::string_view(text).substr(colon + 1));
    // Without a colon the port stays 0, and a colon at index 0 leaves no host. Both are rejected
    // here.
    if(port <= 0 || port > 65535 || colon == 0)
        throw std::runtime_error("no address of a chat server: " + text);
    if(connection->socket < 0 || connection->closing < 0)
        throw std::runtime_error("no socket for the chat");
    connection->host = text.substr(0, colon);
    connection->port = ToText(port);
    connection->key = std::move(key);
    connection->deliver = std::move(deliver);
    // AI_NUMERICHOST allows no name lookup, so the constructor does not block. A host name fails
    // here and is left to Run.
    connection->isConnected = connection->Connect(AI_NUMERICHOST);
    std::thread([connection = connection] { connection->Run(); }).detach(); // it may be looking up the host's name for a while
}

ChatSocket::~ChatSocket()
{
    // Run holds this mutex while it delivers, so no callback runs once the destructor has
    // returned. The callback itself must not destroy the ChatSocket, as it would lock the mutex
    // twice.
    const std::lock_guard guard(connection->mutex);
    connection->deliver = nullptr;
    // Nobody reads the eventfd, so it stays readable and ends whichever poll comes next.
    eventfd_write(connection->closing, 1);
}

void ChatSocket::Send(const std::string &plain)
{
    const std::string sealed = connection->key->Seal(plain);
    // A datagram that is too large, or that the socket cannot take at once, is dropped without a
    // report.
    if(sealed.size() <= maxDatagram)
        (void)!send(connection->socket, sealed.data(), sealed.size(), MSG_DONTWAIT);
}

// A connected socket only receives from this address.
bool ChatSocket::Connection::Connect(int flags) const
{
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_flags = flags;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_DGRAM;
    if(getaddrinfo(host.c_str(), port.c_str(), &wanted, &found) != 0)
        return false;
    const bool connected = connect(socket, found->ai_addr, found->ai_addrlen) == 0;
    freeaddrinfo(found);
    return connected;
}

void ChatSocket::Connection::Run()
{
    std::string buffer(maxDatagram, '\0');
    // The order matters: a poll with count 1 watches only the closing signal, with count 2 the
    // socket as well.
    pollfd waiting[] = {{closing, POLLIN, 0}, {socket, POLLIN, 0}};
    // The poll returns 0 after five seconds, which leads to the next attempt. A closing signal or
    // an error ends the thread.
    while(!isConnected && !Connect(0)) // without a network
        if(poll(waiting, 1, 5000) != 0)
            return;
    while(poll(waiting, 2, -1) >= 0 && !waiting[0].revents)
    {
        // A socket can be reported readable and still have nothing to read. A blocking call would
        // then miss the closing signal.
        const ssize_t size = recv(socket, buffer.data(), buffer.size(), MSG_DONTWAIT);
        if(size <= 0) // the server is not running at the moment
            continue;
        std::string sealed = buffer.substr(0, size);
        auto plain = key->Open(sealed);
        const std::lock_guard guard(mutex);
        if(plain && deliver)
            deliver(std::move(sealed), std::move(*plain));
    }
}
