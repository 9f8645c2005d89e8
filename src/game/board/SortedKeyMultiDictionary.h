#pragma once
#include <algorithm>
#include <iterator>
#include <map>
#include <vector>

// A map with several values per key. Keys are iterated in ascending order and can also be accessed by index.
template <class Key, class Value> class SortedKeyMultiDictionary
{
public:
    using Range = std::vector<Value>; // the values of a key in insertion order

    int Count() const { return int(runs.size()); }
    int TotalCount() const
    {
        int count = 0;
        for(const auto &[key, values] : runs)
            count += int(values.size());
        return count;
    }
    bool Contains(const Key &key) const { return runs.contains(key); }
    bool Contains(const Key &key, const Value &value) const
    {
        const Range &values = (*this)[key];
        return std::find(values.begin(), values.end(), value) != values.end();
    }
    const Range &operator[](const Key &key) const
    {
        static const Range none;
        const auto at = runs.find(key);
        return at == runs.end() ? none : at->second;
    }

    bool TryGetValue(const Key &key, Range &range) const
    {
        range = (*this)[key];
        return !range.empty();
    }
    std::vector<Key> Keys() const
    {
        std::vector<Key> keys;
        for(const auto &[key, values] : runs)
            keys.push_back(key);
        return keys;
    }
    std::vector<Key> KeysArray() const { return Keys(); }

    void Add(const Key &key, const Value &value) { runs[key].push_back(value); }
    bool Remove(const Key &key, const Value &value) // removes the first equal value, and the key with its last value
    {
        const auto at = runs.find(key);
        if(at == runs.end())
            return false;
        const auto found = std::find(at->second.begin(), at->second.end(), value);
        if(found == at->second.end())
            return false;
        at->second.erase(found);
        if(at->second.empty())
            runs.erase(at);
        return true;
    }
    bool RemoveAll(const Key &key) { return runs.erase(key) > 0; }
    void Clear() { runs.clear(); }

    // Index of the key, of the largest key that is not above it, and of the smallest key that is not below it. -1 if there is none.
    int IndexOfKey(const Key &key) const { return Contains(key) ? Position(runs.find(key)) : -1; }
    int IndexOfMinKey(const Key &key) const { return Position(runs.upper_bound(key)) - 1; }
    int IndexOfMaxKey(const Key &key) const
    {
        const auto at = runs.lower_bound(key);
        return at == runs.end() ? -1 : Position(at);
    }
    Key KeyOfIndex(int index) const { return index < 0 || index >= Count() ? Key() : std::next(runs.begin(), index)->first; }

    auto begin() const { return runs.begin(); }
    auto end() const { return runs.end(); }

private:
    int Position(typename std::map<Key, Range>::const_iterator at) const { return int(std::distance(runs.begin(), at)); }

    std::map<Key, Range> runs;
};
