#pragma once
#include <coroutine>
#include <cstddef>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

// Routines are coroutines. A Task runs at once up to its first wait and continues inside Scheduler::Step. The owner of the Task owns the
// routine: destroying the Task cancels the routine where it waits and destroys its locals.
//
//   Task<> Blink(Lamp &lamp) { for(;;) { lamp.Toggle(); co_await Seconds(0.5); } }
//   scope.Run(Blink(lamp));          ends with the scope
//   Task<> blink = Blink(lamp);      ends with the variable, or when another routine is assigned
//
// For g++ 12: arguments by value; no capturing lambda as a coroutine; in co_await no {}, no lambda with copies; no "a && co_await b".

class Scheduler;

namespace routine
{
// What the scheduler needs to know of every routine.
struct Promise
{
    std::coroutine_handle<> self;
    Promise *caller = nullptr; // the routine that waits for this one
    std::exception_ptr error;
    bool ended = false; // destroyed by its owner while it was running: it is never resumed

    void Begin(std::coroutine_handle<> handle);
    void Pause();                     // marks it as waiting
    std::coroutine_handle<> Finish(); // returns the coroutine to resume next
    void unhandled_exception() { error = std::current_exception(); }
    std::suspend_never initial_suspend() const noexcept { return {}; }
};

// Destroys a routine: at once where it waits, after its current step where it is running.
void Release(Promise &promise);

struct FinalWait
{
    bool await_ready() const noexcept { return false; }
    template <class P> std::coroutine_handle<> await_suspend(std::coroutine_handle<P> handle) const noexcept
    {
        return handle.promise().Finish();
    }
    void await_resume() const noexcept {}
};

template <class T> struct ValuePromise : Promise
{
    std::optional<T> value;
    template <class V> void return_value(V &&v) { value.emplace(std::forward<V>(v)); }
    T Take() { return std::move(*value); }
};
template <> struct ValuePromise<void> : Promise
{
    void return_void() {}
    void Take() {}
};

struct Link // of a ring
{
    Link *before = this, *after = this;
};

// Base class of everything that a routine can wait for, other routines excepted. It is part of the waiting coroutine's frame and removes
// itself from the scheduler's lists when that is destroyed.
class Waiter : Link
{
public:
    Waiter() = default;
    Waiter(const Waiter &) = delete;
    Waiter &operator=(const Waiter &) = delete;
    ~Waiter() { Forget(); }
    void Forget(); // stops waiting

protected:
    friend class ::Scheduler;
    enum class List : unsigned char
    {
        None,
        Frame,
        Ready,
        Scaled,
        Real
    };
    void Wait(Promise &promise, List list, double seconds = 0);

private:
    Promise *promise = nullptr;
    Scheduler *scheduler = nullptr;
    double due = 0;
    std::size_t place = 0; // in the heap of its clock
    unsigned long long order = 0;
    List list = List::None;
};
}

template <class T = void> class [[nodiscard]] Task
{
public:
    struct promise_type : routine::ValuePromise<T>
    {
        Task get_return_object()
        {
            auto handle = std::coroutine_handle<promise_type>::from_promise(*this);
            this->Begin(handle);
            return Task(this);
        }
        routine::FinalWait final_suspend() const noexcept { return {}; }
    };

    Task() = default;
    Task(Task &&other) noexcept : promise(std::exchange(other.promise, nullptr)) {}
    Task &operator=(Task &&other) noexcept
    {
        if(this != &other)
        {
            Cancel();
            promise = std::exchange(other.promise, nullptr);
        }
        return *this;
    }
    ~Task() { Cancel(); }

    bool Done() const { return !promise || promise->self.done(); }
    void Cancel()
    {
        if(promise)
            routine::Release(*std::exchange(promise, nullptr));
    }

    struct Awaiter
    {
        promise_type *promise;
        bool await_ready() const { return promise->self.done(); }
        template <class P> void await_suspend(std::coroutine_handle<P> waiting)
        {
            promise->caller = &waiting.promise();
            waiting.promise().Pause();
        }
        T await_resume()
        {
            if(promise->error)
                std::rethrow_exception(promise->error);
            return promise->Take();
        }
    };
    // Waiting for a task returns its value or throws its exception.
    Awaiter operator co_await() const { return {promise}; }

private:
    explicit Task(promise_type *promise) : promise(promise) {}
    template <class... Tasks> friend class FirstOf;
    promise_type *promise = nullptr;
};

