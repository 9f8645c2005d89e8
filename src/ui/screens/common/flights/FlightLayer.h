#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "engine/gui/Data.h"
#include <functional>
#include <optional>
#include <string>

namespace gui
{
class Component;
class Object;
class Stage;
}

// A shower of equal pictures: they burst out, hang in the air, and curve into a counter one after the other.
struct ItemFly
{
    std::string ItemName = "FlyCoin";
    int flyItemCnt = 8;
    bool showNum = true;
    int numText = 0;
    Vec2 start;
    std::optional<Vec2> middle; // none: they hang around their start
    Vec2 end;
    int randomOffset = 75; // how far from the middle
    std::function<void()> actionEach;
};

// The air over all screens, and the ways in which pictures move through it. It knows nothing of what they mean. Places are those of the
// stage; what flies here does not care whether the screen that it came from is still there.
class FlightLayer
{
public:
    explicit FlightLayer(gui::Stage &stage);
    ~FlightLayer();

    // Something in the air that is gone with whoever holds it, also when its flight is broken off.
    class Flying
    {
    public:
        Flying() = default;
        explicit Flying(gui::Object &object);
        Flying(Flying &&other) noexcept : object(std::exchange(other.object, {})) {}
        ~Flying();
        gui::Object &operator*() const { return *object; }
        gui::Object *operator->() const { return object.Get(); }

    private:
        Weak<gui::Object> object;
    };
    Flying Lift(gui::Object &object); // out of its screen; it stays where it is seen
    Flying NewItem(const std::string &url, const std::string &text, Vec2 place, float size, bool shines = false);

    Task<> InitItemThenFly(ItemFly itemFly); // ends when the first one has landed; the others fly on

    // One picture with its count: comes forward, rests in the middle, and flies around the turn.
    Task<> InitSingleItemThenFly(std::string ItemName, int numText, Vec2 start, Vec2 middle, Vec2 takeTurn, Vec2 end);

    // Moves the middle of something that is there already: first up or down, then to the side. Ends early when the item is gone.
    static Task<> MoveExistedItem(gui::Object &item, Vec2 end, float scale, gui::Ease easeType, float scaleTime, float moveTime);

    void NumFloat(int textCnt, Vec2 place);
    void Burst(const std::string &effect, Vec2 place); // over those that still play there; it leaves when it is over
    void DimBehind(float seconds);                     // all screens step back for what is in the air
    int Count() const;                                 // of things in the air

private:
    Task<> ItemMove(ItemFly itemFly, int index, Later<bool> landed);
    Task<> PlayBurst(std::string effect, Vec2 place);
    Task<> Dim(float seconds);

    Weak<gui::Component> layer;
    Random random;
    Scope motions;
};
