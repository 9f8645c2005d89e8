/*
 * Tests and tidies short texts. The functions decode UTF-8 to whole characters first, so a
 * character of several bytes is not split, and those that return a text encode it again.
 */
#include "net/protocol/Words.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cwctype>
#include <locale.h>

static bool IsBlank(char32_t c)
{
    // 0x2000 to 0x200f includes characters without width and direction marks, which would
    // otherwise make a text look empty.
    return c == ' ' || c == 0xa0 || (c >= 0x2000 && c <= 0x200f) || c == 0x202f || c == 0x205f || c == 0x2060 || c == 0x3000 || c == 0xfeff;
}

bool IsOneLine(std::string_view text)
{
    const std::u32string characters = ToCharacters(text);
    // Text that changes on the way to characters and back is refused; an empty text passes.
    return ToUtf8(characters) == text && std::none_of(characters.begin(), characters.end(), IsControl);
}

std::string Trimmed(std::string_view text)
{
    std::u32string characters = ToCharacters(text);
    // With nothing but blanks, this already removes everything.
    characters.erase(std::find_if_not(characters.rbegin(), characters.rend(), IsBlank).base(), characters.end());
    characters.erase(characters.begin(), std::find_if_not(characters.begin(), characters.end(), IsBlank));
    return ToUtf8(characters);
}

std::string Lower(std::string_view text)
{
    // Created once, at the first call, and kept for later ones.
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr); // the program itself sets none
    std::u32string characters = ToCharacters(text);
    for(char32_t &c : characters)
        c = char32_t(towlower_l(wint_t(c), locale));
    return ToUtf8(characters);
}
