#pragma once
#include <httplib.h>

// An HTTP server that takes one request per connection and stops reading it after a fixed number of bytes. The library limits only the
// body and would keep any amount of header lines in memory. A connection gets a thread when its request has arrived, so those that send
// nothing or little keep nobody else waiting, and too many of them are closed.
class BoundedHttpServer final : public httplib::Server
{
public:
    explicit BoundedHttpServer(std::size_t maxBody);

private:
    class WaitingRoom;
    bool process_and_close_socket(socket_t socket) override;
    void Serve(socket_t socket);

    std::size_t maxBody;
    WaitingRoom *room = nullptr; // while it listens
};
