#pragma once
#include "engine/base/Geometry.h"
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Bundle;
class Texture;

// The picture of a letter: a part of a page that all texts share. Measures are relative to the font size.
struct LetterPicture
{
    const Texture *page = nullptr; // nothing: a blank
    Rect place;                    // around the pen on the baseline
    Rect uv;
    bool colored = false;           // an emoji; else the page holds distances from the letter's edge
    float edge = 0, perOutside = 0; // how they are measured

    float Edge(float outside) const { return edge - outside * perOutside; } // for Canvas::Edge: so far outside the letter
};

// A typeface, with others that provide the characters it lacks. It converts characters into letters, and draws the picture of a letter on
// first use, once for all sizes, colours and outlines. It does not break lines.
class Font
{
public:
    struct Letter
    {
        int character = 0; // the first one it stands for
        float advance = 0;
        Vec2 offset{};
        std::uint32_t shape = 0; // for Picture
    };

    // Letters are added in the order of the characters. Characters that nothing can draw are blanks or boxes, never an error.
    void Shape(std::u32string_view text, std::vector<Letter> &letters) const;
    static const LetterPicture &Picture(std::uint32_t shape); // needs the graphics card; stays where it is

    static bool Load(const std::shared_ptr<const Bundle> &bundle); // loads the fonts once; logs and returns false if the bundle has none
    static const Font &Find(std::string_view name);                // returns the first font if there is none of that name

    // Chinese characters have other forms in Japan and in Taiwan. Affects what is shaped afterwards; "JA", "ZH" or any other code.
    static void SetLanguage(std::string_view code);

private:
    static int FaceFor(const std::vector<int> &faces, std::u32string_view text, std::size_t at, int before);
    void ShapeRun(std::u32string_view text, std::size_t start, std::size_t count, int face, std::vector<Letter> &letters) const;
    struct Library;
    std::string name;
    std::vector<int> faces, nativeFaces; // the latter with the face of the current language
};
