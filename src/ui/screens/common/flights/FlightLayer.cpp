/*
 * Runs flights and short effects as coroutines on one component that is added to the stage root.
 * An icon is held by a Flying in its coroutine's frame, so it leaves the layer when the coroutine
 * ends or is cancelled. Showers, bursts and dimming run in `motions` and need no caller to wait
 * for them, while the other flights are returned as tasks.
 */
#include "ui/screens/common/flights/FlightLayer.h"
#include "data/config/GameConfig.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Tween.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_NumFloat.h"
#include "ui/GuiGameStage/UI_RewardFlyItem.h"
#include "ui/screens/common/GuiExtension.h"
#include <cmath>

using gui::Ease;
using gui::Property;
using gui::Tween;

static constexpr float initTimeBetween = 0.05f; // between two icons of a shower
static constexpr int overTheOthers = 1;

static Tween Move(gui::Object &object, Vec2 to) { return Tween(object, Property::Position, {.x = to.x, .y = to.y}); }
static Tween Scale(gui::Object &object, float to) { return Tween(object, Property::Scale, {.x = to}); }
static Tween Fade(gui::Object &object, float to) { return Tween(object, Property::Alpha, {.x = to}); }
static std::string Url(const std::string &name) { return GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, name); }

// Makes `place` the middle of the object, so that later scaling grows it around that point.
static void Center(gui::Object &object, Vec2 place)
{
    object.SetPivot({0.5f, 0.5f}, true);
    object.SetPosition(place);
}

FlightLayer::FlightLayer(gui::Stage &stage) : layer(stage.Root().AddNew(std::make_unique<gui::Component>()))
{
    layer->SetName("Flights");
    // Icons pass over buttons, and taps must still reach the screens below.
    layer->SetTouchable(false);
    layer->SetSortingOrder(int(UISortingOrder::RewardFlyUIWin_UIView) + 1);
}

FlightLayer::~FlightLayer()
{
    // Cancelled first, because the coroutines hold Flying objects that take their icons off the
    // layer.
    motions.Cancel();
    if(layer)
        layer->RemoveFromParent();
}

// Floating numbers, burst hosts and the dimming ground are children too and count as well.
int FlightLayer::Count() const { return layer->ChildCount(); }

// ---- flying objects ----

FlightLayer::Flying::Flying(gui::Object &object) : object(object) {}

FlightLayer::Flying::~Flying()
{
    // Empty if the object is already gone or the Flying was moved from.
    if(object)
        object->RemoveFromParent();
}

FlightLayer::Flying FlightLayer::Lift(gui::Object &object)
{
    layer->Adopt(object);
    return Flying(object);
}

FlightLayer::Flying FlightLayer::NewItem(const std::string &url, const std::string &text, Vec2 place, float size, bool shines)
{
    auto &item = layer->AddNew(GuiGameStage::UI_RewardFlyItem::CreateInstance());
    Center(item, place);
    // `size` is the width on the stage: an item 180 wide with size 90 gets scale 0.5.
    item.SetScale(size / item.Width());
    item.m_Loader_Item.SetUrl(url);
    item.m_hasText.Select(text.empty() ? "False" : "True");
    item.m_Text_Num.SetText(text);
    item.m_Tex_Light.SetVisible(shines);
    return Flying(item);
}

// ---- paths ----

Task<> FlightLayer::InitItemThenFly(ItemFly itemFly)
{
    // Shared by the icons of this shower. The first one to land sets it and ends the wait below.
    const Later<bool> landed;
    // At least one icon flies even for a count of 0, since otherwise nothing would set `landed`.
    for(int index = 0; index < std::max(itemFly.flyItemCnt, 1); ++index)
        motions.Run(ItemMove(itemFly, index, landed));
    co_await landed;
}

