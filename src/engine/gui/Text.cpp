/*
 * Turns a text into triangles in three stages: Write makes characters and styled runs, Place fits
 * them into the box, and MakeTriangles builds quads grouped by texture page. The member stale
 * names the earliest stage that must run again; setters raise it through Spoil, and each stage
 * passes on to the next. Text::Draw runs Place before Inside::Draw, and an unchanged text without
 * pictures draws its stored corners again. The words are kept raw, so that variables can be filled
 * in anew whenever one changes.
 */
#include "engine/gui/Text.h"
#include "engine/base/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/TextInside.h"
#include <algorithm>
#include <utility>

namespace gui
{
static std::function<std::string(const std::string &)> translator;

// Asked only when a text is constructed or gets a key through Apply, so existing texts keep their
// words until then.
void Text::SetTranslator(std::function<std::string(const std::string &key)> translate) { translator = std::move(translate); }

// ---- words ----

// Replaces "{name}" and "{name=value}". Translators write these, so anything malformed is kept as ordinary text.
std::string Text::Inside::FillPlaces() const
{
    std::string out;
    for(std::size_t at = 0; at < text.size();)
    {
        const std::size_t open = std::min(text.find('{', at), text.size());
        out.append(text, at, open - at);
        if(open == text.size())
            break;
        // Stops at a second opening brace too: in "{a{b}" with b set to 2, the first brace is
        // copied, the search goes on behind it, and the result is "{a2".
        const std::size_t close = text.find_first_of("{}", open + 1);
        if(close == text.npos || text[close] == '{')
        {
            out += '{';
            at = open + 1;
            continue;
        }
        const std::string_view inner = std::string_view(text).substr(open + 1, close - open - 1);
        const std::size_t equals = inner.find('=');
        // Without an equals sign, substr(0, npos) is the whole name. "{count=1}" looks for count
        // and falls back to 1.
        const auto known = std::find_if(vars.begin(), vars.end(), [&](const auto &var) { return var.first == inner.substr(0, equals); });
        if(known != vars.end())
            out += known->second;
        else if(equals != inner.npos && equals > 0)
            out += inner.substr(equals + 1);
        else
            out.append(text, open, close + 1 - open);
        // Goes on behind the brace, so braces inside a variable's value are not filled in again.
        at = close + 1;
    }
    return out;
}

TextStyle Text::Inside::Style() const
{
    return {
        .font = &Font::Find(look.font), .size = look.size, .color = look.color, .outline = look.outline, .outlineWidth = look.outlineWidth};
}

TextLayout::Box Text::Inside::Box(Vec2 size) const
{
    return {.size = size,
            .align = look.align,
            .valign = look.valign,
            .wrap = look.wrap,
            .shrink = look.shrink,
            .oneLine = written,
            .splitsWords = plain,
            .lineGap = look.lineGap,
            .letterGap = look.letterGap};
}

void Text::Inside::Write()
{
    if(stale != Stale::Words)
        return;
    stale = Stale::Places;
    std::u32string characters;
    std::vector<TextLayout::Run> runs;
    // The replacement wins over everything else. For marked texts, variables are filled in before
    // the tags are read, so a value may bring tags of its own; plain words skip both.
    if(other)
    {
        characters = *other;
        runs.push_back({0, Style()});
    }
    else if(marked && !plain)
        ReadMarkup(FillPlaces(), Style(), characters, runs);
    else
    {
        characters = ToCharacters(plain || written ? text : FillPlaces());
        runs.push_back({0, Style()});
    }
    layout.Write(std::move(characters), std::move(runs));
}

void Text::Inside::Place(Vec2 size)
{
    Write();
    if(stale != Stale::Places)
        return;
    layout.Fit(Box(size));
    stale = Stale::Triangles;
}

// ---- drawing ----

void Text::Inside::AddQuad(const Texture *page, Canvas::Shading shading, Rect place, Rect uv, std::uint32_t color, std::uint32_t extra)
{
    // A new batch starts only when page or shading differs from the last one, so the quads keep
    // their order. Batches count in quads: after 3 quads there are 12 corners, and the next batch
    // starts at 3.
    if(batches.empty() || batches.back().page != page || batches.back().shading != shading)
        batches.push_back({page, shading, int(corners.size() / 4), 0});
    ++batches.back().count;
    corners.push_back({{place.x, place.y}, {uv.x, uv.y}, color, extra});
    corners.push_back({{place.Right(), place.y}, {uv.Right(), uv.y}, color, extra});
    corners.push_back({{place.Right(), place.Bottom()}, {uv.Right(), uv.Bottom()}, color, extra});
    corners.push_back({{place.x, place.Bottom()}, {uv.x, uv.Bottom()}, color, extra});
}

void Text::Inside::AddLetter(const TextLayout::Letter &letter, const LetterPicture &picture, std::uint32_t color, float outside)
{
    const Vec2 pen = letter.place + letter.offset * letter.size;
    const Rect place = {pen.x + picture.place.x * letter.size, pen.y + picture.place.y * letter.size, picture.place.width * letter.size,
                        picture.place.height * letter.size};
    if(picture.colored)
        AddQuad(picture.page, Canvas::Shading::Picture, place, picture.uv, color, 0);
    else
        AddQuad(picture.page, Canvas::Shading::Distance, place, picture.uv, color, Canvas::Edge(picture.Edge(outside)));
}

// All outlines are drawn before the letters, so that no outline covers a neighbouring letter.
void Text::Inside::MakeTriangles()
{
    corners.clear();
    batches.clear();
    for(const bool outline : {true, false})
        for(const auto &letter : layout.Letters())
        {
            // Counts characters, not letters: 5 shows characters 0 to 4, and a negative count
            // shows all. Leaving the loop here relies on letters following the order of the
            // characters.
            if(visible >= 0 && letter.character >= visible)
                break;
            const TextStyle &style = layout.Runs()[letter.run].style;
            if(style.picture)
            {
                if(outline)
                    continue;
                const PictureData &about = *style.picture.operator->();
                const Texture &page = style.picture.Page();
                // The picture fills the letter's width and is centred on the line's middle, 0.35
                // of the font size above the baseline. With size 100, baseline 200 and a scaled
                // height of 80, top is 200 - 35 - 40 = 125.
                const float k = letter.width / std::max(1.f, about.size.x),
                            top = letter.place.y - letter.size * 0.35f - about.size.y * k / 2;
                AddQuad(&page, Canvas::Shading::Picture,
                        {letter.place.x + about.offset.x * k, top + about.offset.y * k, about.part.x * k, about.part.y * k},
                        {about.place.x / float(page.width), about.place.y / float(page.height), about.place.width / float(page.width),
                         about.place.height / float(page.height)},
                        ~0u, 0);
                continue;
            }
            if(outline && (style.outlineWidth <= 0 || style.outline.a <= 0))
                continue;
            const LetterPicture &picture = Font::Picture(letter.shape);
            if(!picture.page || (outline && picture.colored))
                continue;
            // Coloured pictures get white with the text's alpha instead of the text's colour.
            const Color color = outline ? style.outline : picture.colored ? Color{1, 1, 1, style.color.a} : style.color;
            AddLetter(letter, picture, Canvas::Pack(color), outline ? style.outlineWidth * 0.53f : 0); // 0.5 would leave pinholes
        }
}

void Text::Inside::Draw(Canvas &canvas)
{
    // Atlas pages may be freed between frames, so a text with pictures looks them up in every frame.
    const bool pictures = std::ranges::any_of(layout.Runs(), [](const TextLayout::Run &run) { return bool(run.style.picture); });
    // The exchange must stand first, since it has to run for texts with pictures too. Calling this
    // before Place would lose a change: Words or Places is not Triangles, so nothing is rebuilt,
    // yet stale becomes Nothing.
    if(std::exchange(stale, Stale::Nothing) == Stale::Triangles || pictures)
        MakeTriangles();
    static std::vector<std::uint16_t> indices; // the same for all: two triangles a letter
    // The indices have 16 bits; 8000 letters use corners 0 to 31999.
    constexpr int most = 8000;                 // letters in one go
    if(indices.empty())
        for(int i = 0; i < most; ++i)
            for(const int corner : {0, 1, 2, 0, 2, 3})
                indices.push_back(std::uint16_t(i * 4 + corner));
    // Each part passes its own corners, so the same indices, counted from 0, fit every part. A
    // batch of 20000 letters goes out as 8000, 8000 and 4000.
    for(const Batch &batch : batches)
        for(int done = 0; done < batch.count; done += most)
        {
            const std::size_t count = std::min(most, batch.count - done);
            canvas.Triangles(batch.page, std::span(corners).subspan(std::size_t(batch.first + done) * 4, count * 4),
                             std::span(indices).first(count * 6), batch.shading);
        }
}

void Text::Draw(Canvas &canvas)
{
    inside->Place(Size());
    inside->Draw(canvas);
}

// ---- properties ----

Text::Text(const ElementData &data) : Object(&data), inside(std::make_unique<Inside>())
{
    passive = true;
    inside->marked = data.kind == Kind::RichText;
    if(!data.texts.empty())
        inside->look = data.texts.front();
    inside->text = data.key.empty() || !translator ? inside->look.text : translator(data.key);
}

Text::Text() : inside(std::make_unique<Inside>()) { passive = true; }
Text::~Text() = default;

void Text::SetText(std::string_view text)
{
    // The same words count as new after SetWords, because variables and markup apply to them
    // again.
    if(text != inside->text || inside->plain)
    {
        inside->text = text;
        inside->plain = false;
        inside->Spoil(Inside::Stale::Words);
    }
    Changed(Property::Text);
}

void Text::SetWords(std::string_view words)
{
    SetText(words);
    // Set after SetText, which clears it. Spoil is needed here because SetText may skip it for
    // equal words, though these must now be read literally.
    inside->plain = true;
    inside->Spoil(Inside::Stale::Words);
}

const std::string &Text::GetText() const { return inside->text; }

void Text::SetVar(std::string_view name, std::string_view value)
{
    auto known = std::find_if(inside->vars.begin(), inside->vars.end(), [&](const auto &var) { return var.first == name; });
    // A new variable does not return early even with an empty value: "{n=1}" showed its default 1
    // and must now show nothing.
    if(known == inside->vars.end())
        known = inside->vars.insert(known, {std::string(name), std::string()});
    else if(known->second == value)
        return;
    known->second = value;
    inside->Spoil(Inside::Stale::Words);
}

void Text::SetVar(std::string_view name, long long value) { SetVar(name, std::string_view(ToText(value))); }

void Text::SetFontSize(float size)
{
    inside->look.size = size;
    // Write copies size, colour and outline into the runs, so a change of look has to start there;
    // spoiling only the places would lay out the old style.
    inside->Spoil(Inside::Stale::Words);
    Changed(Property::FontSize);
}

float Text::FontSize() const { return inside->look.size; }

void Text::SetColor(Color color)
{
    inside->look.color = color;
    inside->Spoil(Inside::Stale::Words);
    Changed(Property::Color);
}

void Text::SetOutline(Color color, float width)
{
    inside->look.outline = color;
    // Apply passes only a colour; the negative default then keeps the present width.
    if(width >= 0)
        inside->look.outlineWidth = width;
    inside->Spoil(Inside::Stale::Words);
    Changed(Property::Outline);
}

Vec2 Text::TextSize() const
{
    inside->Write();
    // NaturalSize breaks the lines anew at full size and so overwrites the fitted layout; the next
    // Place has to fit it again.
    inside->Spoil(Inside::Stale::Places);
    return inside->layout.NaturalSize(inside->Box(Size()));
}

void Text::SetVisibleCharacters(int count)
{
    // The layout stays, so lines do not wrap differently while a text is typed out.
    if(std::exchange(inside->visible, count) != count)
        inside->Spoil(Inside::Stale::Triangles);
}

void Text::Resized(Vec2) { inside->Spoil(Inside::Stale::Places); }

bool Text::Apply(const Value &value)
{
    switch(value.property)
    {
    case Property::Text:
        SetText(value.text);
        return true;
    case Property::Key:
        textKey = value.text; // empty: the text is no longer translated
        if(!textKey.empty())
        {
            SetText(translator ? translator(textKey) : textKey);
            inside->Spoil(Inside::Stale::Words); // equal characters may have another form in the new language
        }
        return true;
    case Property::FontSize:
        SetFontSize(value.x);
        return true;
    case Property::Color:
        SetColor({value.x, value.y, value.z, value.w});
        return true;
    case Property::Outline:
        SetOutline({value.x, value.y, value.z, value.w});
        return true;
    default:
        return Object::Apply(value);
    }
}

bool Text::Get(Value &value) const
{
    const auto color = [&](Color c) {
        value.x = c.r;
        value.y = c.g;
        value.z = c.b;
        value.w = c.a;
        return true;
    };
    switch(value.property)
    {
    case Property::Text:
        // The raw words, with variables and tags still in them, not what is drawn.
        value.text = inside->text;
        return true;
    case Property::Key:
        value.text = textKey;
        return true;
    case Property::FontSize:
        value.x = inside->look.size;
        return true;
    case Property::Color:
        return color(inside->look.color);
    case Property::Outline:
        return color(inside->look.outline);
    default:
        return Object::Get(value);
    }
}
}
