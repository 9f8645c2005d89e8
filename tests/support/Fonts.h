#pragma once
#include "engine/assets/Bundle.h"
#include "engine/graphics/Font.h"

// The game's own fonts, for tests that measure or draw texts.
inline const Font &TestFont()
{
    static const bool loaded = Font::Load(Bundle::Load(CONTENT_DIR "/fonts.bundle"));
    return Font::Find(loaded ? "" : "missing");
}
