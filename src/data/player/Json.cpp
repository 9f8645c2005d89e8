/*
 * Does the type-independent work behind the templates that convert records to and from JSON.
 * Writer appends each value to one growing text. Reader parses a text into a tree that it owns,
 * and Value is a bare pointer into that tree, so no Value may outlive its Reader. Type errors are
 * thrown as runtime_error, which Reader::Get catches for each member of a record.
 */
#include "data/player/Json.h"
#include "engine/base/Text.h"
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

// Records are written many times a second, so their text is put together directly; reading is left to the library.

void Json::Writer::WriteInteger(long long value)
{
    char digits[24];
    text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

// Writes the shortest digits that read back as the same T, so a float 0.1 does not turn into
// 0.10000000149011612. JSON has no infinity or NaN; they become 0.
template <class T> static void Append(std::string &text, T value)
{
    char digits[40];
    text.append(digits, std::to_chars(digits, std::end(digits), std::isfinite(value) ? value : 0).ptr);
}

void Json::Writer::WriteFloat(float value) { Append(text, value); }
void Json::Writer::WriteFloat(double value) { Append(text, value); }

void Json::Writer::WriteString(std::string_view value)
{
    text += '"';
    for(const char c : value)
        if(c == '"' || c == '\\')
            (text += '\\') += c;
        else if((unsigned char)c < ' ')
        {
            static constexpr char hex[] = "0123456789abcdef";
            ((text += "\\u00") += hex[c >> 4]) += hex[c & 15];
        }
        else
            text += c;
    text += '"';
}

void Json::Writer::Close(char bracket)
{
    // Each entry leaves a comma behind, so "[1,2," becomes "[1,2]", while an empty "[" just gains
    // its bracket. The opening bracket must already be in the text.
    if(text.back() == ',')
        text.back() = bracket;
    else
        text += bracket;
}

using Node = nlohmann::json;
// Turns a missing member into a JSON null, so the accessors need no null check of their own.
static const Node &Of(const void *node)
{
    static const Node nothing;
    return node ? *static_cast<const Node *>(node) : nothing;
}

static const Node &Expect(const void *node, bool (Node::*is)() const noexcept, const char *what)
{
    const Node &json = Of(node);
    if(!(json.*is)())
        throw std::runtime_error(std::string(what) + " is expected");
    return json;
}

bool Json::Value::Exists() const { return !Of(node).is_null(); }
bool Json::Value::Bool() const { return Expect(node, &Node::is_boolean, "true or false").get<bool>(); }
double Json::Value::Number() const { return Expect(node, &Node::is_number, "a number").get<double>(); }
const std::string &Json::Value::Text() const { return Expect(node, &Node::is_string, "a text").get_ref<const std::string &>(); }

long long Json::Value::AsInteger(long long min, long long max) const
{
    const Node &json = Expect(node, &Node::is_number_integer, "a whole number");
    const auto value = json.get<long long>();
    // An unsigned number too large for long long wraps: 18446744073709551615 arrives as -1 and
    // would pass the range check of an int.
    if(value < min || value > max || (json.is_number_unsigned() && value < 0))
        throw std::runtime_error(Format("a number from {0} to {1} is expected", min, max));
    return value;
}

std::vector<Json::Value> Json::Value::Entries() const
{
    std::vector<Value> entries;
    for(const Node &entry : Expect(node, &Node::is_array, "a list"))
        entries.emplace_back(&entry);
    return entries;
}

std::vector<std::pair<std::string, Json::Value>> Json::Value::Members() const
{
    std::vector<std::pair<std::string, Value>> members;
    for(const auto &[name, value] : Expect(node, &Node::is_object, "an object").items())
        members.emplace_back(name, Value(&value));
    return members;
}

Json::Value Json::Value::Member(const char *name) const
{
    const Node &json = Expect(node, &Node::is_object, "an object");
    const auto member = json.find(name);
    // A missing name is no error here; Exists() then tells Reader::Get to keep the member's
    // present value.
    return Value(member == json.end() ? nullptr : &*member);
}

Json::Reader::Reader(std::string_view text)
{
    // With exceptions off, broken text yields a discarded value, which fails the same check as a
    // bare number or text. The unique_ptr frees the tree if that check throws, because the
    // destructor does not run then.
    auto json = std::make_unique<Node>(Node::parse(text, nullptr, false));
    if(!json->is_object() && !json->is_array())
        throw std::runtime_error("no JSON");
    root = Value(parsed = json.release());
}

Json::Reader::~Reader() { delete static_cast<const Node *>(parsed); }

long long Json::Reader::Number(const std::string &key)
{
    long long number = 0;
    // The whole key must be consumed, so "12a" is refused. An empty key would pass that comparison
    // and needs its own test.
    if(std::from_chars(key.data(), key.data() + key.size(), number).ptr != key.data() + key.size() || key.empty())
        throw std::runtime_error("a number is expected, not \"" + key + "\"");
    return number;
}
