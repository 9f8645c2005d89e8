#pragma once
#include <string>

namespace gui
{
class Text;
}

// Sets the text and reveals it character by character.
void TypeOut(gui::Text &text, const std::string &words);
