/*
 * Finds places on the stage where a touch gets through, and uses them to close windows it has no
 * special knowledge of. Visible objects are gathered from the tree, sorted out by name and type,
 * and kept if a tap reaches them. TryToClose builds its list of places anew on each call; what it
 * remembers is the number of attempts per window, which selects the next place.
 */
#include "tools/play/WindowCloser.h"
#include "engine/app/Hand.h"
#include "engine/gui/Button.h"
#include "engine/gui/Stage.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include <algorithm>
#include <cctype>

using Objects = std::vector<const gui::Object *>;

std::optional<Vec2> PlaceToTap(const gui::Object &object)
{
    if(!object.OnScreen() || gui::InputLock::Held())
        return {};
    // Tries up to 12 points, the middle row first and the centre of each row before its sides. For
    // an object of 200 by 100 these begin with (100, 50), (20, 50) and (180, 50), so a partly
    // covered button can still be tapped.
    for(const float y : {0.5f, 0.95f, 0.8f, 0.2f})
        for(const float x : {0.5f, 0.1f, 0.9f})
            if(const Vec2 place = object.ToStage({x * object.Width(), y * object.Height()}); gui::Stage::Current().Reaches(place, object))
                return place;
    return {};
}

static void CollectVisible(const gui::Object &object, Objects &found)
{
    // A hidden object cuts off its whole branch. Parents come before their children in the result,
    // which decides ties in the searches below.
    if(!object.OnScreen())
        return;
    found.push_back(&object);
    if(const auto *component = dynamic_cast<const gui::Component *>(&object))
        for(int i = 0; i < component->ChildCount(); ++i)
            CollectVisible(component->ChildAt(i), found);
}

static bool IsNamed(const gui::Object &object, std::string_view word)
{
    std::string name = object.Name();
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    // An empty word is found in any name, so FindButtons without a word returns all buttons within
    // reach.
    return name.find(word) != name.npos;
}

static bool IsButton(const gui::Object &object)
{
    return dynamic_cast<const gui::Button *>(&object) || IsNamed(object, "btn") || IsNamed(object, "bnt");
}

const gui::Object *FindGuidedButton(const gui::Object &screen)
{
    Objects objects;
    CollectVisible(screen, objects);
    const auto raised = std::ranges::find_if(
        objects, [](const gui::Object *object) { return object->SortingOrder() > 0 && IsButton(*object) && PlaceToTap(*object); });
    return raised == objects.end() ? nullptr : *raised;
}

Objects FindButtons(const gui::Object &screen, std::string_view word)
{
    Objects objects;
    CollectVisible(screen, objects);
    std::erase_if(objects,
                  [word](const gui::Object *object) { return !IsButton(*object) || !IsNamed(*object, word) || !PlaceToTap(*object); });
    return objects;
}

std::optional<UISortingOrder> WindowCloser::TopWindow()
{
    using enum UISortingOrder;
    static constexpr UISortingOrder passive[] = {GameWinEffUI_UIView, TreasureHuntingEffUI_UIView, DungeonChangeSceneUI_UIView};
    // Goes from the highest order down, so the first hit is the topmost window. The values of the
    // enumeration therefore matter: screens at or below LoadingUI_UIView are never reported.
    for(int order = int(FacebookLoginUI_UIView); order > int(LoadingUI_UIView); --order)
        if(const auto screen = UISortingOrder(order); GameEntry::UIManager().GetShowingUI(screen) && !std::ranges::count(passive, screen))
            return screen;
    return {};
}

void WindowCloser::TryToClose(UISortingOrder window)
{
    // The window must be showing at this moment, as the result is used without a check.
    const gui::Object &root = *GameEntry::UIManager().GetShowingUI(window)->GetRootGcom();
    Objects objects;
    CollectVisible(root, objects);
    std::vector<Vec2> places;
    // Objects that share a point are entered once, so no attempt is spent on the same place twice
    // in a round.
    const auto add = [&places](const gui::Object &object) {
        if(const auto place = PlaceToTap(object); place && !std::ranges::count(places, *place))
            places.push_back(*place);
    };
    // The order of the words is the order of the attempts: giving up and closing come before
    // continuing and claiming.
    for(const char *word :
        {"giveup", "quit", "leave", "close", "cancel", "back", "btn_home", "return", "continue", "okbtn", "claim", "receive", "guidecell"})
        for(const gui::Object *object : objects)
            if(IsNamed(*object, word) && IsButton(*object))
                add(*object);
    for(const gui::Object *object : objects)
        if(IsNamed(*object, "mask"))
            add(*object);
    add(root);
    if(places.empty()) // it is busy with an animation
        return;

    // Other buttons may buy something, so they come only after several rounds of the harmless attempts.
    constexpr std::size_t harmlessAttempts = 12;
    // Counted after the check for places, so waiting for an animation uses up no attempts.
    const std::size_t attempt = attempts[window]++;
    if(attempt >= harmlessAttempts)
        for(const gui::Object *object : objects)
            if(IsButton(*object))
                add(*object);
    // One turn more than there are places leaves room for the back key. With 3 places, attempts 0
    // to 2 tap them, attempt 3 presses Escape and attempt 4 starts over.
    if(const std::size_t turn = attempt % (places.size() + 1); turn < places.size())
        hand.Tap(places[turn]);
    else
        hand.Press(Key::Escape);
}
