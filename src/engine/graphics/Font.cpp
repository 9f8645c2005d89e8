/*
 * Turns text into placed letters with HarfBuzz, and letters into pictures on shared texture pages
 * with FreeType. Load fills the library of faces and fonts from a table. Shape then splits a text
 * into runs of one face, which opens faces as they are needed, and gives each visible letter a
 * shape number. Picture takes such a number, so it relies on Shape having opened that face, and
 * stores the glyph on a page once, as a distance field or as a halved emoji. Faces, pages and
 * pictures live in the single Font::Library, which the fonts refer to by face number.
 */
#include "engine/graphics/Font.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/graphics/DistanceField.h"
#include "engine/graphics/FontTable.h"
#include "engine/graphics/Texture.h"
#include <algorithm>
#include <ft2build.h>
#include <hb.h>
#include <unordered_map>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace
{
constexpr int raster = 64, reach = 9; // pixels: the size at which letters are stored, and the reach of their distance fields
constexpr int pageSize = 1024;

bool IsAccent(char32_t c) { return c >= 0x300 && c < 0x370; }

// A font file, which is decompressed and opened when its first letter is needed.
class Face
{
public:
    Face(const FontTable::Face &about, std::shared_ptr<const Bundle> bundle) : about(about), bundle(std::move(bundle)) {}

    const FontTable::Face about;
    hb_font_t *shaper = nullptr;
    FT_Face drawer = nullptr;
    float units = 1; // of the face in the font size

    // The table is asked first, so a face is not decompressed for a character outside its listed
    // ranges. The opened file has the last word, because a listed range may contain characters
    // that the file lacks.
    bool Has(char32_t c)
    {
        hb_codepoint_t glyph = 0;
        return about.MayHave(c) && Open() && hb_font_get_nominal_glyph(shaper, c, &glyph);
    }
    // True if it can also draw what the next character makes of this one: an accented letter or an emoji.
    bool HasTogether(char32_t c, char32_t next)
    {
        // An emoji selector or a keycap asks for the colour form. Colored needs an open face, so
        // Has must have succeeded before this is called.
        if(next == 0xfe0f || next == 0x20e3)
            return Colored();
        hb_codepoint_t both = 0;
        // The face needs either the accent itself or the composed letter: for "e" and U+0301 a
        // face without U+0301 still qualifies if it has U+00E9.
        return !IsAccent(next) || Has(next) || (hb_unicode_compose(hb_unicode_funcs_get_default(), c, next, &both) && Has(both));
    }
    bool Colored() const { return drawer && FT_HAS_COLOR(drawer); }

private:
    bool Open()
    {
        // The bundle is given up at the first attempt, whatever its outcome. After a failure
        // shaper stays null, so later calls return false without reading the file or logging
        // again.
        if(!bundle)
            return shaper;
        const auto container = std::exchange(bundle, nullptr);
        const auto packed = container->Find(about.name);
        const auto file = packed ? Bundle::Read(*packed, about.name) : nullptr;
        bytes = file ? file->Find(about.name) : nullptr;
        static const FT_Library library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        if(!bytes || FT_New_Memory_Face(library, bytes->data(), FT_Long(bytes->size()), 0, &drawer))
        {
            Log::Error("fonts: {0} cannot be opened", about.name);
            return false;
        }
        // A face with fixed sizes holds bitmaps, of which the first size is taken. Outlines are
        // scaled to `raster` pixels instead.
        if(FT_HAS_FIXED_SIZES(drawer))
            FT_Select_Size(drawer, 0);
        else
            FT_Set_Pixel_Sizes(drawer, 0, raster);
        hb_blob_t *blob = hb_blob_create(reinterpret_cast<const char *>(bytes->data()), unsigned(bytes->size()), HB_MEMORY_MODE_READONLY,
                                         nullptr, nullptr);
        hb_face_t *face = hb_face_create(blob, 0);
        shaper = hb_font_create(face);
        // Dividing HarfBuzz's measures by this gives parts of the font size. With 1000 units to
        // the em and a size of 1.25 it is 800, so an advance of 500 becomes 0.625.
        units = float(hb_face_get_upem(face)) / about.size;
        // These calls release only the references held here: the font keeps its face, and the face
        // keeps the blob.
        hb_face_destroy(face);
        hb_blob_destroy(blob);
        return true;
    }
    std::shared_ptr<const Bundle> bundle; // null once the face is opened
    std::shared_ptr<const Bytes> bytes;   // the font file, which FreeType keeps using
};

// A texture that is filled row by row.
class Page
{
public:
    explicit Page(Texture::Format format) : texture(pageSize, pageSize, {.format = format}) {}

    // Places pictures side by side and starts a new row when one would cross the right border. Of
    // pictures 82 pixels wide, 12 fill 984 of the 1024 pixels, and the next starts below the
    // tallest of them. False means that the height left is too small; atX and atY are then
    // unchanged.
    bool Take(int width, int height, int &atX, int &atY)
    {
        if(x + width > pageSize)
        {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if(y + height > pageSize)
            return false;
        atX = std::exchange(x, x + width);
        atY = y;
        rowHeight = std::max(rowHeight, height);
        return true;
    }
    Texture texture;

private:
    int x = 0, y = 0, rowHeight = 0;
};

// Converts a letter's outline into straight edges, in pixels of its distance field.
struct Pen
{
    Vec2 origin, at;
    std::vector<DistanceField::Edge> edges;

    // FreeType counts in 1/64 pixel with y up, the field in pixels with y down. With the origin at
    // (-9, 59), the point (640, 1280) is (10, 20) in pixels and lands at (19, 39).
    Vec2 Place(const FT_Vector *point) const { return {float(point->x) / 64 - origin.x, origin.y - float(point->y) / 64}; }
    void Line(Vec2 to)
    {
        // A line of 30 pixels becomes 1 + int(2.5) = 3 pieces of 10.
        const int pieces = 1 + int((to - at).Length() / 12); // shorter edges touch fewer pixels
        const Vec2 step = (to - at) / float(pieces);
        for(int i = 0; i < pieces; ++i, at += step)
            edges.push_back({at, at + step});
        // Sets the exact end, so that rounding in the added steps leaves no gap before the next
        // edge.
        at = to;
    }
    void Curve(Vec2 b, Vec2 c, Vec2 d)
    {
        // The start is copied because Line moves `at` with each piece. The number of pieces grows
        // with the length of the control polygon: 30 pixels give 2 + 10 = 12.
        const Vec2 a = at;
        const int pieces = 2 + int(((b - a).Length() + (c - b).Length() + (d - c).Length()) / 3);
        for(int i = 1; i <= pieces; ++i)
        {
            const float t = float(i) / float(pieces), u = 1 - t;
            Line(a * (u * u * u) + b * (3 * t * u * u) + c * (3 * t * t * u) + d * (t * t * t));
        }
    }

    void Draw(FT_Outline &outline)
    {
        static constexpr FT_Outline_Funcs steps = {
            [](const FT_Vector *to, void *pen) { return static_cast<Pen *>(pen)->Move(to); },
            [](const FT_Vector *to, void *pen) { return static_cast<Pen *>(pen)->Line(to); },
            [](const FT_Vector *b, const FT_Vector *to, void *pen) { return static_cast<Pen *>(pen)->Conic(b, to); },
            [](const FT_Vector *b, const FT_Vector *c, const FT_Vector *to, void *pen) { return static_cast<Pen *>(pen)->Cubic(b, c, to); },
            0,
            0};
        // FreeType calls the functions above for each contour and closes it with a line to its
        // start. They return 0, since another value would stop the walk.
        FT_Outline_Decompose(&outline, &steps, this);
    }

private:
    int Move(const FT_Vector *to)
    {
        at = Place(to);
        return 0;
    }
    int Line(const FT_Vector *to)
    {
        Line(Place(to));
        return 0;
    }
    int Conic(const FT_Vector *middle, const FT_Vector *to)
    {
        // A quadratic curve is exactly a cubic one whose inner points lie two thirds of the way
        // from each end to the middle point, so Curve serves both kinds.
        const Vec2 b = Place(middle), end = Place(to);
        Curve((at + b * 2) / 3, (end + b * 2) / 3, end);
        return 0;
    }
    int Cubic(const FT_Vector *b, const FT_Vector *c, const FT_Vector *to)
    {
        Curve(Place(b), Place(c), Place(to));
        return 0;
    }
};
}

// What all fonts share. Faces keep the order of the table, because fonts, natives and shape
// numbers refer to them by index. Pages are held by pointer, so that LetterPicture::page stays
// valid when the vector grows.
struct Font::Library
{
    std::vector<std::unique_ptr<Face>> faces;
    std::vector<Font> fonts;
    Font none;
    std::unordered_map<std::uint32_t, LetterPicture> pictures;
    std::vector<std::unique_ptr<Page>> pages;
    std::vector<FontTable::Native> natives;
    std::string language;
    int native = -1; // the face of the current language, if it has one

    void ChooseNative()
    {
        const auto chosen = std::ranges::find(natives, language, &FontTable::Native::language);
        native = chosen == natives.end() ? -1 : chosen->face;
        for(Font &font : fonts)
        {
            // Starts again from the font's own list, so that nothing of an earlier language
            // remains. With faces {0, 2}, a native face 5 in place of 2 gives {0, 5}.
            font.nativeFaces = font.faces;
            if(native >= 0)
                std::ranges::replace(font.nativeFaces, chosen->other, native);
        }
    }

    // What a player writes may need characters that the native face lacks. It is then drawn by the complete face as a whole, so that no
    // word mixes two faces.
    bool IsNative(std::u32string_view text) const
    {
        // Characters outside the native face's listed ranges do not count against it, since other
        // faces draw them. One that is listed but absent from the file rejects the face for the
        // whole text.
        return native >= 0 &&
               std::ranges::all_of(text, [&face = *faces[native]](char32_t c) { return !face.about.MayHave(c) || face.Has(c); });
    }

    // Never destroyed, because the graphics context ends before static objects are destroyed.
    static Library &Get()
    {
        static Library &library = *new Library;
        return library;
    }

    // Stores the pixels on an atlas page. `where` is the picture's position in pixels, relative to the pen on the baseline.
    void Store(LetterPicture &picture, Texture::Format format, const void *pixels, int width, int height, Vec2 where, float perPixel)
    {
        int x = 0, y = 0;
        // The test also reserves the place: Take sets x and y on the page that accepts. The format
        // must match, because a texture has just one.
        const auto fits = [&](const auto &page) { return page->texture.options.format == format && page->Take(width, height, x, y); };
        auto page = std::find_if(pages.begin(), pages.end(), fits);
        if(page == pages.end())
        {
            pages.push_back(std::make_unique<Page>(format));
            page = pages.end() - 1;
            // A picture too high even for an empty page stays a blank, as its page remains null.
            if(!fits(*page))
                return;
        }
        (*page)->texture.Update(x, y, width, height, pixels);
        picture.page = &(*page)->texture;
        picture.place = {where.x * perPixel, where.y * perPixel, float(width) * perPixel, float(height) * perPixel};
        picture.uv = Rect{float(x) / pageSize, float(y) / pageSize, float(width) / pageSize, float(height) / pageSize};
    }

    void StoreEmoji(LetterPicture &picture, const FT_Face drawer, float size)
    {
        const FT_Bitmap &bitmap = drawer->glyph->bitmap;
        // Emojis are stored at half their width and height; an odd last column or row is dropped.
        const int width = int(bitmap.width) / 2, height = int(bitmap.rows) / 2;
        std::vector<std::uint8_t> pixels(std::size_t(width) * height * 4);
        for(int y = 0; y < height; ++y)
            for(int x = 0; x < width; ++x)
                for(int channel = 0; channel < 4; ++channel) // blue, green, red, alpha in the file
                {
                    // Each stored pixel is the average of a square of four: 2 * y rows down and 2
                    // * x pixels of 4 bytes across. Adding 2 rounds to nearest, so 10, 10, 11 and
                    // 11 give 44 / 4 = 11. Channels 0 to 2 are read in reverse to turn blue,
                    // green, red into red, green, blue.
                    const unsigned char *from = bitmap.buffer + 2 * y * bitmap.pitch + 8 * x + (channel < 3 ? 2 - channel : 3);
                    pixels[(std::size_t(y) * width + x) * 4 + channel] =
                        std::uint8_t((from[0] + from[4] + from[bitmap.pitch] + from[bitmap.pitch + 4] + 2) / 4);
                }
        picture.colored = true;
        // The bearings are halved like the pixels, and each remaining pixel counts double: at 128
        // pixels to the em and a size of 1, it measures 2 / 128 of the font size.
        Store(picture, Texture::Format::Color, pixels.data(), width, height,
              {float(drawer->glyph->bitmap_left) / 2, -float(drawer->glyph->bitmap_top) / 2},
              size * 2 / float(drawer->size->metrics.x_ppem));
    }

    void StoreOutline(LetterPicture &picture, const FT_Face drawer, const FontTable::Face &about)
    {
        FT_GlyphSlot glyph = drawer->glyph;
        FT_BBox box;
        FT_Outline_Get_CBox(&glyph->outline, &box);
        Pen pen;
        // The box is widened to whole pixels, as FreeType does when it renders, and then by the
        // reach, so that edges and bitmap share one grid. An xMin of -70 gives -2 - 9 = -11, a
        // yMax of 2900 gives 46 + 9 = 55.
        pen.origin = {float(box.xMin >> 6) - reach, float((box.yMax + 63) >> 6) + reach};
        // The edges are taken first, because rendering turns the glyph in the slot from an outline
        // into a bitmap.
        pen.Draw(glyph->outline);
        // A glyph without rows, such as a space, keeps its null page and is a blank.
        if(FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL) || !glyph->bitmap.rows)
            return;
        const FT_Bitmap &bitmap = glyph->bitmap;
        const DistanceField field(pen.edges, bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch, reach, reach);
        const float perPixel = about.size / raster;
        Store(picture, Texture::Format::Single, field.pixels.data(), field.width, field.height, {pen.origin.x, -pen.origin.y}, perPixel);
        // The field's value falls by 127 / 255 over the reach. At a size of 1 the reach is 9 / 64
        // of the font size, which makes perOutside about 3.54. A weight of 0.02 then lowers the
        // edge by 0.01 * 3.54, from 0.502 to about 0.467, and so thickens strokes by 0.01 on
        // either side.
        picture.perOutside = 127.f / 255 / (reach * perPixel);
        picture.edge = 128.f / 255 - about.weight / 2 * picture.perOutside;
    }
};

