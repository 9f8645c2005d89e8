/*
 * Checks where lines break, how far text shrinks and where it stands in its box, and then which
 * shapes the font picks for characters. Laid writes a text in one look and fits it to a box; Lines
 * turns the result back into a string that can be compared. The Font tests call Shape directly.
 * Font::SetLanguage acts on the whole program, so the tests that change it end with English.
 */
#include "engine/gui/TextLayout.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "tests/support/Fonts.h"
#include "tests/support/PlayersWords.h"
#include <gtest/gtest.h>
#include <set>

using gui::TextLayout;

namespace
{
TextLayout Laid(std::string_view text, const TextLayout::Box &box, float size = 40)
{
    TextLayout layout;
    layout.Write(ToCharacters(text), {{0, {.font = &TestFont(), .size = size}}});
    layout.Fit(box);
    return layout;
}

// The lines as they were broken, with a bar between them.
std::string Lines(const TextLayout &layout)
{
    std::string out;
    for(const auto &line : layout.Lines())
    {
        const auto start = [&](int letter) {
            return letter < int(layout.Letters().size()) ? layout.Letters()[letter].character : int(layout.Characters().size());
        };
        out += (out.empty() ? "" : "|") +
               ToUtf8(std::u32string_view(layout.Characters()).substr(start(line.first), start(line.end) - start(line.first)));
    }
    return out;
}
}

TEST(TextLayout, BreaksLinesAsEachLanguageDoes)
{
    struct Case
    {
        std::string text;
        float width;
        std::string lines;
    } cases[] = {
        {"Finds three equal goods for you.", 300, "Finds three equal |goods for you."},
        {"Noch 7 Level!", 200, "Noch 7 |Level!"},
        {"Here is one more slot", 320, "Here is one |more slot"},                                   // never a last word alone
        {"Il reste 12 niveaux !", 300, "Il reste 12 |niveaux !"},                                   // never a mark alone
        {"同じ商品を三つ、集めよう。", 210, "同じ商品を|三つ、|集めよう。"},                        // phrases stay whole if there is room
        {"足元に宝物が！マスをタップして掘ろう。", 400, "足元に宝物が！|マスをタップして掘ろう。"}, // ends with the sentence
        {"Mia Rosaさんに感謝", 180, "Mia |Rosaさんに|感謝"},                                        // a name stays with its title
        {"クリアして宝箱をいっぱいにしよう！", 400, "クリアして宝箱を|いっぱいにしよう！"},
        {"今日だけのお得なセット", 330, "今日だけの|お得なセット"}, // not between the polite o and its noun
        {"收集三件相同的商品。", 185, "收集三件相|同的商品。"},
        {"做得好！現在把架子全部清空吧。", 400, "做得好！|現在把架子全部清空吧。"},
        {"マスが1つ多い", 160, "マスが|1つ多い"}, // a number stays with what it counts
        {"모두 함께 방 12개와", 230, "모두 함께 |방 12개와"},
        {"같은 상품을 모으세요", 190, "같은 상품을 |모으세요"}, // words stay whole
        {"one\n\ntwo", 500, "one\n|\n|two"},
        {"Donaudampfschifffahrt", 120, ""}, // a word alone shrinks instead
    };
    for(const auto &[text, width, lines] : cases)
    {
        const TextLayout layout = Laid(text, {.size = {width, 400}, .wrap = true});
        EXPECT_TRUE(lines.empty() || Lines(layout) == lines) << Lines(layout);
        // The tolerance allows for rounding in the sum of the letters' widths.
        for(const auto &line : layout.Lines())
            EXPECT_LE(line.width, width + 0.1f) << text;
    }
}

TEST(TextLayout, ShrinksThenWrapsThenShrinksFurther)
{
    // An empty box sets no limit, so this is the width the text needs at full size.
    const float whole = Laid("Keep playing now", {}).Lines()[0].width;
    struct Case
    {
        float part; // of the width that it needs
        std::size_t lines;
        // At 0.8 and 0.71 of the width the text shrinks just as much and stays on one line. At 0.6
        // it would get smaller than about 0.7, so it breaks in two and stays near 0.7. At 0.3 two
        // lines aren't enough and it shrinks further.
        float least, most;
    } cases[] = {{1.2f, 1, 1, 1}, {0.8f, 1, 0.79f, 0.81f}, {0.71f, 1, 0.7f, 0.72f}, {0.6f, 2, 0.69f, 0.71f}, {0.3f, 2, 0.35f, 0.6f}};
    for(const auto &[part, lines, least, most] : cases)
    {
        const TextLayout layout = Laid("Keep playing now", {.size = {whole * part, 48}});
        EXPECT_EQ(layout.Lines().size(), lines) << part;
        EXPECT_GE(layout.Shrunk(), least) << part;
        EXPECT_LE(layout.Shrunk(), most) << part;
    }
    // A paragraph fills its box before it shrinks.
    const std::string text = "Check your network and come back when you are connected again, please.";
    // Both have the same width, so only the height can make the second one shrink.
    const TextLayout high = Laid(text, {.size = {300, 400}, .wrap = true}), low = Laid(text, {.size = {300, 120}, .wrap = true});
    EXPECT_EQ(high.Shrunk(), 1);
    EXPECT_LT(low.Shrunk(), 1);
    EXPECT_GT(low.Lines().size(), 1u);
}

TEST(TextLayout, SplitsThePlayersLongWords)
{
    const std::string laughter(104, 'h');
    // There is no space to break at. Without splitsWords a single long word shrinks, as in the
    // table above; here it's cut and keeps its size.
    const TextLayout chat = Laid(laughter, {.size = {770, 2000}, .wrap = true, .splitsWords = true});
    EXPECT_EQ(chat.Shrunk(), 1);
    EXPECT_GT(chat.Lines().size(), 1u);
}

