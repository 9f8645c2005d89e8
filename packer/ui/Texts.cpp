/*
 * Turns a text element of a drawing into a gui element with a style, a translation key and a box.
 * SVG places text by the baseline of its first line, whereas the gui wants a rectangle, so
 * ReadText derives one from the font size, the number of lines and the count of characters.
 * ReadStyle and ReadLines supply the font size and the baselines for this and must run before the
 * box is computed.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>
#include <cmath>

using gui::ElementData;
using gui::Kind;

std::string KeyOf(const Node &node, const std::string &text)
{
    // An explicit data-key wins without further checks; an empty one means that the text has no
    // key.
    if(node.Has("data-key"))
        return node.Text("data-key");
    int letters = 0, depth = 0;
    for(const char c : text)
    {
        // Characters inside braces are placeholders and count neither as digits nor as letters.
        // "Level {n}" is its own key, while "x2" has a digit outside and "{n}" no letters, so both
        // give no key. Bytes from 0x80 up belong to UTF-8 sequences and count as letters, so a
        // single accented letter of two bytes already passes the test for more than one.
        depth += (c == '{') - (c == '}');
        if(depth == 0 && c >= '0' && c <= '9')
            return "";
        letters += depth == 0 && (std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80));
    }
    return letters > 1 ? text : "";
}

gui::Value Wording(const Node &node, const std::string &text)
{
    const std::string key = KeyOf(node, text);
    // Text without a key is set literally; otherwise the value carries the key.
    return {.property = key.empty() ? gui::Property::Text : gui::Property::Key, .text = key.empty() ? text : key};
}

gui::TextData ReadStyle(const Node &node, const Palette &palette, const gui::TextData &fallback)
{
    gui::TextData text = fallback;
    if(const std::string size = node.Inherited("font-size"); !size.empty())
        text.size = float(ToNumber(size, text.size));
    if(const std::string style = node.Text("class"); !style.empty())
    {
        // A class replaces colour, outline width and font of the fallback as a whole, so nothing
        // of an earlier style shines through. The size stays.
        text.color = {};
        text.outlineWidth = 0;
        text.font = style == "paper" ? "paper" : "";
        if(style == "paper")
            text.color = Color::Hex(0x7a3f16);
        else if(style == "own")
            text.color = Color::Hex(0x0a4d58);
        else if(style == "sticker")
        {
            text.color = Color::Hex(0x7a3f16);
            text.outline = Color::Hex(0xfffdf8);
            text.outlineWidth = 0.2f;
        }
        else if(const std::optional<Color> line = style == "dim" ? Color::Hex(0x2a1440) : palette.Line(style))
        {
            text.outline = *line;
            text.outlineWidth = 0.17f;
        }
        else
            node.Fail(Format("class=\"{0}\": expected paper, sticker, own, dim or a colour of the palette", style));
    }
    // Later sources win: fill overrides the colour of the class, and the style attribute below
    // overrides fill.
    text.color = node.Paint("fill", text.color);
    if(const std::string style = node.Text("style"); !style.empty())
    {
        if(!style.starts_with("fill:#") || style.size() != 12)
            node.Fail("style: expected fill:#ffcc00");
        text.color = Color::Hex(std::stoul(style.substr(6), nullptr, 16));
    }
    return text;
}

namespace
{
struct Lines
{
    int count = 1;
    Vec2 first; // anchor point of the first line
    float last; // height of the last one
};
}

// Each <tspan> is a line. The first line may also stand directly in the text element.
static Lines ReadLines(const Node &node)
{
    const Vec2 at = {node.Number("x", 0), node.Number("y", 0)};
    Lines lines{1, at, at.y};
    const std::vector<Node> spans = node.Children();
    if(spans.empty())
        return lines;
    // Text directly in the element is a line of its own, placed at the element's y. The first span
    // is then the second line.
    const bool own = !node.Own().empty();
    lines.count = int(spans.size()) + own;
    lines.first.x = spans[0].Number("x", at.x);
    if(!own)
        lines.first.y = spans[0].Number("y", at.y) + spans[0].Number("dy", 0);
    lines.last = lines.first.y;
    // Without own text, span 0 has been placed above and is skipped. An absolute y wins over dy,
    // which adds to the line before: y="100" and a second span with dy="40" give 140.
    for(std::size_t i = !own; i < spans.size(); ++i)
        lines.last = spans[i].Has("y") ? spans[i].Number("y", 0) : lines.last + spans[i].Number("dy", 0);
    return lines;
}

void ComponentReader::ReadText(const Node &node, const Frame &frame)
{
    node.Allow(With("x y font-size class fill style text-anchor data-w data-h data-key data-kind data-font data-gap data-align data-prompt "
                    "data-limit data-wrap"));
    const std::string words = node.Words();
    ElementData data;
    data.kind = node.OneOf("data-kind", Kind::Text, {{"text", Kind::Text}, {"rich", Kind::RichText}, {"input", Kind::TextInput}});
    // The content of an input field gets no key.
    data.key = data.kind == Kind::TextInput ? "" : KeyOf(node, words);
    data.alpha = node.Number("opacity", 1);
    gui::TextData text = ReadStyle(node, drawings.palette, {});
    text.text = words;
    text.font = node.Text("data-font", text.font);
    text.letterGap = node.Number("data-gap", 0);
    text.prompt = node.Text("data-prompt");
    text.limit = int(node.Number("data-limit", 0));

    const Lines lines = ReadLines(node);
    const Vec2 at = lines.first;
    const auto gaps = float(lines.count - 1);
    // The gap is what the average distance of the baselines exceeds 1.12 font sizes by. Size 40
    // with baselines 100 and 150 gives 50 - 44.8, rounded to 5. The condition also prevents a
    // division by zero.
    if(lines.count > 1)
        text.lineGap = std::round((lines.last - at.y) / gaps - 1.12f * text.size);
    text.wrap = lines.count > 1 || node.Has("data-h") || node.Has("data-wrap");
    const std::string anchor = node.Inherited("text-anchor");
    text.align = anchor == "middle" ? 0 : anchor == "end" ? 1 : -1;

    // The box is as wide as the words, with room for translations.
    const float pitch = 1.12f * text.size + text.lineGap;
    // Assumes 0.62 font sizes per character plus 40 percent: ten characters of size 40 in one line
    // give about 347. The width never falls below one font size unless data-w says so.
    const float estimate = 1.4f * 0.62f * text.size * float(CountCharacters(words)) / float(lines.count);
    const float width = node.Number("data-w", std::max(estimate, text.size));
    const float height = node.Number("data-h", gaps * pitch + 1.3f * text.size);
    // The middle of a line lies 0.35 font sizes above its baseline. One line of size 40 at y 100
    // has its middle at 86 and, with a height of 52, its top at 60.
    const float middle = at.y - 0.35f * text.size + gaps * pitch / 2;
    data.size = {width, height};
    // The anchor is the left edge, the middle or the right edge of the box, so none, half or all
    // of the width is subtracted.
    data.position = {at.x - width * float(text.align + 1) / 2, middle - height / 2};
    if(node.Has("data-align"))
        text.valign = node.OneOf<std::int8_t>("data-align", 0, {{"top", -1}, {"middle", 0}, {"bottom", 1}});
    // Top and bottom alignment tie one edge to the first baseline, so that data-h moves only the
    // opposite edge. At size 40 and y 100 the upper edge is at 63.6, or the lower one at 108.4.
    if(text.valign < 0)
        data.position.y = at.y - 0.91f * text.size;
    else if(text.valign > 0)
        data.position.y = at.y + 0.21f * text.size - height;
    data.texts.push_back(std::move(text));
    Place(node, frame, data, at);
}
