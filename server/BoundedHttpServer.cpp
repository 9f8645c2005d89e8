#include "server/BoundedHttpServer.h"
#include <algorithm>
#include <array>
#include <poll.h>

namespace
{
constexpr std::size_t maxHeader = 64 << 10;
// In milliseconds. The game connects in one frame and may send in the next, which on a busy device comes seconds later.
constexpr int firstByteTimeout = 15'000, transferTimeout = 5000, stopCheckInterval = 100;

// A connection from which at most `allowance` bytes can be read.
class BoundedStream final : public httplib::Stream
{
public:
    BoundedStream(socket_t handle, std::size_t allowance) : handle(handle), allowance(allowance) {}

    void Allow(std::size_t moreBytes) { allowance += moreBytes; }

    bool WaitFor(short event, int milliseconds) const
    {
        pollfd wanted{.fd = handle, .events = event, .revents = 0};
        int ready = 0;
        do
            ready = poll(&wanted, 1, milliseconds);
        while(ready < 0 && errno == EINTR);
        return ready > 0;
    }

    bool is_readable() const override { return next < filled || WaitFor(POLLIN, transferTimeout); }
    bool is_writable() const override { return WaitFor(POLLOUT, transferTimeout); }

    // Buffered, because the library reads headers one byte at a time.
    ssize_t read(char *to, std::size_t size) override
    {
        if(next == filled)
        {
            if(allowance == 0 || !is_readable())
                return -1;
            const ssize_t received = recv(handle, buffer.data(), std::min(buffer.size(), allowance), 0);
            if(received <= 0)
                return received;
            next = 0;
            filled = std::size_t(received);
            allowance -= filled;
        }
        const std::size_t count = std::min(size, filled - next);
        std::copy_n(buffer.data() + next, count, to);
        next += count;
        return ssize_t(count);
    }

    ssize_t write(const char *from, std::size_t size) override { return is_writable() ? send(handle, from, size, MSG_NOSIGNAL) : -1; }

    // No route looks at the addresses.
    void get_remote_ip_and_port(std::string &, int &) const override {}
    void get_local_ip_and_port(std::string &, int &) const override {}
    socket_t socket() const override { return handle; }

private:
    socket_t handle;
    std::size_t allowance;
    std::array<char, 4096> buffer{};
    std::size_t next = 0, filled = 0; // the unread part of the buffer
};
}

BoundedHttpServer::BoundedHttpServer(std::size_t maxBody) : maxBody(maxBody) { set_payload_max_length(maxBody); }

// The connection is always closed: a kept one would keep its thread from all other clients.
bool BoundedHttpServer::process_and_close_socket(socket_t socket)
{
    BoundedStream stream(socket, maxHeader);
    const auto onHeaderRead = [&](httplib::Request &) { stream.Allow(maxBody); };
    bool begun = false, closedByClient = false;
    for(int waited = 0; !begun && is_running() && waited < firstByteTimeout; waited += stopCheckInterval)
        begun = stream.WaitFor(POLLIN, stopCheckInterval);
    const bool answered = begun && process_request(stream, true, closedByClient, onHeaderRead);
    shutdown(socket, SHUT_RDWR);
    close(socket);
    return answered;
}