TEST(TextLayout, StandsWhereTheDrawingPutsIt)
{
    const TextLayout middle = Laid("Next", {.size = {400, 100}}, 50);
    // The pen stands on the baseline, 0.35 of the size below the middle of the line: 50 + 17.5 =
    // 67.5.
    EXPECT_NEAR(middle.Lines()[0].pen.y, 50 + 0.35f * 50, 0.01f);
    // Equal space on both sides: twice the left gap plus the width fills the box.
    EXPECT_NEAR(middle.Lines()[0].pen.x * 2 + middle.Lines()[0].width, 400, 0.01f);
    const TextLayout two = Laid("a\nb", {.size = {400, 200}, .align = 1, .valign = 1}, 50);
    // Lines are 1.12 sizes apart, 56 at size 50.
    EXPECT_NEAR(two.Lines()[1].pen.y - two.Lines()[0].pen.y, 56, 0.01f);
    EXPECT_NEAR(two.Lines()[1].pen.x + two.Lines()[1].width, 400, 0.01f);
    // Aligned to the bottom, the last line has its middle half a line above the edge, 200 - 28 =
    // 172, and its baseline at 189.5.
    EXPECT_NEAR(two.Lines()[1].pen.y, 200 - 28 + 0.35f * 50, 0.01f);
}

TEST(Font, ChineseCharactersHaveNationalForms)
{
    // Counts the different shapes that the first character gets for readers of three languages: 3
    // if each sees another one, 1 if all see the same. The rest of the text matters, because one
    // face is chosen for the whole word.
    const auto shapes = [](const char32_t *text) {
        std::set<std::uint32_t> found;
        for(const char *language : {"JA", "ZH", "EN"})
        {
            Font::SetLanguage(language);
            std::vector<Font::Letter> letters;
            TestFont().Shape(text, letters);
            found.insert(letters.front().shape);
        }
        return found.size();
    };
    EXPECT_EQ(shapes(U"今日"), 3u);
    EXPECT_EQ(shapes(U"今鱻"), 1u);       // a rare one, in a chat message: no word mixes two faces
    EXPECT_EQ(shapes(U"誰か直して"), 2u); // Japanese has all of its characters, not only those of the game's texts
}

TEST(Font, DrawsWhatPlayersWriteForReadersOfEveryLanguage)
{
    const auto shape = [](std::u32string_view text) {
        std::vector<Font::Letter> letters;
        TestFont().Shape(text, letters);
        return letters;
    };
    // The shape that stands in for what no face can draw. Finding it anywhere below means a
    // character is missing.
    const std::uint32_t box = shape(U"\xfffd")[0].shape;
    for(const char *reader : {"EN", "FR", "DE", "JA", "KO", "RU", "IT", "ZH", "ES", "PT"})
    {
        Font::SetLanguage(reader);
        for(const auto &[name, line] : playersWords)
            for(const std::u32string &text : {ToCharacters(name), ToCharacters(line)})
                for(const Font::Letter &letter : shape(text))
                {
                    // One letter may stand for several characters; this is the one it points to.
                    const char32_t c = text[letter.character];
                    const bool isSeen = letter.shape & 0xffffff && letter.shape != box;
                    // These two needn't be seen: a variation selector and a skin tone, which only
                    // change the sign before them.
                    EXPECT_TRUE(isSeen || c == 0xfe0f || c == 0x1f3fd) << reader << " lacks " << std::hex << int(c) << " in " << line;
                }
    }
    Font::SetLanguage("EN");
}

TEST(Font, DrawsEveryLanguageAndSurvivesBrokenText)
{
    const Font &font = TestFont();
    const auto shape = [&](std::string_view text) {
        std::vector<Font::Letter> letters;
        font.Shape(ToCharacters(text), letters);
        return letters;
    };
    for(const char *text : {"Level", "Prêt à jouer ? Où ça…", "Größe ÄÖÜß", "レベル選択、目標", "레벨 시작", "Уровень ёжик", "È così",
                            "關卡獎勵", "¿Señor?", "São João ção", "สวัสดีครับ", "नमस्ते", "❤️⭐🎁👍", "0123456789 +-/%:x×$€"})
        for(const auto &letter : shape(text))
            EXPECT_TRUE(letter.shape & 0xffffff) << text << " lacks character " << letter.character;

    // The bytes are U+FFFD in UTF-8, so the unknown letter is drawn as the replacement character.
    EXPECT_EQ(shape("ܐ")[0].shape, shape("\xef\xbf\xbd")[0].shape); // of a script without a face

    EXPECT_EQ(shape("0")[0].shape, shape("O")[0].shape);
    // The skin tone remains as a letter but takes no room.
    EXPECT_EQ(shape("👍🏽").back().advance, 0); // drawn without the skin's colour
    const auto family = shape("👨‍👩‍👧a");
    // The family is five characters, three people and two joiners, drawn as one letter. So the a
    // is the second letter but character 5.
    EXPECT_EQ(family.back().character, 5);
    EXPECT_EQ(family.size(), 2u);
    // Nothing is compared: it's enough that laying out comes to an end, in a box so small that it
    // has to break and shrink. The length 3 is given because the text starts with a zero, where a
    // plain literal would end.
    for(const std::string_view broken : {std::string_view("\xff\xfe"), std::string_view("a\xe4\xb8"), std::string_view("\0\x01\x7f", 3),
                                         std::string_view("\xf0\x9f\x8f\xbd"), std::string_view("\xcc\x81"), std::string_view("Hi 🇩🇪🇫🇷"),
                                         std::string_view("\xef\xbf\xbf"), std::string_view("\xe2\x80\x8d\xef\xb8\x8f")})
        Laid(broken, {.size = {10, 10}, .wrap = true});
}
