#pragma once

namespace gui
{
// Lets time pass for the atlas pages of all packages and frees those that were not drawn for 30 s. They return with their next draw, so
// nobody may keep the result of Sprite::Page beyond a frame.
void FreeUnseenPages(float seconds);
}
