#pragma once
#include "engine/base/Scheduler.h"
#include <condition_variable>
#include <deque>
#include <thread>

// A thread beside the frames for work that would hold them up: reading, unpacking. The work must touch nothing that a frame touches.
//
//   const Later<Picture> reading = worker.Do<Picture>([path] { return ReadPicture(path); });
//   const Picture picture = co_await reading;       two lines, for g++ 12
class Worker
{
public:
    enum class Mode
    {
        Aside,
        AtOnce // in the caller's thread: a test steps frames faster than any disk
    };

    explicit Worker(Mode mode = Mode::Aside) : mode(mode) {}
    ~Worker(); // what has begun is finished, the rest is dropped
    Worker(const Worker &) = delete;

    template <class T> Later<T> Do(std::function<T()> work)
    {
        const Later<T> result;
        Scheduler &scheduler = Scheduler::Current();
        if(mode == Mode::AtOnce)
            result.Set(work());
        else
            Add([work = std::move(work), result, &scheduler] {
                T value = work();
                scheduler.Post([result, value = std::move(value)] { result.Set(value); });
            });
        return result;
    }

private:
    void Add(std::function<void()> work);
    void Run();

    const Mode mode;
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::function<void()>> waiting;
    bool ending = false;
    std::thread thread;
};
