#pragma once

// What the Escape key does, which is the back button of a phone: it taps the X of the front window, or the button that leads a full page
// home. Where a tap anywhere closes a page or continues, it does the same. Nothing happens where a tap would do nothing, or would give up a
// level, a streak or prizes.
void GoBack();
