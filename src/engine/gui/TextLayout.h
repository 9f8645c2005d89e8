#pragma once
#include "engine/graphics/Font.h"
#include "engine/gui/Package.h"
#include <string>
#include <string_view>
#include <vector>

namespace gui
{
// The style of a part of a text.
struct TextStyle
{
    const Font *font = nullptr;
    float size = 40;
    Color color{}, outline{};
    float outlineWidth = 0; // parts of the size
    std::string link{};     // passed to LinkClicked
    Sprite picture{};       // shown instead of the characters, as high as a line
    float pictureWidth = 1; // parts of its height
};

// Breaks a text into lines, shrinks it until it fits its box, and places the letters. It does not draw.
class TextLayout
{
public:
    struct Run
    {
        int start = 0; // the first character with this style
        TextStyle style;
    };
    struct Box
    {
        Vec2 size; // 0: no limit
        int align = 0, valign = 0;
        bool wrap = false, shrink = true;
        bool oneLine = false;     // shrinks further instead of taking a second line, unless it wraps
        bool splitsWords = false; // a word that is longer than a line is split, not shrunk
        float lineGap = 0, letterGap = 0;
    };
    struct Letter : Font::Letter
    {
        int run = 0;
        float size = 0, width = 0; // units, as it stands
        Vec2 place{};              // of the pen on its line
    };
    struct Line
    {
        int first = 0, end = 0; // letters
        float width = 0;        // without spaces at its end
        float size = 0;         // of its largest letters
        Vec2 pen{};             // where it begins
    };

    void Write(std::u32string text, std::vector<Run> styles); // one style at least
    void Fit(const Box &box);
    Vec2 NaturalSize(const Box &box); // before shrinking; lines of a wrapping text end at the box's edge

    const std::u32string &Characters() const { return text; }
    const std::vector<Run> &Runs() const { return runs; }
    const std::vector<Letter> &Letters() const { return letters; }
    const std::vector<Line> &Lines() const { return lines; }
    float Shrunk() const { return scale; }

    // For a cursor: the place on the baseline before this character, and the character that begins nearest to a place.
    Vec2 PlaceOf(int character) const;
    int CharacterAt(Vec2 place) const;
    int LetterAt(Vec2 place) const; // the one under it; -1: none

private:
    bool Break(const Box &box, float scale, bool wrap);
    bool BreaksAfter(std::size_t letter) const;
    void KeepPhrases(const Box &box);
    float Height(const Box &box) const;

    std::u32string text;
    std::vector<Run> runs;
    std::vector<Letter> letters;
    std::vector<char> breaks; // after each character
    enum class Kept
    {
        Words,
        Phrases,
        Sentences
    } kept = Kept::Words; // what no Japanese or Chinese line ends inside of
    std::vector<Line> lines;
    float scale = 1;
};
}
