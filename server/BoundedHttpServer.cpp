#include "server/BoundedHttpServer.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <netinet/tcp.h>
#include <poll.h>
#include <string>
#include <sys/resource.h>
#include <thread>
#include <vector>

namespace
{
using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr std::size_t maxHeader = 64 << 10, maxMemory = 16 << 20; // bytes; the second for all requests together
// The game connects in one frame and may send in the next, which on a busy device comes seconds later.
constexpr auto longestWait = 15s;
constexpr int writeTimeout = 5000; // milliseconds for each piece

// Reads a request that has arrived, and writes the answer to its connection.
class Conversation final : public httplib::Stream
{
public:
    Conversation(socket_t handle, std::string_view request) : handle(handle), unread(request) {}

    bool is_readable() const override { return !unread.empty(); }
    bool is_writable() const override
    {
        pollfd wanted{.fd = handle, .events = POLLOUT, .revents = 0};
        int ready = 0;
        do
            ready = poll(&wanted, 1, writeTimeout);
        while(ready < 0 && errno == EINTR);
        return ready > 0;
    }
    ssize_t read(char *to, std::size_t size) override
    {
        const std::size_t count = unread.copy(to, size);
        unread.remove_prefix(count);
        return ssize_t(count);
    }
    ssize_t write(const char *from, std::size_t size) override { return is_writable() ? send(handle, from, size, MSG_NOSIGNAL) : -1; }

    // No route looks at the addresses.
    void get_remote_ip_and_port(std::string &, int &) const override {}
    void get_local_ip_and_port(std::string &, int &) const override {}
    socket_t socket() const override { return handle; }

private:
    socket_t handle;
    std::string_view unread;
};

std::size_t MostConnections()
{
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    return std::clamp<std::size_t>(files.rlim_cur / 2, 16, 4096);
}
}

// The length of the request that begins with this header. A body that will be refused does not count.
static std::size_t LengthOf(std::string header, std::size_t maxBody)
{
    std::ranges::transform(header, header.begin(), [](unsigned char c) { return std::tolower(c); });
    const auto find = [&header](std::string_view name) {
        const std::size_t line = header.find(name);
        return line == std::string::npos ? nullptr : header.c_str() + line + name.size();
    };
    const char *length = find("\r\ncontent-length:");
    const unsigned long long body = length ? std::strtoull(length, nullptr, 10) : 0;
    const bool isRefused = body > maxBody || find("\r\ntransfer-encoding:") || find("\r\ncontent-encoding:");
    return header.size() + (isRefused ? 0 : std::size_t(body));
}

// Receives the requests in a thread of its own. The library calls it with each new connection.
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
        std::ranges::for_each(newcomers, close);
        workers.shutdown();
    }

    void Admit(int socket)
    {
        std::unique_lock lock(mutex);
        newcomers.push_back(socket);
        change.notify_all();
        change.wait(lock, [this] { return newcomers.size() < mostNewcomers; });
    }

