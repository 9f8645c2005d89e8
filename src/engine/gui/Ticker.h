#pragma once
#include <cstddef>
#include <functional>

namespace gui
{
class Stage;

// Something that goes on by itself: called in every step of the stage from Start until Stop, in the order of the starts. What starts
// during a step goes on with the next one.
class Ticker
{
public:
    explicit Ticker(std::function<void(float seconds)> tick) : tick(std::move(tick)) {}
    ~Ticker() { Stop(); }
    Ticker(const Ticker &) = delete;
    Ticker &operator=(const Ticker &) = delete;

    void Start();
    void Stop();
    bool Running() const { return stage; }
    bool OlderThan(const Ticker &other) const { return place < other.place; }

private:
    friend class Stage;
    std::function<void(float)> tick;
    Stage *stage = nullptr;
    std::size_t place = 0;
};
}
