/*
 * Keeps the entries in a vector in the order they were added, and a hash map from each key to its
 * index there. Lookups use the map, iteration the vector, so every change must keep the two in
 * step.
 */
#pragma once
#include <unordered_map>
#include <utility>
#include <vector>

// A map that is iterated in the order in which its keys were added.
template <class Key, class Value> class OrderedMap
{
public:
    using Entry = std::pair<const Key, Value>;

    Value &operator[](const Key &key)
    {
        if(const auto at = places.find(key); at != places.end())
            return entries[at->second].second;
        places.emplace(key, entries.size());
        // The reference lasts only until another key is added or one is removed, as both can move
        // the entries.
        return entries.emplace_back(key, Value()).second;
    }
    Value *Find(const Key &key)
    {
        const auto at = places.find(key);
        return at == places.end() ? nullptr : &entries[at->second].second;
    }
    const Value *Find(const Key &key) const { return const_cast<OrderedMap *>(this)->Find(key); }
    bool Contains(const Key &key) const { return places.contains(key); }

    bool Remove(const Key &key)
    {
        const auto at = places.find(key);
        if(at == places.end())
            return false;
        // The const keys cannot be assigned, which rules out erasing in place. Later entries move
        // up, so the places are rebuilt: without b, c in a, b, c goes from 2 to 1.
        std::vector<Entry> rest;
        rest.reserve(entries.size());
        for(auto &entry : entries)
            if(entry.first != key)
                rest.emplace_back(entry.first, std::move(entry.second));
        entries.swap(rest);
        places.clear();
        for(std::size_t i = 0; i < entries.size(); ++i)
            places.emplace(entries[i].first, i);
        return true;
    }
    void Clear()
    {
        entries.clear();
        places.clear();
    }

    std::size_t Size() const { return entries.size(); }
    bool Empty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<Entry> entries;
    std::unordered_map<Key, std::size_t> places;
};