// ---- letters ----

static bool BelongsToTheOneBefore(char32_t c)
{
    return IsAccent(c) || c == 0x200d || c == 0x20e3 || (c >= 0xfe00 && c < 0xfe10) || (c >= 0x1f3fb && c < 0x1f400) ||
           (c >= 0xe0000 && c < 0xe0200);
}

// Picks the face for one character. `before` is the face of the run that the character may
// continue, or -1 at the start of a run; if it is 0 or more, `at` must be at least 1, because the
// previous character is read.
int Font::FaceFor(const std::vector<int> &faces, std::u32string_view text, std::size_t at, int before)
{
    auto &library = Library::Get();
    const char32_t c = text[at], next = at + 1 < text.size() ? text[at + 1] : 0;
    if(c < 0x20 || c == 0x7f)
        return -1;
    const auto isBlankOf = [&](Face &face) { return c == ' ' && face.Has(c) && face.HasTogether(c, next); };
    // Accents, selectors and whatever follows a joiner stay in the run, since HarfBuzz can only
    // combine characters that it shapes together. A space stays too if the face has one, so that
    // it does not split the run.
    if(before >= 0 && (BelongsToTheOneBefore(c) || text[at - 1] == 0x200d || isBlankOf(*library.faces[before])))
        return before;
    // The first face that also copes with the next character wins. If there is none, the first
    // that has the character alone must do.
    int found = -1;
    for(const int face : faces)
        if(library.faces[face]->Has(c))
        {
            found = found < 0 ? face : found;
            if(library.faces[face]->HasTogether(c, next))
                return face;
        }
    return found;
}

