/*
 * Runs work in order on one thread, which starts with the first Add. The destructor waits for the
 * current item and drops the rest.
 */
#include "engine/base/Worker.h"

Worker::~Worker()
{
    {
        const std::lock_guard lock(mutex);
        ending = true;
    }
    wake.notify_one();
    if(thread.joinable())
        thread.join();
}

void Worker::Add(std::function<void()> work)
{
    {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
    }
    if(!thread.joinable())
        thread = std::thread([this] { Run(); });
    wake.notify_one();
}

void Worker::Run()
{
    for(;;)
    {
        std::unique_lock lock(mutex);
        wake.wait(lock, [&] { return ending || !waiting.empty(); });
        if(ending)
            return;
        const std::function<void()> work = std::move(waiting.front());
        waiting.pop_front();
        // Lets others add work while this item runs.
        lock.unlock();
        work();
    }
}
