#pragma once
#include "engine/base/Task.h"
#include <mutex>
#include <vector>

// Resumes waiting routines once a frame, in the order in which they began to wait. Each running game has its own; the one that is stepping
// is the current one. Waiting routines cost nothing until they are due.
class Scheduler
{
public:
    Scheduler();
    ~Scheduler();
    static Scheduler &Current();
    void MakeCurrent();

    void Step(double realSeconds);        // one frame: advances the time, then resumes everything that is due
    double Now() const { return scaled; } // seconds of game time
    double RealNow() const { return real; }
    double FrameTime() const { return frame; } // of this frame, in game time
    double speed = 1;                          // 0: the game is paused

    void Post(std::function<void()> work); // from any thread: runs on the main one with the next step

private:
    friend class routine::Waiter;
    using Waiter = routine::Waiter;

    using Heap = std::vector<Waiter *>; // the next one due first

    void Add(Waiter &waiter);
    void Remove(Waiter &waiter);
    void Sift(Heap &heap, std::size_t place);
    void Resume(Waiter &waiter);
    void ResumeAll(routine::Link &ring);
    void ResumeDue(Heap &heap, double now);
    void BuryEnded();

    double scaled = 0, real = 0, frame = 0;
    unsigned long long count = 0;
    routine::Link nextFrame, ready;
    Heap scaledHeap, realHeap;
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
};
