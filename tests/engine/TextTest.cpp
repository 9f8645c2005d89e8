#include "engine/gui/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "tests/Drawing.h"
#include "tests/Fonts.h"
#include <gtest/gtest.h>

using namespace gui;

namespace
{
struct TextTest : testing::Test
{
    TextTest()
    {
        TestFont();
        OffScreen();
        stage.SetScreen(1080, 1920);
    }

    Text &Add(std::string text, Rect place, TextData look = {})
    {
        look.text = std::move(text);
        ElementData data{.kind = Kind::Text, .position = place.Corner(), .size = place.Size()};
        data.texts.push_back(look);
        return stage.Root().AddNew(std::make_unique<Text>(data));
    }
    void Ground(Color color, Rect place)
    {
        Graph &graph = stage.Root().AddNew(std::make_unique<Graph>());
        graph.SetShape({.shape = 1, .fill = color, .corner = 30});
        graph.SetPosition(place.Corner());
        graph.SetSize(place.Size());
    }
    Picture Draw(const std::string &name = "") // as large as on a phone
    {
        RenderTarget target(1080, 1920, true);
        target.Begin();
        stage.Step(1 / 60.f);
        stage.Draw(canvas);
        target.End();
        const Picture picture = target.Read();
        if(!name.empty())
            SavePicture(picture, name);
        return picture;
    }

    Stage stage;
    Canvas canvas;
};
}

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
        Ground(Color::Hex(ground), {30, y, 500, 168});
        Add(title, {68, y, 424, 168}, {.size = 76, .outline = Color::Hex(line), .outlineWidth = 0.17f});
        Add(small, {560, y, 490, 168}, {.size = 48, .color = Color::Hex(0x7a3f16), .align = -1, .wrap = true});
        y += 188;
    }
    Draw("texts");
}
