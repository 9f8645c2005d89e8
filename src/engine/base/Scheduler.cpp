/*
 * Parks coroutines that wait and continues them frame by frame. A co_await reaches Wait, which
 * pauses the routine and lets Add file its waiter in a ring or a heap; Step takes due waiters out
 * again, and Resume runs the routine until it waits again or ends in Finish. The stack of running
 * routines, shared by all schedulers, tells Release whether a frame can be destroyed at once or
 * must stay in the ended list until the stack is empty.
 */
#include "engine/base/Scheduler.h"
#include "engine/base/Log.h"
#include <algorithm>

using routine::Link;
using routine::Promise;
using routine::Waiter;

static Scheduler *current = nullptr;
static std::vector<Promise *> running; // the routines on the call stack, innermost last
static std::vector<Promise *> ended;   // destroyed by their owner while they were running

// ---- routines ----

static bool IsPartOf(const Promise *routine, const Promise &whole)
{
    // Callers lead outwards: if A waits for B and B for C, then C is part of B and of A.
    while(routine && routine != &whole)
        routine = routine->caller;
    return routine;
}

// One ended routine anywhere up the chain is enough, since the inner ones work for it.
static bool HasEnded(const Promise *routine)
{
    while(routine && !routine->ended)
        routine = routine->caller;
    return routine;
}

void Promise::Begin(std::coroutine_handle<> handle)
{
    self = handle;
    running.push_back(this);
}

void Promise::Pause() { running.pop_back(); }

// The coroutine returned here is resumed in place of this one. A routine that ends before anyone
// waits for it has no caller, so control goes back to the code that started or resumed it.
std::coroutine_handle<> Promise::Finish()
{
    running.pop_back();
    if(!caller)
    {
        if(error)
            Log::Exception("a routine failed", error);
        return std::noop_coroutine();
    }
    if(HasEnded(caller))
        return std::noop_coroutine();
    // Pause took the caller off the stack when it began to wait.
    running.push_back(caller);
    return caller->self;
}

void routine::Release(Promise &promise)
{
    // A paused routine counts too if one that it waits for is running, because that one still
    // reaches it through its caller pointer.
    const bool onStack = std::any_of(running.begin(), running.end(), [&](const Promise *inner) { return IsPartOf(inner, promise); });
    if(!onStack || promise.self.done())
        return promise.self.destroy();
    promise.ended = true;
    ended.push_back(&promise);
}

// ---- waiting ----

static void Unlink(Link &link)
{
    link.before->after = link.after;
    link.after->before = link.before;
    // A link that points to itself is in no ring.
    link.before = link.after = &link;
}

static void Append(Link &ring, Link &link)
{
    // The place before the head is the end of the ring, which keeps the order of waiting.
    link.before = ring.before;
    link.after = &ring;
    ring.before->after = &link;
    ring.before = &link;
}

void Waiter::Wait(Promise &waiting, List where, double seconds)
{
    if(where != List::Ready) // a Ready waiter was paused when it began to wait
        waiting.Pause();
    promise = &waiting;
    list = where;
    // Still a span here; Add turns it into a moment on the waiter's clock.
    due = seconds;
    Scheduler::Current().Add(*this);
}

void Waiter::Forget()
{
    if(list != List::None)
        scheduler->Remove(*this);
}

Scheduler::Scheduler() { MakeCurrent(); }

Scheduler::~Scheduler()
{
    // Waiters left over are marked as None, so their destructors don't call a scheduler that is
    // gone.
    BuryEnded();
    for(Link *ring : {&nextFrame, &ready})
        while(ring->after != ring)
            Remove(static_cast<Waiter &>(*ring->after));
    for(Heap *heap : {&scaledHeap, &realHeap})
        while(!heap->empty())
            Remove(*heap->back());
    if(current == this)
        current = nullptr;
}

Scheduler &Scheduler::Current()
{
    if(!current)
    {
        static Scheduler spare; // for routines that run before any game exists
        spare.MakeCurrent();
    }
    return *current;
}

void Scheduler::MakeCurrent() { current = this; }

void Scheduler::Post(std::function<void()> work)
{
    const std::lock_guard lock(mutex);
    posted.push_back(std::move(work));
}

static bool Sooner(double due, unsigned long long order, double otherDue, unsigned long long otherOrder)
{
    // Equal times fall back to the order of waiting.
    return due != otherDue ? due < otherDue : order < otherOrder;
}

// Restores the order of the heap after the waiter at this place has changed.
void Scheduler::Sift(Heap &heap, std::size_t place)
{
    Waiter *const waiter = heap[place];
    const auto sooner = [](const Waiter *a, const Waiter *b) { return Sooner(a->due, a->order, b->due, b->order); };
    // Remove finds a waiter by its place, so each move must record it.
    const auto put = [&](std::size_t at, Waiter *item) { (heap[at] = item)->place = at; };

    // The parent of place 5 is 2, whose children are 5 and 6. The waiter moves up or down, never
    // both.
    for(; place > 0 && sooner(waiter, heap[(place - 1) / 2]); place = (place - 1) / 2)
        put(place, heap[(place - 1) / 2]);
    for(std::size_t child; (child = 2 * place + 1) < heap.size(); place = child)
    {
        if(child + 1 < heap.size() && sooner(heap[child + 1], heap[child]))
            ++child;
        if(!sooner(heap[child], waiter))
            break;
        put(place, heap[child]);
    }
    put(place, waiter);
}

