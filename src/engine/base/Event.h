#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

// Handlers, called in the order in which they were added. Set replaces them all. Add keeps one for each owner, however often it is called.
// Handlers may change the list, or destroy the event's owner, while they run.
template <class... Args> class Event
{
public:
    using Handler = std::function<void(Args...)>;

    void Set(Handler handler)
    {
        Clear();
        if(handler)
            Add(nullptr, std::move(handler));
    }
    void Add(const void *owner, Handler handler)
    {
        Remove(owner);
        List().push_back({owner, std::make_shared<Handler>(std::move(handler))});
    }
    void Remove(const void *owner)
    {
        if(entries)
            std::erase_if(*entries, [&](const Entry &entry) { return entry.owner == owner; });
    }
    void Clear()
    {
        if(entries)
            entries->clear();
    }
    bool Empty() const { return !entries || entries->empty(); }

    void Fire(Args... args) const
    {
        if(Empty())
            return;
        const auto list = entries; // outlives the event
        const std::vector<Entry> now = *list;
        for(const Entry &entry : now)
            if(std::any_of(list->begin(), list->end(), [&](const Entry &e) { return e.handler == entry.handler; }))
                (*entry.handler)(args...);
    }

private:
    struct Entry
    {
        const void *owner;
        std::shared_ptr<Handler> handler;
    };
    std::vector<Entry> &List()
    {
        if(!entries)
            entries = std::make_shared<std::vector<Entry>>();
        return *entries;
    }
    std::shared_ptr<std::vector<Entry>> entries; // most objects have none
};