Task<> FlightLayer::ItemMove(ItemFly itemFly, int index, Later<bool> landed)
{
    // The icon with index 7 starts 0.35 s after the first.
    if(index > 0)
        co_await Seconds(initTimeBetween * float(index));
    auto &picture = layer->AddNew(std::make_unique<gui::Image>(Url(itemFly.ItemName)));
    const Flying item(picture);
    picture.SetSize({110, 110});
    picture.SetScale(0.3f);
    Center(picture, itemFly.start);
    const Vec2 middle = itemFly.middle.value_or(itemFly.start), end = itemFly.end;
    // Only the last icon brings the amount, so it appears once per shower.
    if(itemFly.showNum && index + 1 >= itemFly.flyItemCnt)
        NumFloat(itemFly.numText, middle);

    const auto jitter = [&] { return float(random.Range(-itemFly.randomOffset, itemFly.randomOffset)); };
    const Vec2 hangs = middle + Vec2{jitter(), jitter()};
    Scale(picture, 1).In(GameConfig::GoldFlyTime0, Ease::BackOut);
    Move(picture, hangs).In(GameConfig::GoldFlyTime0);
    // Covers both tweens above, which run side by side, and then the pause.
    co_await Seconds(GameConfig::GoldFlyTime0 + GameConfig::GoldWaitTime);

    // The curve bends by a sixteenth of the height difference. From (200, 900) to (600, 100) the
    // bend is 50, and the middle (400, 500) moves to (450, 450). At equal heights the path is
    // straight.
    const float bend = std::abs(hangs.y - end.y) / 16;
    const Vec2 between = (hangs + end) / 2 + Vec2{hangs.x >= end.x ? -bend : bend, hangs.y < end.y ? bend : -bend};
    Scale(picture, 0.8f).In(GameConfig::GoldFlyTime1);
    co_await Move(picture, end).Through(std::vector(1, between)).In(GameConfig::GoldFlyTime1, Ease::Linear).Done();
    if(itemFly.actionEach)
        itemFly.actionEach();
    // Set after actionEach, so that the first icon's action has run before the waiting caller
    // continues.
    landed.Set(true);
}

Task<> FlightLayer::InitSingleItemThenFly(std::string ItemName, int numText, Vec2 start, Vec2 middle, Vec2 takeTurn, Vec2 end)
{
    static constexpr float startTime = 0.5f, waitTime = 0.5f, moveTime = 0.5f;
    const Flying item = NewItem(Url(ItemName), Format("x{0}", numText), start, 90, true);
    // NewItem has already scaled the item to a width of 90, so the sizes here are relative to
    // that: 2.6 times makes it 234 wide.
    const float small = item->Scale().x;
    item->SetAlpha(0);
    Fade(*item, 1).In(startTime);
    Scale(*item, small * 2.6f).In(startTime, Ease::BackOut);
    Move(*item, middle).In(startTime);
    co_await Seconds(startTime + waitTime);
    Scale(*item, small).In(moveTime, Ease::QuadIn);
    co_await Move(*item, end).Through(std::vector(1, takeTurn)).In(moveTime).Done();
}

Task<> FlightLayer::MoveExistedItem(gui::Object &item, Vec2 end, float scale, Ease easeType, float scaleTime, float moveTime)
{
    const gui::Component &parent = *item.Parent();
    // `end` and the centre are stage coordinates, the position is the parent's. Adding the
    // converted difference works wherever the pivot is: with position (10, 10), a centre at (60,
    // 60) and an end at (160, 260) in the parent, `to` is (110, 210) and the path goes by way of
    // (10, 110).
    const Vec2 start = item.Position(), to = start + parent.FromStage(end) - parent.FromStage(item.Center());
    Scale(item, scale).In(scaleTime, Ease::BackIn);
    return Move(item, to).Through({{start.x, (start.y + to.y) / 2}}).In(moveTime, easeType).Done();
}

// ---- stationary effects ----

void FlightLayer::NumFloat(int textCnt, Vec2 place)
{
    auto &number = layer->AddNew(GuiGameStage::UI_NumFloat::CreateInstance());
    Center(number, place);
    number.SetSortingOrder(overTheOthers);
    number.m_Text_Num.SetVar("count", textCnt);
    // No Flying holds the number, so it outlasts its icon and has to remove itself.
    number.m_Ef_Float.Play([&number] { number.RemoveFromParent(); });
}

void FlightLayer::Burst(const std::string &effect, Vec2 place) { motions.Run(PlayBurst(effect, place)); }

Task<> FlightLayer::PlayBurst(std::string effect, Vec2 place)
{
    auto &host = layer->AddNew(std::make_unique<gui::Graph>());
    const Flying burst(host);
    Center(host, place);
    gui::PlayEffect(host, effect);
    // The effect is the host's guest. Once it is gone the coroutine ends, and `burst` removes the
    // empty host.
    co_await Until([&host] { return !host.GetGuest(); });
}

void FlightLayer::DimBehind(float seconds) { motions.Run(Dim(seconds)); }

Task<> FlightLayer::Dim(float seconds)
{
    // Index 0 puts the ground behind the icons that are already flying.
    auto &ground = static_cast<gui::Graph &>(layer->AddChild(std::make_unique<gui::Graph>(), 0));
    const Flying held(ground);
    ground.SetShape({.shape = gui::Shape::Rectangle, .fill = Color::Hex(0x2a1440)});
    ground.SetSize(gui::Stage::Current().Size());
    ground.SetAlpha(0);
    Fade(ground, 0.92f).In(0.2f);
    // The fade-in counts towards `seconds`, the fade-out does not: with 2 the ground is gone after
    // 2.3 s.
    co_await Seconds(seconds);
    co_await Fade(ground, 0).In(0.3f).Done();
}
