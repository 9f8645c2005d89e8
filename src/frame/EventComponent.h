#pragma once
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include <functional>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

// Delivers events to subscribers in the order of subscription. Events are plain structs: those that concern several parts of the game are
// in GameEvents.h, the others beside their senders.
//
//   GameEntry::Event().Subscribe(*this, &StarChest::OnLevelComplete);
//   GameEntry::Event().Fire(LevelCompleteEventArg{win});
class EventComponent
{
public:
    EventComponent();
    ~EventComponent();

    // The subscriber must be Trackable. The subscription ends when it is destroyed or, for a screen, closed. Hidden screens receive no
    // events. Subscribing the same handler twice has no effect. A handler may omit the argument: Subscribe<GoldUpdateEventArg>(*this,
    // &Home::ShowGold).
    template <class T, class Owner, class E> void Subscribe(T &subscriber, void (Owner::*handler)(const E &))
    {
        Add(typeid(E), std::make_shared<Method<T, E, decltype(handler)>>(subscriber, handler));
    }
    template <class E, class T, class Owner> void Subscribe(T &subscriber, void (Owner::*handler)())
    {
        Add(typeid(E), std::make_shared<Method<T, E, decltype(handler)>>(subscriber, handler));
    }
    template <class T, class Owner, class E> void Unsubscribe(T &subscriber, void (Owner::*handler)(const E &))
    {
        Remove(typeid(E), Method<T, E, decltype(handler)>(subscriber, handler));
    }
    template <class E, class T, class Owner> void Unsubscribe(T &subscriber, void (Owner::*handler)())
    {
        Remove(typeid(E), Method<T, E, decltype(handler)>(subscriber, handler));
    }

    // Thread-safe. Events are delivered in order on the main thread in the next frame.
    template <class E> void Fire(E event)
    {
        Queue([this, event = std::move(event)] { FireNow(event); });
    }
    // Delivers the event immediately, ahead of queued events.
    template <class E> void FireNow(const E &event) { Call(typeid(E), &event); }

private:
    struct Handler
    {
        virtual ~Handler() = default;
        virtual bool Ended() const = 0;
        virtual bool Is(const Handler &other) const = 0;
        virtual void Call(const void *event) const = 0;
    };
    template <class T, class E, class Function> struct Method final : Handler
    {
        Method(T &subscriber, Function function) : subscriber(subscriber), function(function) {}
        bool Ended() const override { return !subscriber; }
        bool Is(const Handler &other) const override
        {
            const auto *same = dynamic_cast<const Method *>(&other);
            return same && same->subscriber.Get() == subscriber.Get() && same->function == function;
        }
        void Call(const void *event) const override
        {
            T &one = *subscriber;
            if constexpr(requires { one.IsShowing(); })
                if(!one.IsShowing())
                    return;
            if constexpr(std::is_invocable_v<Function, T &, const E &>)
                (one.*function)(*static_cast<const E *>(event));
            else
                (one.*function)();
        }
        Weak<T> subscriber;
        Function function;
    };
    using Handlers = std::vector<std::shared_ptr<const Handler>>;

    void Add(std::type_index event, std::shared_ptr<const Handler> handler);
    void Remove(std::type_index event, const Handler &handler);
    void Queue(std::function<void()> delivery);
    void Call(std::type_index type, const void *event);
    Task<> Deliver();

    std::unordered_map<std::type_index, Handlers> handlers;
    std::mutex mutex;
    std::vector<std::function<void()>> queue;
    Task<> delivering;
    GameEntry::Registered<EventComponent> registered{*this};
};
