#pragma once
#include "engine/base/Log.h"
#include <functional>

namespace Log
{
struct Message
{
    Level level;
    std::string_view text;
    std::string_view caughtIn; // for an exception, where it was caught; otherwise empty
};

// Receives every message while it lives, on the thread that wrote it, one call at a time. The handler must not write to the log.
class Listener
{
public:
    explicit Listener(std::function<void(const Message &)> handler);
    ~Listener();
    Listener(const Listener &) = delete;

    const std::function<void(const Message &)> handler;
};
}
