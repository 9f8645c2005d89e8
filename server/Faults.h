#pragma once
#include "engine/base/Random.h"
#include <mutex>

// What can go wrong between a game and its server, on demand.
class Faults
{
public:
    enum class Kind
    {
        None,
        RequestLost, // before the server knows of it
        ReplyLost,   // after it was carried out
        Error,       // status 500
        Garbled,     // a reply of random bytes
        Late,        // by a tenth of a second
        Silent       // an open connection, and nothing ever comes
    };

    void Next(Kind kind, int times) // happens to the next requests
    {
        const std::lock_guard lock(mutex);
        next = kind;
        left = times;
    }
    void Often(float chance, unsigned seed = 1) // any of them but silence, to requests and datagrams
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
