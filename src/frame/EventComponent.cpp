/*
 * Keeps a list of handlers for each event type and calls them when an event arrives. Fire puts a
 * delivery into the queue, and the Deliver routine empties that queue once a frame; FireNow goes
 * straight to Call. The mutex guards the queue alone, so subscribing and delivering belong on one
 * thread.
 */
#include "frame/EventComponent.h"
#include "engine/base/Log.h"
#include <algorithm>

EventComponent::EventComponent() { delivering = Deliver(); }
EventComponent::~EventComponent() = default;

void EventComponent::Add(std::type_index event, std::shared_ptr<const Handler> handler)
{
    // Dropping ended subscriptions here keeps the list from growing as subscribers come and go.
    Handlers &list = handlers[event];
    std::erase_if(list, [](const auto &one) { return one->Ended(); });
    if(std::none_of(list.begin(), list.end(), [&](const auto &one) { return one->Is(*handler); }))
        list.push_back(std::move(handler));
}

void EventComponent::Remove(std::type_index event, const Handler &handler)
{
    std::erase_if(handlers[event], [&](const auto &one) { return one->Is(handler); });
}

void EventComponent::Queue(std::function<void()> delivery)
{
    const std::lock_guard lock(mutex);
    queue.push_back(std::move(delivery));
}

Task<> EventComponent::Deliver()
{
    for(;;)
    {
        co_await NextFrame();
        std::vector<std::function<void()>> now;
        {
            const std::lock_guard lock(mutex);
            // Swapping lets the deliveries run without the lock, so a handler can call Fire; its
            // event waits for the next frame.
            now.swap(queue);
        }
        for(const auto &delivery : now)
            delivery();
    }
}

// Handlers may add and remove subscriptions meanwhile. An exception in one does not stop the others.
void EventComponent::Call(std::type_index type, const void *event)
{
    const auto at = handlers.find(type);
    if(at == handlers.end())
        return;
    const Handlers now = at->second;
    for(const auto &handler : now)
    {
        // The copy may hold handlers that an earlier one has just removed, so each is looked up
        // again in the live list.
        const Handlers &still = handlers[type];
        if(handler->Ended() || std::find(still.begin(), still.end(), handler) == still.end())
            continue;
        try
        {
            handler->Call(event);
        }
        catch(...)
        {
            Log::Exception(type.name(), std::current_exception());
        }
    }
}
