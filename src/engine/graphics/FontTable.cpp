/*
 * Parses the text of the font table line by line into faces, fonts and natives, and answers which
 * characters a face lists and which it exchanges. Fonts and natives refer to faces by index,
 * looked up while reading, so a face's line must come before those that name it. A mistake in a
 * line is thrown again with the line's number.
 */
#include "engine/graphics/FontTable.h"
#include <algorithm>
#include <charconv>
#include <sstream>
#include <stdexcept>

bool FontTable::Face::MayHave(char32_t c) const
{
    // Both ends of a range belong to it. A face without ranges has no characters.
    return std::any_of(characters.begin(), characters.end(), [c](const auto &range) { return c >= range.first && c <= range.second; });
}

char32_t FontTable::Face::Instead(char32_t c) const
{
    const auto other = std::find_if(instead.begin(), instead.end(), [c](const auto &pair) { return pair.first == c; });
    return other == instead.end() ? c : other->second;
}

// Reads hexadecimal characters: "41", "41-5A" or "30=4F".
static std::pair<char32_t, char32_t> ReadPair(const std::string &word, char between)
{
    const char *const end = word.data() + word.size();
    std::uint32_t first = 0, second = 0;
    auto read = std::from_chars(word.data(), end, first, 16);
    // A single character becomes a range of one: "41" gives 0x41 twice, "41-5A" gives 0x41 and
    // 0x5A.
    second = first;
    if(read.ec == std::errc() && read.ptr != end && *read.ptr == between)
        read = std::from_chars(read.ptr + 1, end, second, 16);
    // Anything left over is an error too, such as the "x" in "41x".
    if(read.ec != std::errc() || read.ptr != end)
        throw std::invalid_argument("not characters: " + word);
    return {first, second};
}

int FontTable::FaceNamed(const std::string &name) const
{
    const auto face = std::find_if(faces.begin(), faces.end(), [&](const Face &f) { return f.name == name; });
    if(face == faces.end())
        throw std::invalid_argument("no such face: " + name);
    return int(face - faces.begin());
}

FontTable::FontTable(std::string_view text)
{
    std::istringstream lines{std::string(text)};
    lines.imbue(std::locale::classic());
    int number = 0;
    for(std::string line; std::getline(lines, line);)
    {
        ++number;
        std::istringstream words(line);
        // Sizes and weights are read with a decimal point, whatever the global locale is.
        words.imbue(std::locale::classic());
        std::string kind, word;
        if(!(words >> kind) || kind[0] == '#')
            continue;
        try
        {
            if(kind == "face")
            {
                Face &face = faces.emplace_back();
                if(!(words >> face.name >> face.file >> face.size >> face.weight))
                    throw std::invalid_argument("a face has a name, a file, a size and a weight");
                // The rest of the line may mix both kinds of words. "30=4F" draws U+004F where the
                // text has U+0030.
                while(words >> word)
                    if(word.find('=') == word.npos)
                        face.characters.push_back(ReadPair(word, '-'));
                    else
                        face.instead.push_back(ReadPair(word, '='));
            }
            else if(kind == "font")
            {
                Font &font = fonts.emplace_back();
                words >> font.name;
                while(words >> word)
                    font.faces.push_back(FaceNamed(word));
                if(font.faces.empty())
                    throw std::invalid_argument("a font without faces");
            }
            else if(kind == "native")
            {
                std::string language, face, other, extent;
                words >> language >> face >> other >> extent;
                // The fourth word may be absent, which leaves onlyTexts false; any word but
                // "texts" is refused.
                if(!extent.empty() && extent != "texts")
                    throw std::invalid_argument("not \"texts\": " + extent);
                natives.push_back({language, FaceNamed(face), FaceNamed(other), !extent.empty()});
            }
            else
                throw std::invalid_argument("neither a face nor a font: " + kind);
        }
        catch(const std::invalid_argument &mistake)
        {
            // Mistakes from ReadPair and FaceNamed pass through here as well and gain the line
            // number.
            throw std::invalid_argument("fonts.txt, line " + std::to_string(number) + ": " + mistake.what());
        }
    }
    if(fonts.empty())
        throw std::invalid_argument("fonts.txt: no font");
}
