#pragma once
#include "engine/base/OrderedMap.h"
#include "frame/PreferenceData.h"
#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

// Reserved: nothing stores a collection under a key of its own yet.

// The JSON form of a list (one type) or of a dictionary (two types). FromJson throws nlohmann::json::exception on any other text.
template <class... Types> struct Serialization;

// {"values":[1,2,3]}
template <class T> struct Serialization<T>
{
    using Collection = std::vector<T>;
    Collection values;

    Collection ToList() const { return values; }
    std::string ToJson() const { return nlohmann::json{{"values", values}}.dump(); }
    static Serialization FromJson(std::string_view text) { return {nlohmann::json::parse(text).at("values").get<Collection>()}; }
};

// {"keys":["a","b"],"values":[1,2]}. Keys without a value and values without a key are dropped.
template <class K, class V> struct Serialization<K, V>
{
    using Collection = OrderedMap<K, V>;
    Collection target;

    Collection ToDictionary() const { return target; }
    std::string ToJson() const
    {
        nlohmann::json json{{"keys", nlohmann::json::array()}, {"values", nlohmann::json::array()}};
        for(const auto &[key, value] : target)
        {
            json["keys"].push_back(key);
            json["values"].push_back(value);
        }
        return json.dump();
    }
    static Serialization FromJson(std::string_view text)
    {
        const nlohmann::json json = nlohmann::json::parse(text);
        const auto keys = json.at("keys").get<std::vector<K>>();
        const auto values = json.at("values").get<std::vector<V>>();
        Serialization result;
        for(std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
            result.target[keys[i]] = values[i];
        return result;
    }
};

// A collection stored as JSON text. Every operation parses the whole text, and every change writes it again.
template <class... Types> class StoredCollection : public PreferenceData
{
public:
    using Record = Serialization<Types...>;
    using Collection = typename Record::Collection;

    explicit StoredCollection(const char *key, Collection defaultValue = {})
        : PreferenceData(key), defaultText(Record{std::move(defaultValue)}.ToJson())
    {
    }

    void SetValue(Collection value) { WriteText(Record{std::move(value)}.ToJson()); }
    void Clear() { SetValue({}); }

    // The first read stores the default.
    std::string ToString() const override
    {
        if(ReadText("").empty())
            WriteText(defaultText);
        return ReadText(defaultText);
    }

    bool ResetValue(std::string_view text) override
    {
        try
        {
            Record::FromJson(text);
        }
        catch(const nlohmann::json::exception &)
        {
            return false;
        }
        WriteText(std::string(text));
        return true;
    }

protected:
    Record Read() const { return Record::FromJson(ToString()); }

private:
    const std::string defaultText;
};

// An index outside the list throws std::out_of_range.
template <class T> class ListData final : public StoredCollection<T>
{
public:
    using StoredCollection<T>::StoredCollection;

    std::vector<T> Value() const { return this->Read().ToList(); }
    int Count() const { return int(Value().size()); }
    T operator[](int index) const { return Value().at(index); }
    bool Contains(const T &item) const
    {
        const std::vector<T> list = Value();
        return std::find(list.begin(), list.end(), item) != list.end();
    }

    void Set(int index, const T &item)
    {
        std::vector<T> list = Value();
        list.at(index) = item;
        this->SetValue(std::move(list));
    }
    void Add(const T &item)
    {
        std::vector<T> list = Value();
        list.push_back(item);
        this->SetValue(std::move(list));
    }
    void Remove(const T &item) // the first equal element
    {
        std::vector<T> list = Value();
        if(const auto found = std::find(list.begin(), list.end(), item); found != list.end())
            list.erase(found);
        this->SetValue(std::move(list));
    }
};

// Keeps its pairs in the order of insertion. Iterate over Value().
template <class K, class V> class DictionaryData final : public StoredCollection<K, V>
{
public:
    using StoredCollection<K, V>::StoredCollection;

    OrderedMap<K, V> Value() const { return this->Read().ToDictionary(); }
    int Count() const { return int(Value().Size()); }
    bool ContainsKey(const K &name) const { return Value().Contains(name); }
    std::vector<K> Keys() const
    {
        std::vector<K> keys;
        for(const auto &pair : Value())
            keys.push_back(pair.first);
        return keys;
    }
    std::vector<V> Values() const
    {
        std::vector<V> values;
        for(const auto &pair : Value())
            values.push_back(pair.second);
        return values;
    }
    bool ContainsValue(const V &value) const
    {
        const std::vector<V> values = Values();
        return std::find(values.begin(), values.end(), value) != values.end();
    }
    bool TryGetValue(const K &name, V &value) const
    {
        const OrderedMap<K, V> pairs = Value();
        const V *found = pairs.Find(name);
        if(found)
            value = *found;
        return found;
    }
    V operator[](const K &name) const // throws std::out_of_range for an unknown key
    {
        V value{};
        if(!TryGetValue(name, value))
            throw std::out_of_range(std::string(this->key) + ": no such key");
        return value;
    }

    void Add(const K &name, const V &value) // throws std::invalid_argument for a key that is present
    {
        if(ContainsKey(name))
            throw std::invalid_argument(std::string(this->key) + ": duplicate key");
        Set(name, value);
    }
    void Set(const K &name, const V &value) // moves the pair to the end
    {
        OrderedMap<K, V> pairs = Value();
        pairs.Remove(name);
        pairs[name] = value;
        this->SetValue(std::move(pairs));
    }
    void Remove(const K &name)
    {
        OrderedMap<K, V> pairs = Value();
        pairs.Remove(name);
        this->SetValue(std::move(pairs));
    }
};