// Routines that end together: a screen, a level, the app.
class Scope
{
public:
    Scope() = default;
    Scope(const Scope &) = delete;
    Scope &operator=(const Scope &) = delete;
    ~Scope() { Cancel(); }

    void Run(Task<> task);
    void Cancel(); // also safe from inside one of its routines, which then ends at its next wait
    std::size_t Running() const;

private:
    std::vector<Task<>> tasks;
    std::size_t tidyAt = 16;
};

// co_await NextFrame();
class NextFrame : public routine::Waiter
{
public:
    bool await_ready() const { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> handle) { Wait(handle.promise(), List::Frame); }
    void await_resume() const {}
};

// co_await Seconds(0.5);  game time: stands still while the game is paused, faster or slower with its speed
class Seconds : public routine::Waiter
{
public:
    explicit Seconds(double seconds) : seconds(seconds) {}
    bool await_ready() const { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> handle) { Wait(handle.promise(), List::Scaled, seconds); }
    void await_resume() const {}

private:
    double seconds;
};

// co_await RealSeconds(5);  independent of the game's speed
class RealSeconds : public routine::Waiter
{
public:
    explicit RealSeconds(double seconds) : seconds(seconds) {}
    bool await_ready() const { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> handle) { Wait(handle.promise(), List::Real, seconds); }
    void await_resume() const {}

private:
    double seconds;
};

// co_await Until([&] { return door.IsOpen(); });  continues at once if it is already true
Task<> Until(std::function<bool()> condition);

// A value that a callback provides later: keep a copy, co_await it, and call Set once.
template <class T> class Later
{
    struct State : routine::Waiter
    {
        std::optional<T> value;
        routine::Promise *waiting = nullptr;
        void WakeUp() { this->Wait(*std::exchange(waiting, nullptr), State::List::Ready); }
    };

public:
    void Set(T value) const
    {
        if(state->value)
            return;
        state->value.emplace(std::move(value));
        if(state->waiting)
            state->WakeUp();
    }
    bool Arrived() const { return state->value.has_value(); }

    struct Awaiter
    {
        std::shared_ptr<State> state;
        explicit Awaiter(std::shared_ptr<State> state) : state(std::move(state)) {}
        Awaiter(const Awaiter &) = delete;
        ~Awaiter()
        {
            state->waiting = nullptr;
            state->Forget();
        }
        bool await_ready() const { return state->value.has_value(); }
        template <class P> void await_suspend(std::coroutine_handle<P> handle)
        {
            state->waiting = &handle.promise();
            handle.promise().Pause();
        }
        T await_resume() { return *state->value; }
    };
    Awaiter operator co_await() const { return Awaiter(state); }

private:
    std::shared_ptr<State> state = std::make_shared<State>();
};

// std::size_t which = co_await FirstOf(Answer(), After(5));  the others end when the first one is done
template <class... Tasks> class FirstOf
{
public:
    explicit FirstOf(Tasks... list) { (tasks.push_back(std::move(list)), ...); }
    bool await_ready() const { return Winner() < tasks.size(); }
    template <class P> void await_suspend(std::coroutine_handle<P> handle)
    {
        for(auto &task : tasks)
            task.promise->caller = &handle.promise();
        handle.promise().Pause();
    }
    std::size_t await_resume()
    {
        const std::size_t winner = Winner();
        for(auto &task : tasks)
            task.promise->caller = nullptr;
        if(tasks[winner].promise->error)
            std::rethrow_exception(tasks[winner].promise->error);
        return winner;
    }

private:
    std::size_t Winner() const
    {
        std::size_t i = 0;
        while(i < tasks.size() && !tasks[i].Done())
            ++i;
        return i;
    }
    std::vector<Task<>> tasks;
};
template <class... Tasks> FirstOf(Tasks...) -> FirstOf<Tasks...>;

Task<> After(double seconds); // Seconds and RealSeconds as tasks, for FirstOf
Task<> AfterReal(double seconds);
Task<bool> Within(double realSeconds, Task<> task); // returns false and cancels the task if it takes longer
