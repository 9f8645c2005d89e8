#pragma once
#include "engine/base/Geometry.h"
#include <map>
#include <optional>
#include <string_view>
#include <vector>

class Hand;
enum class UISortingOrder;
namespace gui
{
class Object;
}

// Closes windows by touch without knowing them. Each call makes one attempt, and a window that stays gets the next one: its buttons
// that give up, close or continue (found by name), its mask, a tap on it, the back key, and at last any other of its buttons.
class WindowCloser
{
public:
    explicit WindowCloser(Hand &hand) : hand(hand) {}

    static std::optional<UISortingOrder> TopWindow(); // home, the HUD, curtains, toasts and effects are no windows
    void TryToClose(UISortingOrder window);

private:
    Hand &hand;
    std::map<UISortingOrder, std::size_t> attempts;
};

// A place where a tap reaches the object, its centre if possible. Nothing while it is hidden, locked or covered.
std::optional<Vec2> PlaceToTap(const gui::Object &object);

// What a guide has raised above its dark mask inside this screen; null when there is nothing.
const gui::Object *FindGuidedButton(const gui::Object &screen);

// The buttons of a screen that a tap reaches and whose name contains the word, which is given in lower case.
std::vector<const gui::Object *> FindButtons(const gui::Object &screen, std::string_view word = {});
