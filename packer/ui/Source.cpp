/*
 * Loads an XML file and reads typed values from its elements, turning whatever does not fit into a
 * Mistake that names the place. Source::Read keeps the parsed text beside the document, because
 * line numbers are counted in that text from the offsets that pugixml reports. A Node only points
 * at its Source, so the shared pointer from Read must outlive the nodes made from it. The
 * attribute readers build on one another, from Text over Numbers to Number and Pair, and end in
 * Fail when a value is malformed.
 */
#include "packer/ui/Source.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <sstream>

std::vector<std::string> SplitWords(std::string_view text)
{
    // Extraction skips any run of white space, line breaks included. Blank text therefore gives no
    // words, and no word is ever empty, which Paints relies on when it looks past the first
    // character.
    std::istringstream in{std::string(text)};
    std::vector<std::string> words;
    for(std::string word; in >> word;)
        words.push_back(word);
    return words;
}

static int LineAt(const std::string &text, std::ptrdiff_t offset)
{
    return 1 + int(std::count(text.begin(), text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, text.size()), '\n'));
}

std::shared_ptr<const Source> Source::Read(const std::string &file, const std::string &shown,
                                           const std::function<void(std::string &)> &edit)
{
    Bytes bytes;
    if(!ReadFile(file, bytes))
        throw Mistake(shown + ": cannot be read");
    auto source = std::make_shared<Source>();
    source->shown = shown;
    source->text.assign(bytes.begin(), bytes.end());
    // The edit has to come before parsing, so that the document and the offsets into the kept text
    // agree.
    if(edit)
        edit(source->text);
    const pugi::xml_parse_result result = source->xml.load_buffer(source->text.data(), source->text.size());
    if(!result)
        throw Mistake(Format("{0}:{1}: not XML: {2}", shown, LineAt(source->text, result.offset), result.description()));
    // This searches the raw text, not the elements, so a filter inside an XML comment is rejected
    // as well.
    for(const char *use : {"filter=\"url", "filter:url", "filter: url"})
        if(const std::size_t at = source->text.find(use); at != std::string::npos)
            throw Mistake(
                Format("{0}:{1}: filters are not drawn; use plain shapes and gradients", shown, LineAt(source->text, std::ptrdiff_t(at))));
    return source;
}

std::string Node::Text(const char *name, std::string_view fallback) const
{
    const pugi::xml_attribute attribute = xml.attribute(name);
    return attribute ? std::string(attribute.value()) : std::string(fallback);
}

std::string Node::Inherited(const char *name) const
{
    // The walk starts at the element itself. An attribute that is present but empty ends it too
    // and hides the values farther out.
    for(pugi::xml_node at = xml; at; at = at.parent())
        if(const pugi::xml_attribute attribute = at.attribute(name))
            return attribute.value();
    return {};
}

