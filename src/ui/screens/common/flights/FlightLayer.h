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

// Describes a shower of identical icons that burst out, hover, and curve into a counter one by one.
struct ItemFly
{
    std::string ItemName = "FlyCoin";
    int flyItemCnt = 8;
    bool showNum = true;
    int numText = 0;
    Vec2 start;
    std::optional<Vec2> middle{}; // Where they hover. Default: around the start.
    Vec2 end;
    int randomOffset = 75; // largest distance from the middle
    std::function<void()> actionEach;
};

// The layer above all screens in which icons fly. It knows nothing about rewards. Positions are stage coordinates, and a flight continues
// after its screen has closed.
class FlightLayer
{
public:
    explicit FlightLayer(gui::Stage &stage);
    ~FlightLayer();

    // Owns an object on the layer and removes it on destruction, also when its flight is cancelled.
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
    Flying Lift(gui::Object &object); // moves it onto the layer and keeps its place on the screen
    Flying NewItem(const std::string &url, const std::string &text, Vec2 place, float size, bool shines = false);

    Task<> InitItemThenFly(ItemFly itemFly); // Ends when the first icon lands. The others fly on.

    // Flies one icon with its amount: to `middle`, where it pauses, then by way of `takeTurn` to `end`.
    Task<> InitSingleItemThenFly(std::string ItemName, int numText, Vec2 start, Vec2 middle, Vec2 takeTurn, Vec2 end);

    // Moves an existing object's centre to `end`, first vertically and then sideways. Ends early if the object is removed.
    static Task<> MoveExistedItem(gui::Object &item, Vec2 end, float scale, gui::Ease easeType, float scaleTime, float moveTime);

    void NumFloat(int textCnt, Vec2 place);
    void Burst(const std::string &effect, Vec2 place); // plays a particle effect once
    void DimBehind(float seconds);                     // darkens the screens behind the layer
    int Count() const;                                 // the number of objects in flight

private:
    Task<> ItemMove(ItemFly itemFly, int index, Later<bool> landed);
    Task<> PlayBurst(std::string effect, Vec2 place);
    Task<> Dim(float seconds);

    Weak<gui::Component> layer;
    Random random;
    Scope motions;
};
