#pragma once
#include <cstddef>
#include <functional>

namespace gui
{
class Stage;

// Base class of what is updated in every step of the stage, from Start until Stop and in the order of the starts. One that starts during a
// step is first updated in the next step.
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
