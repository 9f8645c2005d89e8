#include "net/ChatSocket.h"
#include "engine/base/Text.h"
#include "net/protocol/ServerKey.h"
#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

static constexpr std::size_t maxDatagram = 60'000;

ChatSocket::ChatSocket(const std::string &text, std::shared_ptr<const ServerKey> key, Deliver deliver)
    : key(std::move(key)), deliver(std::move(deliver))
{
    const std::size_t colon = text.rfind(':');
    const long long port = colon == text.npos ? 0 : ToInteger(std::string_view(text).substr(colon + 1));
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    if(port <= 0 || port > 65535 || inet_pton(AF_INET, text.substr(0, colon).c_str(), &address.sin_addr) != 1)
        throw std::runtime_error("no address of a chat server: " + text);

    // A connected socket only receives from this address.
    socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    closing = eventfd(0, EFD_CLOEXEC);
    if(socket < 0 || closing < 0 || connect(socket, reinterpret_cast<const sockaddr *>(&address), sizeof address) != 0)
    {
        close(socket);
        close(closing);
        throw std::runtime_error("no socket for the chat");
    }
    thread = std::thread(&ChatSocket::Run, this);
}

ChatSocket::~ChatSocket()
{
    eventfd_write(closing, 1);
    thread.join();
    close(socket);
    close(closing);
}

void ChatSocket::Send(const std::string &plain)
{
    const std::string sealed = key->Seal(plain);
    if(sealed.size() <= maxDatagram)
        (void)!send(socket, sealed.data(), sealed.size(), MSG_DONTWAIT);
}

void ChatSocket::Run()
{
    std::string buffer(maxDatagram, '\0');
    pollfd waiting[] = {{socket, POLLIN, 0}, {closing, POLLIN, 0}};
    while(poll(waiting, 2, -1) >= 0 && !waiting[1].revents)
    {
        const ssize_t size = recv(socket, buffer.data(), buffer.size(), MSG_DONTWAIT);
        if(size <= 0) // the server is not running at the moment
            continue;
        std::string sealed = buffer.substr(0, size);
        if(auto plain = key->Open(sealed))
            deliver(std::move(sealed), std::move(*plain));
    }
}
