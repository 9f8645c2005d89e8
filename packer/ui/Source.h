#pragma once
#include "engine/base/Geometry.h"
#include <functional>
#include <initializer_list>
#include <memory>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// An error in a content file. The message names the place and what is expected there.
class Mistake : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

// An XML file of the content, with the line numbers of its elements.
struct Source
{
    // `edit` may change the text before it is parsed, but not its length.
    static std::shared_ptr<const Source> Read(const std::string &file, const std::string &shown,
                                              const std::function<void(std::string &)> &edit = {});

    std::string shown, text;
    pugi::xml_document xml;
};

// An element of such a file. Reading an attribute checks it; an invalid value throws a Mistake that names file, line and element.
class Node
{
public:
    Node() = default;
    Node(const Source &source, pugi::xml_node xml) : source(&source), xml(xml) {}
    explicit operator bool() const { return bool(xml); }

    std::string_view Tag() const { return xml.name(); }
    bool Has(const char *name) const { return bool(xml.attribute(name)); }
    std::string Text(const char *name, std::string_view fallback = {}) const;
    std::string Inherited(const char *name) const; // its own or that of the nearest element around it
    float Number(const char *name, float fallback) const;
    Vec2 Pair(const char *name, Vec2 fallback) const; // "20 30", or one number for both
    std::vector<float> Numbers(const char *name) const;
    std::vector<std::string> Words(const char *name) const;
    Color Paint(const char *name, Color fallback) const; // "#ffcc00", "#fff", "none"
    std::vector<Color> Paints(const char *name) const;
    template <class T> T OneOf(const char *name, T fallback, std::initializer_list<std::pair<const char *, T>> choices) const
    {
        if(!Has(name))
            return fallback;
        std::string names;
        for(const auto &[word, value] : choices)
        {
            if(Text(name) == word)
                return value;
            names += names.empty() ? word : std::string(", ") + word;
        }
        Fail(std::string(name) + "=\"" + Text(name) + "\": expected " + names);
    }
    void Allow(std::string_view names) const; // throws a Mistake for any other attribute; "name*" allows all that begin so

    std::vector<Node> Children() const; // elements only
    std::string Words() const;          // all text inside, lines joined by a blank
    std::string Own() const;            // only the text directly in it
    std::string Xml() const;            // as written in the file
    int Line() const;
    std::string Place() const; // "file:12: <text id="Title">"
    [[noreturn]] void Fail(const std::string &reason) const;

    const Source *source = nullptr;
    pugi::xml_node xml;
};

std::vector<std::string> SplitWords(std::string_view text);