// A script without a face shows replacement characters: an empty message would look like a fault.
void Font::Shape(std::u32string_view text, std::vector<Letter> &letters) const
{
    static constexpr std::u32string_view replacement = U"\xfffd";
    const std::vector<int> &order = Library::Get().IsNative(text) ? nativeFaces : faces;
    for(std::size_t start = 0, end = 0; start < text.size(); start = end)
    {
        const int face = FaceFor(order, text, start, -1);
        // The run grows for as long as the choice stays the same. Characters without a face form
        // runs as well, with -1.
        for(end = start + 1; end < text.size() && FaceFor(order, text, end, face) == face;)
            ++end;
        if(face >= 0)
            ShapeRun(text, start, end - start, face, letters);
        else
            for(std::size_t i = start; i < end; ++i)
            {
                // Control characters and marks give a blank letter, other characters a replacement
                // character each. If no face has that one either, they are blanks too.
                const bool isShown = text[i] >= 0x20 && text[i] != 0x7f && !BelongsToTheOneBefore(text[i]);
                if(const int other = isShown ? FaceFor(order, replacement, 0, -1) : -1; other >= 0)
                    ShapeRun(replacement, 0, 1, other, letters);
                else
                    letters.push_back({});
                // ShapeRun has counted within the replacement text, so the letter is given its
                // index in the real one.
                letters.back().character = int(i);
            }
    }
}

