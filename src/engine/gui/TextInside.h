#pragma once
#include "engine/graphics/Canvas.h"
#include "engine/gui/Text.h"
#include "engine/gui/TextLayout.h"
#include <utility>
#include <vector>

namespace gui
{
// What a text keeps from one frame to the next: its words, how they stand, and the triangles that draw them. Each is made again only
// when what it depends on has changed.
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
    const std::u32string *other = nullptr; // shown instead: a prompt, or with characters that are still put together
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

// Takes the tags out of a text: [color=#ffcc00], [size=50], [img=coin], [url=name] and their ends; also in angle brackets. What is no
// tag stays as it stands.
void ReadMarkup(std::string_view text, const TextStyle &plain, std::u32string &characters, std::vector<TextLayout::Run> &runs);
}
