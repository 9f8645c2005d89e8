#pragma once
#include "engine/base/Random.h"
#include <mutex>

// Simulates failures between the game and its server.
class Faults
{
public:
    enum class Kind
    {
        None,
        RequestLost, // before it reaches the server
        ReplyLost,   // after the request was carried out
        Error,       // status 500
        Garbled,     // a reply of random bytes
        Late,        // by a tenth of a second
        Silent       // the connection stays open without a reply
    };

    void Next(Kind kind, int times) // affects the next requests
    {
        const std::lock_guard lock(mutex);
        next = kind;
        left = times;
    }
    void Often(float chance, unsigned seed = 1) // affects requests and datagrams at random, with any kind but Silent
    {
        const std::lock_guard lock(mutex);
        probability = chance;
        random.Seed(seed);
    }

    Kind OfRequest()
    {
        const std::lock_guard lock(mutex);
        if(left > 0)
            return --left, next;
        return random.Chance(probability) ? Kind(random.Range(int(Kind::RequestLost), int(Kind::Silent))) : Kind::None;
    }
    bool LosesDatagram()
    {
        const std::lock_guard lock(mutex);
        return random.Chance(probability);
    }

private:
    std::mutex mutex;
    Kind next = Kind::None;
    int left = 0;
    float probability = 0;
    Random random;
};