void Font::ShapeRun(std::u32string_view text, std::size_t start, std::size_t count, int number, std::vector<Letter> &letters) const
{
    // One buffer serves all calls and is never freed, so two threads must not shape at once.
    static hb_buffer_t *const buffer = hb_buffer_create();
    const Face &face = *Library::Get().faces[number];
    hb_buffer_clear_contents(buffer);
    hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
    // The index in the whole text goes along as the cluster, which leads each glyph back to its
    // character even where Instead has exchanged it.
    for(std::size_t i = start; i < start + count; ++i)
        hb_buffer_add(buffer, face.about.Instead(text[i]), unsigned(i));
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer);
    // Overrides a direction guessed from the script, so that letters come in the order of the
    // characters.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(face.shaper, buffer, nullptr, 0);
    unsigned size = 0;
    const hb_glyph_info_t *const glyphs = hb_buffer_get_glyph_infos(buffer, &size);
    const hb_glyph_position_t *const places = hb_buffer_get_glyph_positions(buffer, nullptr);
    for(unsigned i = 0; i < size; ++i)
    {
        const int character = int(glyphs[i].cluster);
        // Glyph 0 means that the face lacks the character. The shape holds the face number plus
        // one in its top 8 bits and the glyph below: glyph 36 of face 0 is 0x01000024. A shape of
        // 0 is therefore free to mean a blank.
        if(!glyphs[i].codepoint && BelongsToTheOneBefore(text[character]))
            letters.push_back({.character = character}); // such as a skin colour that the face does not support
        else
            letters.push_back({.character = character,
                               .advance = float(places[i].x_advance) / face.units,
                               .offset = {float(places[i].x_offset) / face.units, -float(places[i].y_offset) / face.units},
                               .shape = std::uint32_t(number + 1) << 24 | glyphs[i].codepoint});
    }
}

