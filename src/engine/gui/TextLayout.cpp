/*
 * Turns styled characters into letters with places, and places back into characters. Write shapes
 * the runs into letters and finds where lines may break; Fit then tries scales and widths until
 * the text suits its box, and places the letters. All trials go through Break, which overwrites
 * scale, lines and letter sizes, so the last call must be the one to keep. NaturalSize uses Break
 * only to measure. PlaceOf, CharacterAt and LetterAt read the places that Fit has left.
 */
#include "engine/gui/TextLayout.h"
#include <algorithm>
#include <functional>
#include <linebreak.h>

namespace gui
{
// At size 100 a line is 112 high, and its baseline lies 56 + 35 = 91 below its top.
static constexpr float linePitch = 1.12f, baseline = 0.35f;  // relative to the font size; the baseline is below a line's middle
static constexpr float leastOnOneLine = 0.7f, least = 0.35f; // smallest scale before a text wraps, and smallest scale at all

static bool IsHangul(char32_t c) { return (c >= 0xac00 && c < 0xd7a4) || (c >= 0x1100 && c < 0x1200); }

static bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30a0; }
static bool IsKatakana(char32_t c) { return c >= 0x30a0 && c < 0x3100; }
static bool IsKanji(char32_t c) { return c >= 0x4e00 && c < 0xa000; }
static bool IsJapanese(char32_t c) { return IsHiragana(c) || IsKatakana(c) || IsKanji(c); }
static bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
static bool IsLatin(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// A number and what it counts, and a name with its Korean or Japanese particle
static bool StayTogether(char32_t a, char32_t b)
{
    // Without breaks between Hangul characters, Korean wraps at its spaces. After a Latin letter
    // only hiragana counts as a Japanese particle, so a line may still end before a kanji.
    return (IsHangul(a) && IsHangul(b)) || (IsDigit(a) && (IsJapanese(b) || IsHangul(b))) || (IsLatin(a) && (IsHangul(b) || IsHiragana(b)));
}

// The polite o or go before a noun belongs to that noun.
static bool BeginsNoun(const std::u32string &text, std::size_t i)
{
    return (text[i] == U'お' || text[i] == U'ご') && i + 1 < text.size() && IsKanji(text[i + 1]);
}

// Japanese and Chinese have no spaces, and a line may end after nearly every character. It reads best when it ends with a punctuation mark.
// In Japanese the second best is the end of a phrase: after the particle wo, or where hiragana, its grammatical endings, are followed by
// something else.
static constexpr char insidePhrase = 'p', insideSentence = 's';
static bool IsMark(char32_t c) { return std::u32string_view(U"。！？、").find(c) != std::u32string_view::npos; }
static bool EndsPhrase(const std::u32string &text, std::size_t i)
{
    // Reads the next character, so i must not be the last. In "食べて行く" a phrase ends after て,
    // because a kanji follows; in "お茶" none ends after お.
    const bool wordBegins = !IsHiragana(text[i + 1]) || BeginsNoun(text, i + 1);
    return text[i] == U'を' || (IsHiragana(text[i]) && !BeginsNoun(text, i) && wordBegins);
}

// The library ends the program when it meets a flag, which consists of two regional indicators, or the character FFFF.
static bool IsSafe(char32_t c) { return c != 0xffff && (c < 0x1f1e6 || c > 0x1f1ff); }

static std::vector<char> FindBreaks(const std::u32string &text)
{
    static const bool ready = (init_linebreak(), true);
    std::vector<char> breaks(text.size());
    std::u32string safe = text;
    std::ranges::replace_if(safe, std::not_fn(IsSafe), U'a');
    if(ready && !text.empty())
        set_linebreaks_utf32(reinterpret_cast<const utf32_t *>(safe.data()), safe.size(), "", breaks.data());
    // breaks[i] speaks of the place behind character i. Nothing follows the last one, so it gets
    // no break.
    for(std::size_t i = 0; i < text.size(); ++i)
        if(i + 1 == text.size() || StayTogether(text[i], text[i + 1]))
            breaks[i] = LINEBREAK_NOBREAK;
        else if(text[i] == '\n')
            breaks[i] = LINEBREAK_MUSTBREAK;
    // A single hiragana makes the whole text count as Japanese; otherwise only breaks between two
    // kanji are held back.
    const bool japanese = std::ranges::any_of(text, IsHiragana);
    // The last character is left out: a single sentence with its final mark has nothing to keep
    // apart.
    const bool severalSentences = japanese && !text.empty() && std::any_of(text.begin(), text.end() - 1, IsMark);
    // In "はい。今日は寒い。" the break after the first mark stays fully allowed, the one after 今 becomes
    // insidePhrase, and the one after 今日は, where a phrase ends, becomes insideSentence.
    for(std::size_t i = 0; i + 1 < text.size(); ++i)
        if(breaks[i] == LINEBREAK_ALLOWBREAK &&
           (japanese ? IsJapanese(text[i]) && IsJapanese(text[i + 1]) && !EndsPhrase(text, i) : IsKanji(text[i]) && IsKanji(text[i + 1])))
            breaks[i] = insidePhrase;
        else if(breaks[i] == LINEBREAK_ALLOWBREAK && severalSentences && !IsMark(text[i]))
            breaks[i] = insideSentence;
    return breaks;
}

// The lines still describe the old text after this; Fit or NaturalSize must run before they are
// read.
void TextLayout::Write(std::u32string words, std::vector<Run> styles)
{
    text = std::move(words);
    runs = std::move(styles);
    letters.clear();
    breaks = FindBreaks(text);
    std::vector<Font::Letter> shaped;
    for(std::size_t run = 0; run < runs.size(); ++run)
    {
        const int start = runs[run].start, end = run + 1 < runs.size() ? runs[run + 1].start : int(text.size());
        const TextStyle &style = runs[run].style;
        shaped.clear();
        if(style.picture)
            shaped.push_back({.advance = linePitch * style.pictureWidth});
        else
            style.font->Shape(std::u32string_view(text).substr(start, end - start), shaped);
        for(const Font::Letter &letter : shaped)
        {
            Letter &added = letters.emplace_back(Letter{letter});
            added.character += start;
            added.run = int(run);
        }
    }
}

bool TextLayout::BreaksAfter(std::size_t letter) const
{
    // A letter may stand for several characters: if it starts at 4 and the next at 6, breaks[5]
    // decides. Two letters that start at the same character stay together.
    const int next = letter + 1 < letters.size() ? letters[letter + 1].character : int(text.size());
    const char kind = next > letters[letter].character ? breaks[next - 1] : char(LINEBREAK_NOBREAK);
    return kind == LINEBREAK_ALLOWBREAK || (kind == insideSentence && kept < Kept::Sentences) ||
           (kind == insidePhrase && kept < Kept::Phrases);
}

// Returns false if a word was too long for a line and had to be split.
bool TextLayout::Break(const Box &box, float newScale, bool wrap)
{
    scale = newScale;
    lines.clear();
    bool whole = true;
    const auto finish = [&](std::size_t first, std::size_t end) {
        Line line{.first = int(first), .end = int(end)};
        float width = 0;
        for(std::size_t i = first; i < end; ++i)
        {
            width += letters[i].width;
            line.size = std::max(line.size, letters[i].size);
            // Trailing spaces and the gap after the last letter do not count, or centred lines
            // would look shifted. Three letters of 10 with a gap of 2 add up to 36 and give 34.
            if(const char32_t c = text[letters[i].character]; c != ' ' && c != '\n' && c != 0x3000)
                line.width = width - box.letterGap * scale;
        }
        // An empty line, as in an empty text or after a final line break, still takes up the
        // height of the last run's size.
        if(first == end)
            line.size = (runs.empty() ? 0 : runs.back().style.size) * scale;
        lines.push_back(line);
    };

    std::size_t first = 0, good = 0; // the line's start, and the last possible break
    float width = 0;
    for(std::size_t i = 0; i < letters.size(); ++i)
    {
        Letter &letter = letters[i];
        letter.size = runs[letter.run].style.size * scale;
        letter.width = letter.advance * letter.size + (letter.advance > 0 ? box.letterGap * scale : 0);
        const char32_t c = text[letter.character];
        // The 0.01 absorbs rounding, and spaces may hang over the edge. i > first puts at least
        // one letter on a line, however narrow the box.
        if(wrap && width + letter.width > box.size.x + 0.01f && c != ' ' && c != 0x3000 && i > first)
        {
            if(good == first)
            {
                good = i;
                whole = false;
            }
            finish(first, good);
            first = good;
            width = 0;
            // Letters behind the break move to the new line. If "one two" overflows at w, the old
            // line ends after the space and the new one starts with the width of t.
            for(std::size_t k = first; k < i; ++k)
                width += letters[k].width;
        }
        width += letter.width;
        if(c == '\n')
        {
            finish(first, i + 1);
            first = good = i + 1;
            width = 0;
        }
        else if(BreaksAfter(i))
            good = i + 1;
    }
    // Added even when empty, so lines has at least one entry after Break; Height and Fit rely on
    // it.
    finish(first, letters.size());
    return whole;
}

float TextLayout::Height(const Box &box) const
{
    float height = float(lines.size() - 1) * box.lineGap * scale;
    for(const Line &line : lines)
        height += line.size * linePitch;
    return height;
}

static float Widest(const std::vector<TextLayout::Line> &lines)
{
    float width = 0;
    for(const auto &line : lines)
        width = std::max(width, line.width);
    return width;
}

Vec2 TextLayout::NaturalSize(const Box &box)
{
    kept = Kept::Words;
    Break(box, 1, box.wrap && box.size.x > 0);
    return {Widest(lines), Height(box)};
}

// Sentences, or else phrases, stay whole if they find room in as many lines, with slightly smaller letters if necessary.
void TextLayout::KeepPhrases(const Box &box)
{
    const std::size_t count = lines.size();
    const float before = scale;
    const bool mayShrink = box.shrink && !box.splitsWords; // messages in a chat have one size
    for(const Kept whole : {Kept::Sentences, Kept::Phrases})
        for(const float part : {1.f, 0.95f, 0.9f, 0.85f})
        {
            kept = whole;
            // A trial must not need more lines or split a word. On success its lines simply stay
            // in place. From a scale of 0.8, the scales tried are 0.8, 0.76, 0.72 and 0.68.
            if((part == 1 || mayShrink) && Break(box, part * before, true) && lines.size() <= count)
                return;
        }
    kept = Kept::Words;
    Break(box, before, true);
}

void TextLayout::Fit(const Box &box)
{
    bool wrap = box.wrap && box.size.x > 0;
    kept = Kept::Words;
    bool whole = Break(box, 1, wrap);
    if(box.shrink && box.size.x > 0)
    {
        std::size_t room = lines.size(); // two lines are better than one with tiny letters
        // A line of 250 in a box of 200 shrinks to 0.8. One of 400 would need 0.5, less than 0.7,
        // so it wraps at 0.7 with one more line allowed; with oneLine it takes the 0.5.
        if(!wrap && Widest(lines) > box.size.x)
        {
            const float fitting = box.size.x / Widest(lines);
            wrap = fitting < leastOnOneLine && !box.oneLine;
            room += 1;
            whole = Break(box, wrap ? leastOnOneLine : fitting, wrap);
        }
        // A wrapping box accepts a single line, or a height that exceeds it by up to a quarter of
        // the last line's size; other boxes go by the number of lines. Split words fail unless the
        // box wraps and splitsWords is set.
        const auto fits = [&] {
            return (whole || (box.wrap && box.splitsWords)) &&
                   (box.wrap ? lines.size() == 1 || Height(box) <= box.size.y + lines.back().size * 0.25f : lines.size() <= room);
        };
        if(box.wrap && !fits()) // a button's title: a second line that finds no room is worse than smaller letters
        {
            Break(box, 1, false);
            if(const float fitting = box.size.x / Widest(lines); fitting >= leastOnOneLine && fitting < 1)
                whole = Break(box, fitting, true);
            else
                whole = Break(box, 1, true);
        }
        // Stops at 0.35 even if the text still does not fit.
        while(wrap && !fits() && scale > least)
            whole = Break(box, std::max(least, scale - 0.04f), wrap);
    }

    if(wrap && lines.size() > 1 && std::ranges::any_of(breaks, [](char kind) { return kind == insidePhrase || kind == insideSentence; }))
        KeepPhrases(box);
    if(wrap && box.align == 0 && lines.size() > 1) // centred lines of similar length, instead of a last line with a single word
    {
        const std::size_t count = lines.size();
        Box narrower = box;
        const auto fits = [&](float width) {
            narrower.size.x = width;
            return Break(narrower, scale, true) && lines.size() == count;
        };
        // Halves the interval to find the narrowest width that needs no more lines: between 200
        // and 400 it tries 300 first. If a word had to be split, no width passes and the box's own
        // remains.
        float tooNarrow = box.size.x / 2, enough = box.size.x;
        while(enough - tooNarrow > 2)
        {
            const float width = (tooNarrow + enough) / 2;
            (fits(width) ? enough : tooNarrow) = width;
        }
        // The last width tried may have failed, so the lines are made once more with one that
        // holds.
        fits(enough);
    }

    const float height = Height(box);
    // valign -1 is the top, 0 the middle and 1 the bottom: height 100 in a box of 300 gives 0, 100
    // or 200. align works the same way across.
    float top = (box.size.y - height) * float(box.valign + 1) / 2;
    for(Line &line : lines)
    {
        line.pen = {(box.size.x - line.width) * float(box.align + 1) / 2, top + line.size * (linePitch / 2 + baseline)};
        top += line.size * linePitch + box.lineGap * scale;
        Vec2 pen = line.pen;
        for(int i = line.first; i < line.end; ++i)
        {
            letters[i].place = pen;
            pen.x += letters[i].width;
        }
    }
}

// ---- cursor positions ----

Vec2 TextLayout::PlaceOf(int character) const
{
    // A character without a letter of its own gets the place of the next letter; a position past
    // the last letter falls through to the end of the last line.
    for(const Line &line : lines)
        for(int i = line.first; i < line.end; ++i)
            if(letters[i].character >= character)
                return letters[i].place;
    if(lines.empty())
        return {};
    const Line &last = lines.back();
    return last.first == last.end ? last.pen : letters[last.end - 1].place + Vec2{letters[last.end - 1].width, 0};
}

static const TextLayout::Line *LineAt(const std::vector<TextLayout::Line> &lines, float y)
{
    const TextLayout::Line *found = nullptr;
    // Takes the last line whose top is above y, so a point above the text belongs to the first
    // line and one below it to the last. The result is null only without lines.
    for(const auto &line : lines)
        if(!found || y > line.pen.y - line.size * (linePitch / 2 + baseline))
            found = &line;
    return found;
}

int TextLayout::CharacterAt(Vec2 place) const
{
    const Line *const line = LineAt(lines, place.y);
    if(!line)
        return 0;
    for(int i = line->first; i < line->end; ++i)
        if(place.x < letters[i].place.x + letters[i].width / 2)
            return letters[i].character;
    const bool last = line == &lines.back();
    // At the end of an earlier line the cursor stays before the line's last letter, because the
    // position after that letter is the start of the next line.
    return last ? int(text.size()) : letters[line->end - 1].character;
}

int TextLayout::LetterAt(Vec2 place) const
{
    const Line *const line = LineAt(lines, place.y);
    // Only the side edges are checked, so a point far below the last line can still hit its
    // letters.
    for(int i = line ? line->first : 0; line && i < line->end; ++i)
        if(place.x >= letters[i].place.x && place.x < letters[i].place.x + letters[i].width)
            return i;
    return -1;
}
}
