#include "server/BoundedHttpServer.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <poll.h>
#include <string>
#include <thread>
#include <vector>

namespace
{
using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr std::size_t maxHeader = 64 << 10, mostWaiting = 64;
// The game connects in one frame and may send in the next, which on a busy device comes seconds later.
constexpr auto longestWait = 15s, readingTime = 5s;
constexpr int writeTimeout = 5000; // milliseconds for each piece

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

    bool is_readable() const override
    {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now()).count();
        return next < filled || WaitFor(POLLIN, int(std::max<long long>(left, 0)));
    }
    bool is_writable() const override { return WaitFor(POLLOUT, writeTimeout); }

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
    const Clock::time_point end = Clock::now() + readingTime; // of the whole request
    std::array<char, 4096> buffer{};
    std::size_t next = 0, filled = 0; // the unread part of the buffer
};
}

// Whether the request has arrived, as far as the system keeps it for us. The rest of a long one follows quickly.
static bool HasArrived(std::string_view request)
{
    const std::size_t end = request.find("\r\n\r\n");
    if(end == std::string_view::npos)
        return false;
    std::string header(request.substr(0, end));
    std::ranges::transform(header, header.begin(), [](unsigned char c) { return std::tolower(c); });
    if(header.find("-encoding:") != std::string::npos) // refused, whatever the body
        return true;
    constexpr std::string_view name = "content-length:";
    const std::size_t length = header.find(name);
    const unsigned long long body = length == std::string::npos ? 0 : std::strtoull(header.c_str() + length + name.size(), nullptr, 10);
    return request.size() - end - 4 >= body;
}

// Holds the connections whose request has not arrived yet. The library calls it with each new connection.
class BoundedHttpServer::WaitingRoom final : public httplib::TaskQueue
{
public:
    explicit WaitingRoom(BoundedHttpServer &server) : server(server), thread([this](std::stop_token stop) { Run(stop); })
    {
        server.room = this;
    }
    void enqueue(std::function<void()> admit) override { admit(); }
    void shutdown() override
    {
        thread.request_stop();
        thread.join();
        for(const Visitor &visitor : visitors)
            close(visitor.socket);
        workers.shutdown();
    }

    void Admit(int socket)
    {
        const std::lock_guard guard(mutex);
        if(visitors.size() >= mostWaiting) // the first one has waited longest
        {
            close(visitors.front().socket);
            visitors.erase(visitors.begin());
        }
        visitors.push_back({socket, Clock::now() + longestWait});
        arrival.notify_one();
    }

private:
    struct Visitor
    {
        int socket;
        Clock::time_point end;
        bool isSlow = false; // has sent only a part
    };

    void Run(const std::stop_token &stop)
    {
        std::unique_lock lock(mutex);
        while(arrival.wait(lock, stop, [this] { return !visitors.empty(); }) && !stop.stop_requested())
        {
            std::vector<pollfd> silent;
            for(const Visitor &visitor : visitors)
                if(!visitor.isSlow)
                    silent.push_back({visitor.socket, POLLIN, 0});
            lock.unlock();
            poll(silent.data(), silent.size(), 1);
            lock.lock();
            std::erase_if(visitors, [this](Visitor &visitor) { return Dismiss(visitor); });
        }
    }

    // Passes the connection on or closes it; returns false if it has to wait.
    bool Dismiss(Visitor &visitor)
    {
        const ssize_t size = recv(visitor.socket, buffer.data(), buffer.size(), MSG_PEEK | MSG_DONTWAIT);
        const bool isWhole = size == ssize_t(buffer.size()) || (size > 0 && HasArrived({buffer.data(), std::size_t(size)}));
        const bool isClosed = size == 0 || (size < 0 && errno != EAGAIN && errno != EINTR);
        if(isWhole)
            workers.enqueue([this, socket = visitor.socket] { server.Serve(socket); });
        else if(isClosed || Clock::now() > visitor.end)
            close(visitor.socket);
        else
        {
            visitor.isSlow = size > 0;
            return false;
        }
        return true;
    }

    BoundedHttpServer &server;
    httplib::ThreadPool workers{16};
    std::mutex mutex;
    std::condition_variable_any arrival;
    std::vector<Visitor> visitors; // the first come first
    std::array<char, maxHeader> buffer{};
    std::jthread thread; // declared last, because it uses the others
};

BoundedHttpServer::BoundedHttpServer(std::size_t maxBody) : maxBody(maxBody)
{
    set_payload_max_length(maxBody);
    new_task_queue = [this] { return new WaitingRoom(*this); };
}

bool BoundedHttpServer::process_and_close_socket(socket_t socket)
{
    room->Admit(socket);
    return true;
}

// The connection is always closed: a kept one would keep its thread from all other clients.
void BoundedHttpServer::Serve(socket_t socket)
{
    BoundedStream stream(socket, maxHeader);
    bool closedByClient = false;
    process_request(stream, true, closedByClient, [&](httplib::Request &) { stream.Allow(maxBody); });
    shutdown(socket, SHUT_RDWR);
    close(socket);
}
