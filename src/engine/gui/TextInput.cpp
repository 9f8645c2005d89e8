/*
 * Lets the player edit a text with keys, touches and an input method. Typing, pasting, cutting and
 * deleting all go through Insert, which replaces what lies between cursor and mark, stores the
 * result and fires Changed. Characters still being composed are kept apart and only shown at the
 * cursor until Type delivers the final ones. Key, Touched and Draw call Prepare before they ask
 * the layout for positions, because it brings cursor, mark, shown characters and layout into
 * agreement.
 */
#include "engine/base/Text.h"
#include "engine/gui/Keys.h"
#include "engine/gui/Stage.h"
#include "engine/gui/TextInside.h"
#include "engine/gui/Ticker.h"
#include <algorithm>
#include <cmath>

namespace gui
{
static TextInput::Clipboard clipboard;
void TextInput::SetClipboard(Clipboard access) { clipboard = std::move(access); }

void TextInput::CopyText(const std::string &text)
{
    if(clipboard.set)
        clipboard.set(text);
}

struct TextInput::Editing
{
    std::u32string prompt;
    int limit = 0;
    int cursor = 0, mark = 0; // the selection lies between them
    std::u32string composed;  // shown at the cursor, but not part of the text yet
    int composedCursor = 0;
    std::u32string shown;       // what is drawn instead of the text: the prompt, or the text with the composed characters
    float blink = 0, slide = 0; // seconds; scroll offset of a long line
    // Runs from 0 to 1 and begins again; Draw shows the bar in the first half. The function
    // captures this object, so Editing must stay at its address.
    Ticker ticker{[this](float seconds) { blink = std::fmod(blink + seconds, 1.f); }};
};

static constexpr int shownWhole = 20; // letters: a field for a name shrinks them to fit, a field for more scrolls

TextInput::TextInput(const ElementData &data) : Text(data), editing(std::make_unique<Editing>())
{
    passive = false;
    // Makes Write leave braces alone and keeps Fit from turning the line of a field without
    // wrapping into two.
    inside->written = true;
    SetPrompt(inside->look.prompt);
    editing->limit = inside->look.limit;
    // A limit of 12 shrinks the letters; a limit of 200, or 0 for none, keeps their size.
    inside->look.shrink = editing->limit > 0 && editing->limit <= shownWhole;
    FocusOut().Add(this, [this] {
        if(!editing->composed.empty())
            Type(ToUtf8(editing->composed)); // the player sees these characters, so they stay
    });
}

TextInput::~TextInput() = default;

void TextInput::SetPrompt(std::string_view text)
{
    editing->prompt = ToCharacters(text);
    inside->Spoil(Inside::Stale::Words);
}

void TextInput::SelectAll()
{
    editing->mark = 0;
    editing->cursor = int(CountCharacters(GetText()));
}

// ---- words ----

// Line breaks and tabs, also those of other alphabets, which a pasted text may hold.
static bool IsSeparator(char32_t c) { return (c >= '\t' && c <= '\r') || c == 0x85 || c == 0x2028 || c == 0x2029; }

// Replaces the selection, up to the limit of characters. The text stays one line of visible characters.
void TextInput::Insert(std::u32string characters)
{
    Editing &e = *editing;
    std::u32string text = ToCharacters(GetText());
    // Clamped here, because SetText may have shortened the text since the last Prepare.
    const int length = int(text.size()), from = std::min({e.cursor, e.mark, length}), to = std::min(std::max(e.cursor, e.mark), length);
    // Separators become spaces before control characters are erased, so words pasted on two lines
    // stay apart.
    std::ranges::replace_if(characters, IsSeparator, U' ');
    std::erase_if(characters, IsControl);
    // Selected characters make room: with limit 10, length 8 and 3 selected, 10 - (8 - 3) = 5 new
    // ones fit and the rest is cut off. The lower bound 0 covers a text that already exceeds its
    // limit.
    if(e.limit > 0)
        characters.resize(std::size_t(std::clamp(e.limit - (length - (to - from)), 0, int(characters.size()))));
    // Nothing new and nothing selected, so there is no change to report. With a selection, empty
    // characters delete it.
    if(characters.empty() && from == to)
        return;
    text.replace(std::size_t(from), std::size_t(to - from), characters);
    e.cursor = e.mark = from + int(characters.size());
    SetText(ToUtf8(text));
    Changed.Fire();
}

void TextInput::Type(const std::string &text)
{
    editing->composed.clear();
    Insert(ToCharacters(text));
}

void TextInput::Compose(const std::string &text, int cursor)
{
    editing->composed = ToCharacters(text);
    editing->composedCursor = std::clamp(cursor, 0, int(editing->composed.size()));
}

// ---- the cursor ----

// The next cursor position in a direction. Skips combining accents and the parts of an emoji.
int TextInput::Beside(int from, int way) const
{
    // The text's ends serve when no letter qualifies. Leftwards the loop runs on to the last
    // letter before from; rightwards it stops at the first one after it. If character 1 is an
    // accent without advance, going right from 0 gives 2, and going left from 2 gives 0.
    int found = way < 0 ? 0 : int(inside->layout.Characters().size());
    for(const auto &letter : inside->layout.Letters())
        if(letter.advance > 0 && (way < 0 ? letter.character < from : letter.character > from))
        {
            found = letter.character;
            if(way > 0)
                break;
        }
    return found;
}

void TextInput::Key(int key, bool shift, bool control)
{
    Editing &e = *editing;
    if(!e.composed.empty()) // the input method handles the keys
        return;
    Prepare();
    // For an empty text this is the prompt's length; a cursor moved into the prompt is clamped
    // back by the next Prepare or Insert.
    const int length = int(inside->layout.Characters().size());
    const float line = FontSize() * 1.12f;
    const bool selected = e.cursor != e.mark;
    const auto move = [&](int to) {
        e.cursor = to;
        if(!shift)
            e.mark = to;
    };
    const auto copy = [&] {
        const int from = std::min(e.cursor, e.mark), to = std::max(e.cursor, e.mark);
        if(clipboard.set && selected)
            clipboard.set(ToUtf8(std::u32string_view(inside->layout.Characters()).substr(std::size_t(from), std::size_t(to - from))));
    };
    e.blink = 0;
    switch(key)
    {
    case ::Key::Left:
        // Without shift, an arrow key only collapses a selection to its near end and moves no
        // further.
        return move(selected && !shift ? std::min(e.cursor, e.mark) : Beside(e.cursor, -1));
    case ::Key::Right:
        return move(selected && !shift ? std::max(e.cursor, e.mark) : Beside(e.cursor, 1));
    case ::Key::Up:
        // PlaceOf gives the baseline, 0.91 of the size below the line's top. At size 100 and full
        // scale, line is 112: going up 145.6 ends 54.6 above that top, near the middle of the
        // previous line. Going down 78.4 ends about as deep in the next one.
        return move(inside->layout.CharacterAt(inside->layout.PlaceOf(e.cursor) - Vec2{0, line * 1.3f}));
    case ::Key::Down:
        return move(inside->layout.CharacterAt(inside->layout.PlaceOf(e.cursor) + Vec2{0, line * 0.7f}));
    case ::Key::Home:
        return move(0);
    case ::Key::End:
        return move(length);
    case ::Key::Enter:
        return Submitted.Fire();
    case ::Key::Backspace:
    case ::Key::Delete:
        // Selects the neighbouring character, so that the empty Insert deletes it. Backspace at
        // the text's start finds the cursor's own position, and nothing happens.
        if(!selected)
            e.mark = Beside(e.cursor, key == ::Key::Backspace ? -1 : 1);
        return Insert({});
    default:
        break;
    }
    if(!control)
        return;
    if(key == 'a')
        SelectAll();
    // Copied before the cut, since Insert collapses the selection.
    if(key == 'c' || key == 'x')
        copy();
    if(key == 'x' && selected)
        Insert({});
    if(key == 'v' && clipboard.get)
        Insert(ToCharacters(clipboard.get()));
}

bool TextInput::Hit(Vec2 local) const { return Rect{0, 0, Width(), Height()}.Contains(local); }

void TextInput::Touched(Touch::Phase phase, Touch &touch)
{
    Editing &e = *editing;
    if(phase != Touch::Phase::End && e.composed.empty())
    {
        Prepare();
        // Draw moves the text left by slide, so it is added back: a touch at 30 with slide 200
        // means 230 in the layout. Only the first contact sets the mark; dragging then extends the
        // selection.
        e.cursor = inside->layout.CharacterAt(FromStage(touch.position) + Vec2{e.slide, 0});
        if(phase == Touch::Phase::Begin)
            e.mark = e.cursor;
        e.blink = 0;
        if(phase == Touch::Phase::Begin && touch.taps > 1)
            SelectAll();
    }
    Text::Touched(phase, touch);
}

// ---- drawing ----

// Lays out the text as it is shown now. Returns the cursor's position in it.
int TextInput::Prepare()
{
    Editing &e = *editing;
    std::u32string text = ToCharacters(GetText());
    e.cursor = std::clamp(e.cursor, 0, int(text.size()));
    e.mark = std::clamp(e.mark, 0, int(text.size()));
    const bool empty = text.empty() && e.composed.empty();
    text.insert(std::size_t(e.cursor), e.composed);
    if(empty)
        text = e.prompt;
    // Null lets Write use the text itself. For shown, the characters are compared too, because
    // Write would not notice that the string behind the same pointer has changed.
    const std::u32string *const other = empty || !e.composed.empty() ? &e.shown : nullptr;
    if(other != inside->other || (other && text != e.shown))
    {
        e.shown = std::move(text);
        inside->other = other;
        inside->Spoil(Inside::Stale::Words);
    }
    inside->Place(Size());
    // With the cursor at 3 and the input method's cursor at 2, the bar belongs at 5.
    return empty ? 0 : e.composed.empty() ? e.cursor : e.cursor + e.composedCursor;
}

static void DrawBar(Canvas &canvas, Rect place, Color color)
{
    static constexpr std::uint16_t indices[6] = {0, 1, 2, 0, 2, 3};
    const std::uint32_t packed = Canvas::Pack(color);
    const Canvas::Vertex corners[4] = {{{place.x, place.y}, {}, packed},
                                       {{place.Right(), place.y}, {}, packed},
                                       {{place.Right(), place.Bottom()}, {}, packed},
                                       {{place.x, place.Bottom()}, {}, packed}};
    canvas.Triangles(nullptr, corners, indices, Canvas::Shading::Plain);
}

void TextInput::Draw(Canvas &canvas)
{
    Editing &e = *editing;
    const int cursor = Prepare();
    const TextLayout &layout = inside->layout;
    const Stage *const stage = GetStage();
    const bool focused = stage && stage->Focus() == this;
    focused ? e.ticker.Start() : e.ticker.Stop();

    const Vec2 place = layout.PlaceOf(cursor);
    // most is how far the first line exceeds the field, plus a tenth of the size as room for the
    // cursor bar.
    const float size = FontSize() * layout.Shrunk(),
                most = layout.Lines().empty() ? 0 : layout.Lines().front().width + size * 0.1f - Width();
    // Moves only as far as needed to keep the cursor in view: width 300, size 30 and a cursor at
    // 400 raise a slide of 0 to 103. The second clamp takes the slide back when the text gets
    // shorter.
    e.slide = inside->look.wrap || most <= 0 ? 0 : std::clamp(e.slide, place.x - Width() + size * 0.1f, place.x);
    e.slide = std::clamp(e.slide, 0.f, std::max(0.f, most));
    const Canvas::Transform before = canvas.transform;
    const Color above = canvas.color;
    canvas.PushClip({-size / 5, -size / 5, Width() + size * 0.4f, Height() + size * 0.4f});
    canvas.transform = before * Canvas::Transform{1, 0, 0, 1, -e.slide, 0};
    for(const auto &letter : layout.Letters())
    {
        const Rect box = {letter.place.x, letter.place.y - size * 0.85f, letter.width, size * 1.1f};
        const bool selected = letter.character >= std::min(e.cursor, e.mark) && letter.character < std::max(e.cursor, e.mark);
        // Hidden while composing, because the letters' positions then include the composed
        // characters, but cursor and mark do not.
        if(focused && selected && e.composed.empty())
            DrawBar(canvas, box, Color::Hex(0x35b9b1, 0.4f));
        if(letter.character >= e.cursor && letter.character < e.cursor + int(e.composed.size()))
            DrawBar(canvas, {box.x, letter.place.y + size * 0.12f, box.width, size * 0.06f}, inside->look.color);
    }
    // Makes the prompt paler; the colour is restored before the cursor bar is drawn.
    if(GetText().empty() && e.composed.empty())
        canvas.color.a *= 0.55f;
    inside->Draw(canvas);
    canvas.color = above;
    if(focused && e.blink < 0.5f)
        DrawBar(canvas, {place.x, place.y - size * 0.85f, std::max(3.f, size * 0.07f), size * 1.1f}, inside->look.color);
    canvas.PopClip();
    canvas.transform = before;
}
}
