#pragma once
#include "engine/base/Scheduler.h"
#include <condition_variable>
#include <deque>
#include <thread>

// A background thread for slow work such as reading and unpacking. The work must not touch anything that the main thread uses.
//
//   const Later<Picture> reading = worker.Do<Picture>([path] { return ReadPicture(path); });
//   const Picture picture = co_await reading;       two lines, for g++ 12
class Worker
{
public:
    enum class Mode
    {
        Background,
        Immediate // on the caller's thread, for tests that step frames faster than a disk can read
    };

    explicit Worker(Mode mode = Mode::Background) : mode(mode) {}
    ~Worker(); // finishes the running job and drops the queued ones
    Worker(const Worker &) = delete;

    template <class T> Later<T> Do(std::function<T()> work)
    {
        const Later<T> result;
        Scheduler &scheduler = Scheduler::Current();
        if(mode == Mode::Immediate)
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