const LetterPicture &Font::Picture(std::uint32_t shape)
{
    auto &library = Library::Get();
    // The entry is made before the glyph is loaded, so a failure is remembered as a blank and not
    // tried again. References to the elements of an unordered_map survive its growth, so callers
    // may keep the result.
    const auto [at, fresh] = library.pictures.try_emplace(shape);
    if(!fresh || !shape)
        return at->second;
    const Face &face = *library.faces[(shape >> 24) - 1];
    // Without hinting the outline keeps its true form, as one picture serves all sizes. Embedded
    // bitmaps are refused in faces without colour, so that an outline is loaded.
    if(FT_Load_Glyph(face.drawer, shape & 0xffffff, FT_LOAD_NO_HINTING | (face.Colored() ? FT_LOAD_COLOR : FT_LOAD_NO_BITMAP)))
        return at->second;
    if(face.drawer->glyph->format == FT_GLYPH_FORMAT_OUTLINE)
        library.StoreOutline(at->second, face.drawer, face.about);
    else if(face.drawer->glyph->bitmap.pixel_mode == FT_PIXEL_MODE_BGRA)
        library.StoreEmoji(at->second, face.drawer, face.about.size);
    return at->second;
}

// ---- loading ----

bool Font::Load(const std::shared_ptr<const Bundle> &bundle)
try
{
    const auto text = bundle ? bundle->Find("fonts.txt") : nullptr;
    if(!text)
        throw std::invalid_argument("there is no fonts.txt in the bundle");
    const FontTable table({reinterpret_cast<const char *>(text->data()), text->size()});
    // Checked before the library is touched, so a failed Load leaves it as it was.
    for(const auto &face : table.faces)
        if(!bundle->Has(face.name))
            throw std::invalid_argument("the bundle lacks " + face.name);

    auto &library = Library::Get();
    if(!library.faces.empty()) // already loaded, and in use by texts
        return true;
    for(const auto &face : table.faces)
        library.faces.push_back(std::make_unique<Face>(face, bundle));
    for(const auto &about : table.fonts)
    {
        Font &font = library.fonts.emplace_back();
        font.name = about.name;
        font.faces = about.faces;
    }
    // The language may have been set before loading, so the choice is made again now that the
    // fonts exist.
    library.natives = table.natives;
    library.ChooseNative();
    return true;
}
catch(const std::invalid_argument &mistake)
{
    Log::Error("fonts: {0}", mistake.what());
    return false;
}

// Before Load this just remembers the code, as there are no natives or fonts to change yet.
void Font::SetLanguage(std::string_view code)
{
    auto &library = Library::Get();
    library.language = code;
    library.ChooseNative();
}

// Before Load the result is `none`, which has no faces and turns text into blanks. A reference
// kept from then does not change to a loaded font.
const Font &Font::Find(std::string_view name)
{
    const auto &library = Library::Get();
    const auto font = std::ranges::find(library.fonts, name, &Font::name);
    return font != library.fonts.end() ? *font : library.fonts.empty() ? library.none : library.fonts.front();
}
