#pragma once
#include <string>

namespace gui
{
class Text;
}

// The words appear one character after the other, quickly.
void TypeOut(gui::Text &text, const std::string &words);
