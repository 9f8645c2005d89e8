#pragma once
#include <httplib.h>

// An HTTP server that takes one request per connection and stops reading it after a fixed number of bytes. The library limits only the
// body and would keep any amount of header lines in memory.
class BoundedHttpServer final : public httplib::Server
{
public:
    explicit BoundedHttpServer(std::size_t maxBody);

private:
    bool process_and_close_socket(socket_t socket) override;

    std::size_t maxBody;
};
