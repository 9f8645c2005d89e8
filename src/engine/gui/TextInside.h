#pragma once
#include "engine/graphics/Canvas.h"
#include "engine/gui/Text.h"
#include "engine/gui/TextLayout.h"
#include <utility>
#include <vector>

namespace gui
{
// Keeps a text's characters, layout and triangles from frame to frame. Each is made again only when its input has changed.
struct Text::Inside
{
    enum class Stale
    {
        Nothing,
        Triangles,
        Places,
        Words
    };
    struct Batch
    {
        const Texture *page;
        Canvas::Shading shading;
        int first, count; // letters
    };

    TextData look;
    std::string text;
    std::vector<std::pair<std::string, std::string>> vars;
    bool marked = false, plain = false;
    bool written = false;                  // by the player
    const std::u32string *other = nullptr; // shown instead: a prompt, or characters that are still being composed
    int visible = -1;
    Stale stale = Stale::Words;
    TextLayout layout;
    std::vector<Canvas::Vertex> corners;
    std::vector<Batch> batches;

    void Spoil(Stale what) { stale = std::max(stale, what); }
    TextStyle Style() const;
    TextLayout::Box Box(Vec2 size) const;
    std::string FillPlaces() const;
    void Write();
    void Place(Vec2 size);
    void MakeTriangles();
    void AddLetter(const TextLayout::Letter &letter, const LetterPicture &picture, std::uint32_t color, float outside);
    void AddQuad(const Texture *page, Canvas::Shading shading, Rect place, Rect uv, std::uint32_t color, std::uint32_t extra);
    void Draw(Canvas &canvas); // after Place
};

// Removes the tags from a text: [color=#ffcc00], [size=50], [img=coin], [url=name] and their ends, also in angle brackets. Everything else
// stays.
void ReadMarkup(std::string_view text, const TextStyle &plain, std::u32string &characters, std::vector<TextLayout::Run> &runs);
}
