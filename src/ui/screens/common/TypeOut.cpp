/*
 * Runs a linear tween of 0.01 seconds per character, whose progress sets how many characters show.
 */
#include "ui/screens/common/TypeOut.h"
#include "engine/base/Text.h"
#include "engine/gui/Text.h"
#include "engine/gui/Tween.h"

void TypeOut(gui::Text &text, const std::string &words)
{
    const float length = float(CountCharacters(words));
    text.SetText(words);
    text.SetVisibleCharacters(0);
    // The count is rounded down: halfway through 25 characters, 12 show.
    gui::Tween(text, gui::Property::Alpha, {.x = 1}).In(length * 0.01f, gui::Ease::Linear).OnStep([&text, length](float part) {
        text.SetVisibleCharacters(part >= 1 ? -1 : int(part * length));
    });
}
