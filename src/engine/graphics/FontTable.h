#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The contents of content/fonts/fonts.txt: the faces that are packed, and the fonts made of them.
struct FontTable
{
    struct Face
    {
        std::string name, file;
        float size = 1, weight = 0;
        std::vector<std::pair<char32_t, char32_t>> characters;
        std::vector<std::pair<char32_t, char32_t>> instead;
        bool MayHave(char32_t c) const;
        char32_t Instead(char32_t c) const; // the character that is drawn for it
    };
    struct Font
    {
        std::string name;
        std::vector<int> faces;
    };
    struct Native // while the game speaks this language, `face` draws what otherwise `other` would
    {
        std::string language;
        int face = 0, other = 0;
        bool onlyTexts = false; // only the Chinese characters of the game's own texts are packed
    };
    std::vector<Face> faces;
    std::vector<Font> fonts;
    std::vector<Native> natives;

    explicit FontTable(std::string_view text); // an error is an std::invalid_argument that names the line

private:
    int FaceNamed(const std::string &name) const;
};
