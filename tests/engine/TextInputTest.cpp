/*
 * Types, presses keys and composes text in an input field through the stage, which hands them to
 * whatever has the focus. The fixture gives the focus to a field for 12 characters, so that tests
 * can type at once. Expected values are what GetText returns, except where the laid out lines are
 * measured.
 */
#include "engine/app/Input.h"
#include "engine/base/Text.h"
#include "engine/gui/TextInside.h"
#include "tests/engine/Gui.h"
#include "tests/support/Fonts.h"

using namespace gui;

namespace
{
struct Measure : Text
{
    static const TextLayout &Layout(Text &text)
    {
        // The pointer to the member is formed through the derived class, where access to it is
        // allowed, but it has the type of a member of the base and so fits any Text. Place has to
        // come before the layout is read. The returned reference is good only as long as the text
        // lives.
        auto &inside = *(text.*&Measure::inside);
        inside.Place(text.Size());
        return inside.layout;
    }
};

struct TextInputTest : GuiTest
{
    TextInputTest()
    {
        // Comes first, so that the font is there before a field needs it.
        TestFont();
        input = &AddField(600, 12);
        input->TakeFocus();
    }
    TextInput &AddField(float width, int limit)
    {
        ElementData data{.kind = Kind::TextInput, .size = {width, 60}};
        data.texts.push_back({.size = 50, .align = -1, .prompt = "Your name", .limit = limit});
        return stage.Root().AddNew(std::make_unique<TextInput>(data));
    }
    void Press(std::initializer_list<int> keys, bool shift = false, bool control = false)
    {
        for(const int key : keys)
            stage.Key(key, shift, control);
    }
    TextInput *input;
};
}

TEST_F(TextInputTest, WritesAndErasesWholeCharacters)
{
    EXPECT_TRUE(stage.WantsText());
    stage.Type("Zoë 👨‍👩‍👧");
    EXPECT_EQ(input->GetText(), "Zoë 👨‍👩‍👧");
    Press({Key::Backspace, Key::Backspace, Key::Backspace}); // the family goes as one
    EXPECT_EQ(input->GetText(), "Zo");
    Press({Key::Left});
    // Typed between Z and o; tab and line break each become a space.
    stage.Type("\ti\n");
    EXPECT_EQ(input->GetText(), "Z i o");
    Press({Key::Home, Key::Delete, Key::Right});
    // Shift selects from behind the first space to the end, so the p replaces "i o".
    Press({Key::End}, true);
    stage.Type("p");
    EXPECT_EQ(input->GetText(), " p");
    stage.Type("\xff\xf0{x=1}[b]"); // only words, and never longer than allowed
    stage.Type("too long for it");
    EXPECT_EQ(CountCharacters(input->GetText()), 12u);
    // The two broken bytes become one character of three bytes each. With " p" that makes 8 bytes,
    // and 2 + 2 + 8 = 12 characters, so nothing of the next text fits. Braces and brackets stay
    // plain letters.
    EXPECT_EQ(input->GetText().substr(8), "{x=1}[b]");
}

TEST_F(TextInputTest, KeepsOneLineOfAnyAlphabet)
{
    const std::pair<const char *, const char *> cases[] = {
        {"あ　い", "あ　い"}, // the space of a Japanese keyboard
        {"a\u2028b\u2029c\u0085d", "a b c d"},
        {"a\u001bb\u007fc\u009fd", "abcd"},
    };
    for(const auto &[typed, kept] : cases)
    {
        input->SetText("");
        stage.Type(typed);
        EXPECT_EQ(input->GetText(), kept);
    }
}

// One's own name is seen whole. A message scrolls instead, because its letters would become too small.
TEST_F(TextInputTest, ShrinksANameToItsField)
{
    // The fields differ only in their limit, and that decides whether the words shrink or scroll.
    TextInput &name = AddField(250, 15), &message = AddField(250, 200);
    for(TextInput *field : {&name, &message})
        field->SetWords("お花屋さんのゆいちゃん");
    ASSERT_EQ(Measure::Layout(name).Lines().size(), 1u);
    EXPECT_LE(Measure::Layout(name).Lines()[0].width, 250.1f);
    EXPECT_EQ(Measure::Layout(message).Shrunk(), 1);
}

TEST_F(TextInputTest, HandlersMayWriteTheTextBack)
{
    int told = 0;
    input->Changed.Set([&] {
        ++told;
        if(input->GetText().size() > 3)
            input->SetText(input->GetText().substr(0, 3));
    });
    for(const char *letter : {"a", "b", "c", "d", "e"})
        stage.Type(letter);
    EXPECT_EQ(input->GetText(), "abc");
    EXPECT_EQ(told, 5);
    input->SetText("");
    // Nothing is left to erase, so nothing changed and nobody is told. The SetText before it was
    // silent too.
    Press({Key::Backspace});
    EXPECT_EQ(told, 5);
}

TEST_F(TextInputTest, CopiesCutsAndPastes)
{
    std::string board = "x\ny";
    TextInput::SetClipboard({[&] { return board; }, [&](const std::string &text) { board = text; }});
    stage.Type("ab");
    Press({'v'}, false, true);
    // The line break on the board is pasted as a space, and the board itself is left as it was.
    EXPECT_EQ(input->GetText(), "abx y");
    Press({Key::Left, Key::Left}, true);
    Press({'c'}, false, true);
    EXPECT_EQ(board, " y");
    Press({'a', 'x'}, false, true);
    EXPECT_EQ(board, "abx y");
    EXPECT_EQ(input->GetText(), "");
    // The clipboard is static and its functions refer to the local board, so they must not outlive
    // this test.
    TextInput::SetClipboard({});
}

TEST_F(TextInputTest, ShowsWhatIsStillPutTogether)
{
    stage.Type("ab");
    Press({Key::Left});
    // Unfinished text is shown but isn't part of GetText until it's typed or the field loses the
    // focus.
    stage.Compose("にほ", 2);
    Press({Key::Backspace, Key::Enter}); // belong to the one who puts them together
    EXPECT_EQ(input->GetText(), "ab");
    stage.Compose("", 0);
    // What was put together arrives as ordinary typing, at the cursor between a and b.
    stage.Type("日本");
    EXPECT_EQ(input->GetText(), "a日本b");
    stage.Compose("ご", 1);
    stage.SetFocus(nullptr); // tapped elsewhere
    // Losing the focus keeps the unfinished character instead of dropping it. The "!" after that
    // reaches no field.
    EXPECT_EQ(input->GetText(), "a日本ごb");
    stage.Type("!");
    EXPECT_EQ(input->GetText(), "a日本ごb");
}
