/*
 * Draws text objects off screen and checks them by their width, their pixels and the taps they
 * answer. Add and Ground put objects on the stage, later ones above earlier ones, and Draw steps
 * the stage once, renders it and reads the picture back. Pictures that are given a name are also
 * saved.
 */
#include "engine/gui/Text.h"
#include "engine/graphics/Texture.h"
#include "tests/engine/Gui.h"
#include "tests/support/Drawing.h"
#include "tests/support/Fonts.h"

using namespace gui;

namespace
{
struct TextTest : GuiTest
{
    TextTest()
    {
        TestFont();
        OffScreen();
    }

    Text &Add(std::string text, Rect place, TextData look = {})
    {
        // Replaces any text already in the look, so callers set only the style there.
        look.text = std::move(text);
        ElementData data{.kind = Kind::Text, .position = place.Corner(), .size = place.Size()};
        data.texts.push_back(look);
        return stage.Root().AddNew(std::make_unique<Text>(data));
    }
    void Ground(Color color, Rect place)
    {
        Graph &graph = stage.Root().AddNew(std::make_unique<Graph>());
        graph.SetShape({.shape = Shape::Rectangle, .fill = color, .corner = 30});
        graph.SetPosition(place.Corner());
        graph.SetSize(place.Size());
    }
    Picture Draw(const std::string &name = "") // as large as on a phone
    {
        RenderTarget target(1080, 1920, true);
        target.Begin();
        // Moves the stage on by one frame before drawing, so each call of Draw also lets time
        // pass.
        stage.Step(1 / 60.f);
        stage.Draw(canvas);
        target.End();
        const Picture picture = target.Read();
        if(!name.empty())
            SavePicture(picture, name);
        return picture;
    }

    Canvas canvas;
};
}

// Has no expectations; its result is the saved picture. Ten rows, 188 apart from 20 on, end at
// 1880 and so fit into the height of 1920.
TEST_F(TextTest, TenLanguagesOnTheColoursOfTheGame)
{
    struct Row
    {
        unsigned ground, line;
        const char *title, *small;
    } rows[] = {
        {0x6fd536, 0x1b6411, "Play on", "Finds three equal goods for you."},
        {0x3fa8f7, 0x123f80, "Continuer à jouer", "Il reste 10 niveaux avant le coffre !"},
        {0xffae24, 0x873806, "Größe wählen", "Gewinne 7 weitere Level, um sie zu öffnen."},
        {0xfa5b48, 0x740f25, "ゲームを続ける", "同じ商品を三つ集めてください。"},
        {0xf9605f, 0x7f1433, "계속하기", "같은 상품 세 개를 모으세요."},
        {0x35b9b1, 0x0a4d58, "Продолжить игру", "Собери три одинаковых товара."},
        {0x8f5cf0, 0x3a157f, "Così è più bello", "Vinci altri 7 livelli per aprirlo."},
        {0xffd23c, 0x8f4307, "繼續遊戲", "收集三件相同的商品，贏得獎勵。"},
        {0xf7bd6b, 0x8a4a1c, "¡Señor, 2000!", "Gana 7 niveles más para abrirlo."},
        {0xcfcabf, 0x6b645a, "Configuração", "❤️ 5 ⭐ 36 🎁 Não há vidas agora 👍"},
    };
    Ground(Color::Hex(0xfffbf2), {0, 0, 1080, 1920});
    float y = 20;
    for(const auto &[ground, line, title, small] : rows)
    {
        // Added before its title, so that it lies behind it.
        Ground(Color::Hex(ground), {30, y, 500, 168});
        Add(title, {68, y, 424, 168}, {.size = 76, .outline = Color::Hex(line), .outlineWidth = 0.17f});
        Add(small, {560, y, 490, 168}, {.size = 48, .color = Color::Hex(0x7a3f16), .align = -1, .wrap = true});
        y += 188;
    }
    Draw("texts");
}

