/*
 * Turns a text with tags in square or angle brackets into plain characters and runs of style, and
 * reports taps on links. ReadMarkup fills both lists, and each run holds from its first character
 * to the start of the next. A tap goes the other way: from the letter to its run, and from there
 * to the link in the run's style.
 */
#include "engine/base/Text.h"
#include "engine/gui/TextInside.h"
#include <algorithm>
#include <charconv>

namespace gui
{
RichText::RichText() { inside->marked = true; }

// With a listener for links, the whole frame takes touches, also where Text::Hit would let them
// through.
bool RichText::Hit(Vec2 local) const { return Text::Hit(local) || (!LinkClicked.Empty() && Rect{0, 0, Width(), Height()}.Contains(local)); }

void RichText::Tapped(Touch &touch)
{
    // A negative index means that no letter is there. The link is copied, because a listener may
    // change the text and with it the runs.
    if(const int letter = inside->layout.LetterAt(FromStage(touch.position)); letter >= 0)
        if(const std::string link = inside->layout.Runs()[std::size_t(inside->layout.Letters()[std::size_t(letter)].run)].style.link;
           !link.empty())
        {
            touch.Stop();
            LinkClicked.Fire(link);
            return;
        }
    Text::Tapped(touch);
}

// Takes exactly "#" and six hexadecimal digits. Comparing `end` rejects texts such as "#12x456",
// of which only a part is a number. The alpha of `color` is kept, and on failure nothing is
// changed.
static bool ReadColor(std::string_view text, Color &color)
{
    unsigned rgb = 0;
    if(text.size() != 7 || text[0] != '#')
        return false;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), rgb, 16);
    if(error != std::errc() || end != text.data() + text.size())
        return false;
    color = Color::Hex(rgb, color.a);
    return true;
}

void ReadMarkup(std::string_view text, const TextStyle &plain, std::u32string &characters, std::vector<TextLayout::Run> &runs)
{
    std::vector<std::pair<std::string, TextStyle>> open; // tags, each with the style before it
    TextStyle style = plain;
    // A second change at the same character replaces the style of the run, so "[b][size=20]"
    // leaves one run and none is empty.
    const auto begin = [&](const TextStyle &next) {
        style = next;
        if(!runs.empty() && runs.back().start == int(characters.size()))
            runs.back().style = next;
        else
            runs.push_back({int(characters.size()), next});
    };
    // Returns false for what is no valid tag. The caller then shows the bracket as text.
    const auto apply = [&](std::string_view tag) {
        const std::size_t equals = tag.find('=');
        const std::string_view name = tag.substr(0, equals), value = equals == tag.npos ? "" : tag.substr(equals + 1);
        if(name.starts_with('/'))
        {
            // Only the tag opened last can be closed: in "[b][size=9]x[/b]" the end stays visible.
            if(open.empty() || open.back().first != name.substr(1))
                return false;
            begin(TextStyle(open.back().second));
            open.pop_back();
            return true;
        }
        TextStyle next = style;
        if(name == "color" ? !ReadColor(value, next.color) : name != "size" && name != "url" && name != "img" && name != "b")
            return false;
        if(name == "size")
            next.size = float(ToNumber(value, style.size));
        if(name == "url")
            next.link = value;
        // An image has no closing tag. It becomes one placeholder character with a run of its own,
        // after which the former style goes on. If the picture is unknown, the tag disappears.
        if(name == "img")
        {
            const TextStyle after = style;
            next.picture = Packages::FindPicture(value);
            if(!next.picture)
                return true;
            // The width for a height of 1: a picture of 40 x 20 gives 2.
            next.pictureWidth = next.picture->size.x / std::max(1.f, next.picture->size.y);
            begin(next);
            characters += U'\ufffc';
            begin(after);
            return true;
        }
        open.emplace_back(name, style);
        begin(next);
        return true;
    };

    // Even an empty text gets a run, so there is a style for it.
    begin(plain);
    for(std::size_t at = 0; at < text.size();)
    {
        const std::size_t tag = std::min(text.find_first_of("[<", at), text.size());
        characters += ToCharacters(text.substr(at, tag - at));
        at = tag;
        if(at == text.size())
            break;
        // A bracket that is never closed, as in "a < b", is added as a character, and reading goes
        // on behind it.
        const std::size_t end = text.find(text[at] == '[' ? ']' : '>', at);
        if(end != text.npos && apply(text.substr(at + 1, end - at - 1)))
            at = end + 1;
        else
            characters += char32_t(text[at++]);
    }
}
}