void Scheduler::Add(Waiter &waiter)
{
    waiter.scheduler = this;
    waiter.order = count++;
    if(waiter.list == Waiter::List::Frame)
        return Append(nextFrame, waiter);
    if(waiter.list == Waiter::List::Ready)
        return Append(ready, waiter);

    const bool game = waiter.list == Waiter::List::Scaled;
    Heap &heap = game ? scaledHeap : realHeap;
    // With 12 seconds on the clock, Seconds(0.5) is due at 12.5.
    waiter.due += game ? scaled : real;
    heap.push_back(&waiter);
    Sift(heap, heap.size() - 1);
}

void Scheduler::Remove(Waiter &waiter)
{
    if(waiter.list == Waiter::List::Frame || waiter.list == Waiter::List::Ready)
        Unlink(waiter);
    else
    {
        Heap &heap = waiter.list == Waiter::List::Scaled ? scaledHeap : realHeap;
        const std::size_t place = waiter.place;
        // The last waiter fills the gap. It may come from another branch, so Sift has to try both
        // directions.
        heap[place] = heap.back();
        heap.pop_back();
        if(place < heap.size())
            Sift(heap, place);
    }
    waiter.list = Waiter::List::None;
}

// ---- a frame ----

void Scheduler::Step(double realSeconds)
{
    MakeCurrent();
    BuryEnded();
    // At speed 0 the scaled clock stands still while the real one goes on.
    frame = realSeconds * speed;
    real += realSeconds;
    scaled += frame;

    std::vector<std::function<void()>> work;
    {
        const std::lock_guard lock(mutex);
        // The work runs without the lock, so it may call Post itself; what it posts waits for the
        // next step.
        work.swap(posted);
    }
    for(auto &item : work)
        item();

    ResumeAll(ready);
    ResumeAll(nextFrame);
    ResumeDue(scaledHeap, scaled);
    ResumeDue(realHeap, real);
    // Once more, for values that arrived while this frame's routines ran.
    ResumeAll(ready);
}

void Scheduler::Resume(Waiter &waiter)
{
    Promise &promise = *waiter.promise;
    // Must come before resuming, which can destroy the waiter along with the co_await expression.
    Remove(waiter);
    if(HasEnded(&promise))
        return;
    running.push_back(&promise);
    promise.self.resume();
    BuryEnded();
}

// Resumes only the routines that were waiting before the call. One that waits again continues in the next frame.
void Scheduler::ResumeAll(Link &ring)
{
    // Waiters added from here on get this number or a higher one, which ends the loop.
    const unsigned long long now = count;
    while(ring.after != &ring && static_cast<Waiter &>(*ring.after).order < now)
        Resume(static_cast<Waiter &>(*ring.after));
}

void Scheduler::ResumeDue(Heap &heap, double now)
{
    // Without this limit, a loop around Seconds(0) would keep the step from ending.
    const unsigned long long begin = count;
    while(!heap.empty() && heap[0]->due <= now && heap[0]->order < begin)
        Resume(*heap[0]);
}

void Scheduler::BuryEnded()
{
    if(!running.empty())
        return;
    while(!ended.empty())
    {
        Promise *const promise = ended.back();
        ended.pop_back();
        promise->self.destroy();
    }
}

// ---- scopes and helpers ----

void Scope::Run(Task<> task)
{
    if(task.Done())
        return;
    if(tasks.size() >= tidyAt)
    {
        std::erase_if(tasks, [](const Task<> &t) { return t.Done(); });
        // With 20 routines still going, the next tidying comes at 40, so its cost stays small per
        // added routine.
        tidyAt = std::max<std::size_t>(16, 2 * tasks.size());
    }
    tasks.push_back(std::move(task));
}

void Scope::Cancel()
{
    while(!tasks.empty()) // a routine's end may start another one
    {
        // Swapped out first, because destroying a routine may run code that changes the scope's
        // list.
        std::vector<Task<>> going;
        going.swap(tasks);
    }
}

std::size_t Scope::Running() const
{
    return std::count_if(tasks.begin(), tasks.end(), [](const Task<> &t) { return !t.Done(); });
}

Task<> Until(std::function<bool()> condition)
{
    while(!condition())
        co_await NextFrame();
}

Task<> After(double seconds) { co_await Seconds(seconds); }
Task<> AfterReal(double seconds) { co_await RealSeconds(seconds); }

Task<bool> Within(double realSeconds, Task<> task)
{
    // The unfinished task is cancelled when the FirstOf object goes at the end of this statement.
    // If both are done, the lower index wins, so the task counts as in time.
    const std::size_t first = co_await FirstOf(std::move(task), AfterReal(realSeconds));
    co_return first == 0;
}
