#pragma once

namespace gui
{
// Advances the time of the atlas pages of all packages and frees those that were not drawn for 30 s. They are uploaded again when next
// drawn, so the result of Sprite::Page is valid in the current frame only.
void FreeUnseenPages(float seconds);
}
