#pragma once

// What the Escape key does, which is the back button of a phone: it taps the X of the front window, or the button that leads a full page
// home. A page that closes by a tap anywhere closes too. Nothing happens where a tap would do nothing, or would give up a level, a streak
// or prizes.
void GoBack();
