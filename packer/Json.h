/*
 * Reads authored JSON and refuses what it does not expect. ReadJson parses a file, and a Fields is
 * put around an object in it. The getters all reach the object through Find, which notes the word
 * as asked for; Done then refuses words without such a note, so it has to follow the last getter.
 * Fields holds only a reference to the object, which must outlive it.
 */
#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Space.h"
#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

using Json = nlohmann::ordered_json;

// An object of an authored file. Every error is an exception that names the file and the field. A field that was not read before Done is
// called is an error too, so that misspelt ones are noticed.
class Fields
{
public:
    Fields(const Json &object, std::string where) : where(std::move(where)), object(object)
    {
        if(!object.is_object())
            Refuse("is no object");
    }

    const std::string where; // "toys.json: duck"

    [[noreturn]] void Refuse(const std::string &why) const { throw std::runtime_error(where + " " + why); }
    void Done() const
    {
        for(const auto &[word, value] : object.items())
            if(!asked.contains(word))
                Refuse("has an unknown word \"" + word + "\"");
    }

    bool Has(const char *word) const { return Find(word) != nullptr; }
    // Notes the word even if it is absent. The pointer leads into the object, not into this
    // Fields, and stays valid as long as the object does.
    const Json *Find(const char *word) const
    {
        asked.insert(word);
        const auto at = object.find(word);
        return at == object.end() ? nullptr : &*at;
    }
    const Json &Need(const char *word) const
    {
        if(const Json *value = Find(word))
            return *value;
        Refuse(std::string("needs \"") + word + "\"");
    }
    // The fallback only replaces an absent field. One with a value of the wrong type is refused.
    template <class T> T Get(const char *word, T fallback) const
    {
        const Json *value = Find(word);
        return value ? As<T>(*value, word) : fallback;
    }
    template <class T> T Get(const char *word) const { return As<T>(Need(word), word); }
    // A single value is accepted as a list of one.
    template <class T> std::vector<T> List(const char *word) const
    {
        const Json *value = Find(word);
        // With numbers, 3 gives {3} and [1, 2] gives {1, 2}. An absent field gives the same as an
        // empty list.
        return !value ? std::vector<T>() : value->is_array() ? As<std::vector<T>>(*value, word) : std::vector<T>{As<T>(*value, word)};
    }
    Vec3 Vector(const char *word, Vec3 fallback = {}) const // x and y, or all three
    {
        if(!Has(word))
            return fallback;
        const auto n = Get<std::vector<float>>(word);
        if(n.size() != 2 && n.size() != 3)
            Refuse(std::string("\"") + word + "\" has not 2 or 3 numbers");
        // [4, 5] becomes (4, 5, 0).
        return Vec3(n[0], n[1], n.size() > 2 ? n[2] : 0);
    }
    Color Colour(const char *word, Color fallback = {}) const { return Has(word) ? ToColour(Get<std::string>(word)) : fallback; }
    Color ToColour(const std::string &text) const // "#rrggbb" or "#rrggbbaa"
    {
        char *end = nullptr;
        const unsigned long value = text.starts_with('#') ? std::strtoul(text.c_str() + 1, &end, 16) : 0;
        // end is still null if the '#' is missing, and points at the first character that is no
        // hexadecimal digit if there is one.
        if(!end || *end || (text.size() != 7 && text.size() != 9))
            Refuse("has no colour \"" + text + "\"");
        // "#ff800080" loses its last two digits by the shift, which leaves ff8000; they are 128
        // and give an alpha of about 0.5.
        return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, float(value & 255) / 255);
    }

private:
    template <class T> T As(const Json &value, const char *word) const
    {
        try
        {
            return value.get<T>();
        }
        catch(const Json::exception &)
        {
            Refuse(std::string("has something else than expected in \"") + word + "\": " + value.dump());
        }
    }

    const Json &object;
    // Mutable, since the getters are const but have to note their words.
    mutable std::set<std::string> asked;
};

inline Json ReadJson(const std::string &path)
{
    std::ifstream file(path);
    if(!file)
        throw std::runtime_error(path + ": cannot be read");
    try
    {
        return Json::parse(file);
    }
    catch(const Json::exception &error)
    {
        // The parser's message knows only the position in the text, so the path is put before it.
        throw std::runtime_error(path + ": " + error.what());
    }
}