// The width of the text shows what has been filled in.
TEST_F(TextTest, PlacesAreFilledIn)
{
    struct Case
    {
        const char *text, *shown;
    } cases[] = {
        {"x{count=1}", "x25"},        {"{count} of {all=30}", "25 of 30"},
        {"{count}{count=3}", "2525"}, {"{0} {nobody} {} {count", "{0} {nobody} {} {count"},
        {"{{count=1}}", "{25}"},      {"{=a} {count=", "{=a} {count="},
        {"[b]{count=1}", "[b]25"},
    };
    for(const auto &[text, shown] : cases)
    {
        Text &filled = Add(text, {0, 0, 900, 50});
        filled.SetVar("count", 25);
        // The second text has no values set, so its places stay as written and its width is that
        // of the expected words.
        EXPECT_EQ(filled.TextSize().x, Add(shown, {0, 0, 900, 50}).TextSize().x) << text;
        // The text keeps its places; filling them in changes only what is shown.
        EXPECT_EQ(filled.GetText(), text);
    }
    Text &name = Add("", {0, 0, 900, 50});
    name.SetVar("x", "long words");
    // SetWords shows the braces as they are, SetText fills in the longer value. So the same string
    // gets wider.
    name.SetWords("{x}");
    const float width = name.TextSize().x;
    name.SetText("{x}");
    EXPECT_GT(name.TextSize().x, width);
}

TEST_F(TextTest, MarkupChangesTheLookAndTellsLinks)
{
    ElementData data{.kind = Kind::RichText, .size = {900, 200}};
    // The unknown tag and the closing tag without a beginning are there on purpose: they must not
    // disturb the rest. The link contains a colour of its own, which must not cut it in two.
    data.texts.push_back({.text = "You have [color=#fa5b48]5 < 6 lives[/color], [size=90]ask[/size] [url=club]your "
                                  "[color=#3fa8f7]club[/color][/url]! [nothing] [/b]",
                          .size = 50,
                          .color = Color::Hex(0x7a3f16),
                          .align = -1,
                          .wrap = true});
    auto &rich = stage.Root().AddNew(std::make_unique<RichText>(data));
    std::string told;
    rich.LinkClicked.Set([&](const std::string &link) { told += link; });
    const Picture picture = Draw("markup");
    int red = 0, blue = 0;
    for(int x = 0; x < 900; ++x)
        for(int y = 0; y < 200; ++y)
        {
            const auto *p = picture.At(x, y);
            // Counts only pixels of the pure colour; the smoothed edges of letters have other
            // values.
            red += p[0] == 0xfa && p[1] == 0x5b;
            blue += p[0] == 0x3f && p[1] == 0xa8;
        }
    EXPECT_GT(red, 500);
    EXPECT_GT(blue, 500);
    // 45 taps along one row. At least three in succession have to hit the link, and fewer than 15,
    // as each hit adds four letters and the total must stay below 60. So words beside the link
    // don't answer.
    for(int x = 10; x < 900; x += 20)
        Tap({float(x), 70});
    EXPECT_NE(told.find("clubclubclub"), std::string::npos);
    EXPECT_LT(told.size(), 60u);
}

TEST_F(TextTest, LettersAppearOneByOne)
{
    Text &text = Add("日本 ok", {0, 0, 400, 100}, {.size = 80, .align = -1});
    std::vector<int> edges; // the last column that is drawn
    // From nothing to all, which is -1.
    for(const int count : {0, 1, 2, 3, 4, -1})
    {
        text.SetVisibleCharacters(count);
        const Picture picture = Draw();
        int edge = 0;
        for(int x = 0; x < 400; ++x)
            for(int y = 0; y < 100; ++y)
                if(picture.At(x, y)[0] > 128)
                    edge = x;
        edges.push_back(edge);
    }
    EXPECT_EQ(edges[0], 0);
    EXPECT_GT(edges[1], 0);
    EXPECT_GT(edges[2], edges[1]);
    // The third character is the space: it counts as one step but draws nothing, so the edge
    // stays.
    EXPECT_EQ(edges[3], edges[2]);
    EXPECT_GT(edges[4], edges[3]);
    EXPECT_GT(edges[5], edges[4]);
}
