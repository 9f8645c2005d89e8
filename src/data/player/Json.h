#pragma once
#include "data/player/Clamp.h"
#include <concepts>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Converts records to and from JSON. A record lists its stored members once:
//
//   static void Members(auto &&member)
//   {
//       member("hpMax", &PlayerHpData::hpMax);
//       member("hp", &PlayerHpData::hp);
//   }
//
// Members may be numbers, texts, lists, maps, other records and rows of tables.
//
// Stored values cannot be trusted. If a record has a public ClampValues(), it is called after every read, whether the text comes from
// the save or from the server, and also for nested records:
//
//   void ClampValues()
//   {
//       ClampTo(round, 1, lastRound);
//       ClampCount(tickets);
//   }
namespace Json
{
template <class T> std::string Write(const T &record);

// Throws if the text is not a JSON object or array. Missing and unknown members are ignored. A member of the wrong type keeps its value and
// is reported in the result.
template <class T> std::vector<std::string> Read(std::string_view text, T &record);

// ---- implementation ----

template <class T>
concept Record = requires
{
    T::Members([](auto...) {});
};
template <class T>
concept Row = requires
{
    T::Columns([](auto...) {});
};
template <class T>
concept Map = requires
{
    typename T::mapped_type;
};
template <class T>
concept Integer = std::is_integral_v<T> || std::is_enum_v<T>;

template <class T> void EachMember(auto &&member)
{
    if constexpr(Record<T>)
        T::Members(member);
    else
        T::Columns(member);
}

class Writer
{
public:
    std::string text;

    template <class T> void Put(const T &value)
    {
        if constexpr(std::is_same_v<T, bool>)
            text += value ? "true" : "false";
        else if constexpr(Integer<T>)
            WriteInteger((long long)value);
        else if constexpr(std::is_floating_point_v<T>)
            WriteFloat(value);
        else if constexpr(std::is_same_v<T, std::string>)
            WriteString(value);
        else if constexpr(Map<T>)
        {
            text += '{';
            for(const auto &[key, entry] : value)
                if constexpr(Integer<typename T::key_type>)
                    Member(std::to_string((long long)key), entry);
                else
                    Member(key, entry);
            Close('}');
        }
        else if constexpr(Record<T> || Row<T>)
        {
            text += '{';
            EachMember<T>([&](const char *name, auto member) { Member(name, value.*member); });
            Close('}');
        }
        else
        {
            text += '[';
            for(const auto &entry : value)
            {
                Put(entry);
                text += ',';
            }
            Close(']');
        }
    }

private:
    template <class T> void Member(std::string_view name, const T &value)
    {
        WriteString(name);
        text += ':';
        Put(value);
        text += ',';
    }
    void WriteInteger(long long value);
    void WriteFloat(float value);
    void WriteFloat(double value);
    void WriteString(std::string_view value);
    void Close(char bracket); // replaces a trailing comma
};

// A parsed value. Asking for the wrong type throws an exception that names the expected type.
class Value
{
public:
    explicit Value(const void *node = nullptr) : node(node) {}

    bool Exists() const; // null counts as missing
    bool Bool() const;
    long long AsInteger(long long min, long long max) const;
    double Number() const;
    const std::string &Text() const;
    std::vector<Value> Entries() const;
    std::vector<std::pair<std::string, Value>> Members() const;
    Value Member(const char *name) const;

private:
    const void *node; // a node of the JSON library
};

class Reader
{
public:
    explicit Reader(std::string_view text);
    ~Reader();
    Reader(const Reader &) = delete;

    Value root;
    std::vector<std::string> errors;

    template <class T> void Get(const Value &json, T &value)
    {
        if constexpr(std::is_same_v<T, bool>)
            value = json.Bool();
        else if constexpr(std::is_enum_v<T>)
            value = T(json.AsInteger(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
        else if constexpr(std::is_integral_v<T>)
            value = T(json.AsInteger(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
        else if constexpr(std::is_floating_point_v<T>)
            value = T(json.Number());
        else if constexpr(std::is_same_v<T, std::string>)
            value = json.Text();
        else if constexpr(Map<T>)
        {
            T map;
            for(const auto &[name, entry] : json.Members())
                Get(entry, map[Key<typename T::key_type>(name)]);
            value = std::move(map);
        }
        else if constexpr(Record<T> || Row<T>)
        {
            EachMember<T>([&](const char *name, auto member) {
                try
                {
                    if(const Value own = json.Member(name); own.Exists())
                        Get(own, value.*member);
                }
                catch(const std::runtime_error &error)
                {
                    errors.push_back(name + std::string(": ") + error.what());
                }
            });
            if constexpr(requires { value.ClampValues(); })
                value.ClampValues();
        }
        else
        {
            T list;
            for(const Value &entry : json.Entries())
                Get(entry, list.emplace_back());
            value = std::move(list);
        }
    }

private:
    static long long Number(const std::string &key);
    template <class T> static T Key(const std::string &name)
    {
        if constexpr(Integer<T>)
            return T(Number(name));
        else
            return name;
    }
    const void *parsed;
};
}

template <class T> std::string Json::Write(const T &record)
{
    Writer writer;
    writer.Put(record);
    return std::move(writer.text);
}

template <class T> std::vector<std::string> Json::Read(std::string_view text, T &record)
{
    Reader reader(text);
    reader.Get(reader.root, record);
    return std::move(reader.errors);
}
