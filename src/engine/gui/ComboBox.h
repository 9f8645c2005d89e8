#pragma once
#include "engine/gui/Button.h"

namespace gui
{
// Turns a button into a drop-down choice. A click opens the pop-up, a component whose list "list" gets one button for each item.
// A click on an item or anywhere else closes it. The button's title is the chosen item.
class ComboBox
{
public:
    ComboBox(Button &face, std::string popupUrl, std::vector<std::string> items);
    ~ComboBox();
    ComboBox(const ComboBox &) = delete;

    int Selected() const { return selected; }
    void SetSelected(int index);
    Event<int> Changed; // the user has chosen another item

private:
    void Open();
    void Close();
    void Choose(int index);

    Weak<Button> face;
    Weak<Component> cover; // fills the stage while the pop-up is open, and holds it
    const std::string popupUrl;
    const std::vector<std::string> items;
    int selected = 0;
};
}