static bool ReadNumber(std::string_view text, float &value)
{
    // std::from_chars accepts no leading plus, so it is cut off first. The whole word must be used
    // up at the end: "+12px" gives 12, while "12%" fails.
    if(text.starts_with('+'))
        text.remove_prefix(1);
    if(text.ends_with("px"))
        text.remove_suffix(2);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

std::vector<float> Node::Numbers(const char *name) const
{
    std::string text = Text(name);
    // Commas count as blanks, so "10,20 30" gives three numbers. A missing attribute gives an
    // empty list, not a Mistake.
    std::replace(text.begin(), text.end(), ',', ' ');
    std::vector<float> numbers;
    for(const std::string &word : SplitWords(text))
        if(!ReadNumber(word, numbers.emplace_back()))
            Fail(Format("{0}=\"{1}\": expected numbers", name, Text(name)));
    return numbers;
}

float Node::Number(const char *name, float fallback) const
{
    if(!Has(name))
        return fallback;
    // Only a missing attribute gets the fallback. One that is present but empty yields no numbers
    // and fails below.
    const std::vector<float> numbers = Numbers(name);
    if(numbers.size() != 1)
        Fail(Format("{0}=\"{1}\": expected one number", name, Text(name)));
    return numbers[0];
}

Vec2 Node::Pair(const char *name, Vec2 fallback) const
{
    if(!Has(name))
        return fallback;
    const std::vector<float> numbers = Numbers(name);
    if(numbers.empty() || numbers.size() > 2)
        Fail(Format("{0}=\"{1}\": expected two numbers", name, Text(name)));
    // With a single number, front and back are the same element: "20" gives {20, 20}.
    return {numbers.front(), numbers.back()};
}

std::vector<std::string> Node::Words(const char *name) const { return SplitWords(Text(name)); }

std::vector<Color> Node::Paints(const char *name) const
{
    std::vector<Color> colors;
    for(std::string word : Words(name))
    {
        if(word == "none")
        {
            colors.push_back({0, 0, 0, 0});
            continue;
        }
        // The short form doubles each digit: "#fc0" becomes "#ffcc00".
        if(word.size() == 4)
            word = {'#', word[1], word[1], word[2], word[2], word[3], word[3]};
        unsigned rgb = 0;
        const auto [end, error] = std::from_chars(word.data() + 1, word.data() + word.size(), rgb, 16);
        // Comparing `end` catches words of the right length whose digits stop early, such as
        // "#ffccgg".
        if(word.size() != 7 || word[0] != '#' || error != std::errc() || end != word.data() + word.size())
            Fail(Format("{0}=\"{1}\": expected a colour such as #ffcc00", name, Text(name)));
        colors.push_back(Color::Hex(rgb));
    }
    return colors;
}

Color Node::Paint(const char *name, Color fallback) const
{
    const std::vector<Color> colors = Paints(name);
    return colors.empty() ? fallback : colors[0];
}

void Node::Allow(std::string_view names) const
{
    const std::vector<std::string> words = SplitWords(names);
    for(const pugi::xml_attribute attribute : xml.attributes())
    {
        const std::string_view name = attribute.name();
        // A trailing * compares only the part before it, so "data-*" admits "data-w" and
        // "data-key".
        const auto fits = [&](std::string_view word) {
            return word.ends_with('*') ? name.starts_with(word.substr(0, word.size() - 1)) : name == word;
        };
        if(std::none_of(words.begin(), words.end(), fits))
            Fail(Format("unknown attribute \"{0}\"; known here: {1}", name, names));
    }
}

std::vector<Node> Node::Children() const
{
    std::vector<Node> children;
    for(const pugi::xml_node child : xml.children())
        if(child.type() == pugi::node_element)
            children.emplace_back(*source, child);
    return children;
}

static std::string Joined(const std::string &text)
{
    std::string joined;
    for(const std::string &word : SplitWords(text))
        joined += joined.empty() ? word : ' ' + word;
    return joined;
}

std::string Node::Own() const
{
    std::string text;
    // Elements have an empty value in pugixml, so only the text pieces between them add anything.
    for(const pugi::xml_node child : xml.children())
        text += child.value();
    return Joined(text);
}

std::string Node::Words() const
{
    std::string text;
    // The lambda gets itself as `self` in order to recurse, and needs the written return type
    // because it calls itself before one could be deduced. The blank before each child element
    // keeps lines apart: "Play<tspan>now</tspan>" gives "Play now".
    const auto add = [&](const auto &self, pugi::xml_node node) -> void {
        for(const pugi::xml_node child : node.children())
            if(child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
                text += child.value();
            else
            {
                text += ' ';
                self(self, child);
            }
    };
    add(add, xml);
    return Joined(text);
}

std::string Node::Xml() const
{
    std::ostringstream out;
    xml.print(out, "", pugi::format_raw);
    return out.str();
}

int Node::Line() const { return LineAt(source->text, xml.offset_debug()); }

std::string Node::Place() const
{
    std::string place = Format("{0}:{1}: <{2}", source->shown, Line(), Tag());
    // Only the first of these that is present is shown, so an element with both id and name is
    // named by its id.
    for(const char *name : {"id", "n", "name", "on"})
        if(Has(name))
        {
            place += Format(" {0}=\"{1}\"", name, Text(name));
            break;
        }
    return place + ">";
}

void Node::Fail(const std::string &reason) const { throw Mistake(Place() + ": " + reason); }
