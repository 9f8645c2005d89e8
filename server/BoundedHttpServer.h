#pragma once
#include <httplib.h>

// An HTTP server that takes one request per connection. A connection gets a thread once its whole request has arrived, so those that send
// nothing or a part keep nobody else waiting. It uses at most half of the files that the process may open: beyond that it closes the
// connection that has waited longest, and while all of them are being answered, the system keeps the next ones waiting.
class BoundedHttpServer final : public httplib::Server
{
public:
    explicit BoundedHttpServer(std::size_t maxBody);
    static void PrepareListener(int socket); // call it once the port is bound

private:
    class WaitingRoom;
    bool process_and_close_socket(socket_t socket) override;
    void Serve(socket_t socket, std::string_view request);

    std::size_t maxBody;
    WaitingRoom *room = nullptr; // while it listens
};
