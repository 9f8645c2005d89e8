/*
 * Decides for each element of a component how it follows when its parent changes size, separately
 * for both axes. ReadTies first guesses from the position within the parent, then lets square
 * elements on a screen keep their shape, and finally applies the words of data-tie. This order
 * matters, since each step overrides the one before. It reads sizes and positions, so these must
 * be final when it runs.
 */
#include "engine/base/Text.h"
#include "packer/ui/ComponentReader.h"
#include <algorithm>
#include <cmath>

using gui::Tie;

static constexpr Vec2 screen = {1080, 1920};

// Without data-tie the position decides. Elements that reach from edge to edge stretch. On a screen all others keep their distance from the
// middle; in a component only centred ones do.
static Tie ByPlace(float from, float to, float length, bool onScreen, bool stretchesInTheMiddle)
{
    // Half a unit of tolerance lets rounded edges still count as touching.
    if(from <= 0.5f && to >= length - 0.5f)
        return Tie::Stretch;
    if(onScreen)
        return Tie::Middle;
    // The sum is twice the distance between the two centres, so they may differ by up to 2 units.
    // From 81 to 121 in a length of 200 gives 2 and counts as centred.
    if(std::abs(from + to - length) > 4)
        return Tie::Start;
    return stretchesInTheMiddle ? Tie::Stretch : Tie::Middle;
}

namespace
{
struct Axis // the words of data-tie for it
{
    std::string_view start, end, middle, scale;
    bool Has(std::string_view word) const { return word == start || word == end || word == middle || word == scale; }
};
}
// "center" belongs to the horizontal axis and "middle" to the vertical one.
static constexpr Axis across = {"left", "right", "center", "scale-x"}, down = {"top", "bottom", "middle", "scale-y"};

static Tie ByWords(const std::vector<std::string> &words, const Axis &axis, Tie otherwise)
{
    const auto has = [&](std::string_view word) { return std::find(words.begin(), words.end(), word) != words.end(); };
    // Scale beats middle, and middle beats the edges. Both edges together stretch. Without a word
    // for this axis the guess stays, so "left" alone does not touch the vertical tie.
    if(has(axis.scale))
        return Tie::Scale;
    if(has(axis.middle))
        return Tie::Middle;
    if(has(axis.start))
        return has(axis.end) ? Tie::Stretch : Tie::Start;
    return has(axis.end) ? Tie::End : otherwise;
}

static void CheckWords(const Node &node, const std::string &tie)
{
    for(const std::string &word : SplitWords(tie))
        if(!across.Has(word) && !down.Has(word))
            node.Fail(Format("data-tie=\"{0}\": expected left, right, top, bottom, center, middle, scale-x or scale-y", tie));
}

void ReadTies(Component &component)
{
    for(std::size_t i = 0; i < component.data.elements.size(); ++i)
    {
        gui::ElementData &element = component.data.elements[i];
        const Component::Extra &extra = component.extras[i];
        const Vec2 from = element.position, to = from + element.size;
        // Positions are relative to the parent, so its size is the measure; a negative index means
        // the component itself.
        const Vec2 size = element.parent < 0 ? component.data.size : component.data.elements[element.parent].size;
        const bool wide = element.parent < 0 && size.x == screen.x, high = element.parent < 0 && size.y == screen.y; // as a screen
        const bool isText = !element.texts.empty();
        element.tie = {ByPlace(from.x, to.x, size.x, wide, isText), ByPlace(from.y, to.y, size.y, high, false)};
        if(wide && element.size.x == element.size.y) // round pictures such as rays keep their shape
            element.tie = {Tie::Middle, Tie::Middle};

        // ByWords ignores words it does not know, so misspelt ones have to be caught here.
        CheckWords(extra.node, extra.tie);
        const std::vector<std::string> words = SplitWords(extra.tie);
        element.tie.horizontal = ByWords(words, across, element.tie.horizontal);
        element.tie.vertical = ByWords(words, down, element.tie.vertical);
        // For text, vertical scaling has a tie of its own.
        if(isText && element.tie.vertical == Tie::Scale)
            element.tie.vertical = Tie::ScaleWhole;
    }
}