private:
    struct Visitor
    {
        int socket;
        Clock::time_point end;
        std::string request{};
        std::size_t length = 0; // of the whole request; 0: its header has not arrived yet
    };

    void Run(const std::stop_token &stop)
    {
        while(TakeNewcomers(stop))
        {
            std::vector<pollfd> sockets;
            for(const Visitor &visitor : visitors)
                sockets.push_back({visitor.socket, POLLIN, 0});
            poll(sockets.data(), sockets.size(), 1);
            auto socket = sockets.begin();
            std::erase_if(visitors, [&](Visitor &visitor) { return socket++->revents ? Receive(visitor) : HasExpired(visitor); });
            MakeRoom();
        }
    }

    // Waits until there is something to do. Returns false when the server stops.
    bool TakeNewcomers(const std::stop_token &stop)
    {
        std::unique_lock lock(mutex);
        change.wait(lock, stop, [this] {
            return (!visitors.empty() || !newcomers.empty()) && answering < mostConnections && answeringBytes < maxMemory;
        });
        for(const int socket : newcomers)
            visitors.push_back({socket, Clock::now() + longestWait});
        newcomers.clear();
        change.notify_all();
        return !stop.stop_requested();
    }

    // Takes what has arrived. Passes a whole request on and closes a connection that has ended; returns false if it has to wait.
    bool Receive(Visitor &visitor)
    {
        std::string &request = visitor.request;
        const ssize_t size = recv(visitor.socket, buffer.data(), buffer.size(), MSG_DONTWAIT);
        if(size < 0 && (errno == EAGAIN || errno == EINTR))
            return false;
        request.append(buffer.data(), std::size_t(std::max<ssize_t>(size, 0)));
        if(visitor.length == 0)
            if(const std::size_t end = request.find("\r\n\r\n"); end < maxHeader)
                request.reserve(visitor.length = LengthOf(request.substr(0, end + 4), server.maxBody));

        if(visitor.length != 0 && request.size() >= visitor.length)
            Answer(visitor.socket, std::move(request));
        else if(size <= 0 || (visitor.length == 0 && request.size() >= maxHeader))
            close(visitor.socket);
        else
            return HasExpired(visitor);
        return true;
    }

    static bool HasExpired(const Visitor &visitor)
    {
        const bool expired = Clock::now() > visitor.end;
        if(expired)
            close(visitor.socket);
        return expired;
    }

    void Answer(int socket, std::string request)
    {
        const std::lock_guard guard(mutex);
        ++answering;
        answeringBytes += request.size();
        workers.enqueue([this, socket, request = std::move(request)] {
            server.Serve(socket, request);
            const std::lock_guard done(mutex);
            --answering;
            answeringBytes -= request.size();
            change.notify_all();
        });
    }

    // Closes those that have waited longest.
    void MakeRoom()
    {
        const std::lock_guard guard(mutex);
        std::size_t bytes = 0;
        for(const Visitor &visitor : visitors)
            bytes += visitor.request.size();
        auto first = visitors.begin();
        const auto isFull = [&] { return std::size_t(visitors.end() - first) + answering > mostConnections || bytes > maxMemory; };
        for(; first != visitors.end() && isFull(); ++first)
        {
            bytes -= first->request.size();
            close(first->socket);
        }
        visitors.erase(visitors.begin(), first);
    }

    BoundedHttpServer &server;
    const std::size_t mostNewcomers = MostConnections() / 4, mostConnections = MostConnections() - mostNewcomers;
    std::vector<Visitor> visitors; // the first come first; only the thread uses them
    std::array<char, 64 << 10> buffer{};

    std::mutex mutex; // of what follows
    std::condition_variable_any change;
    std::vector<int> newcomers;
    std::size_t answering = 0, answeringBytes = 0; // the requests that the workers have

    httplib::ThreadPool workers{16};
    std::jthread thread; // declared last, because it uses the others
};

BoundedHttpServer::BoundedHttpServer(std::size_t maxBody) : maxBody(maxBody)
{
    set_payload_max_length(maxBody);
    new_task_queue = [this] { return new WaitingRoom(*this); };
}

// The library lets only five connections wait to be accepted. Those that send nothing stay with the system, where they use no file.
void BoundedHttpServer::PrepareListener(int socket)
{
    const int patience = int(std::chrono::seconds(longestWait).count());
    setsockopt(socket, IPPROTO_TCP, TCP_DEFER_ACCEPT, &patience, sizeof patience);
    ::listen(socket, SOMAXCONN);
}

bool BoundedHttpServer::process_and_close_socket(socket_t socket)
{
    room->Admit(socket);
    return true;
}

// The connection is always closed: a kept one would keep its thread from all other clients.
void BoundedHttpServer::Serve(socket_t socket, std::string_view request)
{
    Conversation conversation(socket, request);
    bool closedByClient = false;
    process_request(conversation, true, closedByClient, nullptr);
    shutdown(socket, SHUT_RDWR);
    close(socket);
}
