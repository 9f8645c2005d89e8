/*
 * Scrolls a content component by finger, wheel, code and pages. A drag ends in LetGo, which starts
 * a glide or a slide to a page. Tick plays these until the state is Ending, and fires ScrollEnded
 * one tick later. Offsets are set through Show, which moves the content the opposite way and fires
 * Scrolled, or through Shift, which fires nothing. Agree and FollowController keep the page and an
 * optional controller equal, in either direction.
 */
#include "engine/gui/ScrollPane.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Ticker.h"
#include "engine/gui/Tween.h"
#include <algorithm>
#include <cmath>

namespace gui
{
namespace
{
constexpr float dragBegins = 12; // units of movement that still count as a tap
constexpr float spring = 16;     // rate at which it returns from beyond an end, per second
constexpr float friction = 300;  // units per second squared; stops a glide that would otherwise creep on
constexpr float noticed = 60;    // units per second; a slower list has less than five units left, so a tap on it counts
constexpr float wheelStep = 160; // units a notch
constexpr double memory = 0.1;   // seconds of finger movement from which its speed is computed

// The movement along one axis.
struct Axis
{
    bool free = false; // scrolling is possible
    float offset = 0, range = 0, speed = 0;

    // Negative before the start, positive after the end, 0 within the range.
    float Beyond() const { return offset < 0 ? offset : offset > range ? offset - range : 0; }

    // Its speed, or the one at which it is about to return from beyond an end.
    float Speed() const { return std::max(std::abs(speed), spring * std::abs(Beyond())); }

    // Beyond an end, the content follows the finger less and less.
    static float Rubber(float offset, float range, float length)
    {
        // In a pane of length 400, a finger 100 beyond the end moves the content by 100 / 1.5,
        // about 67. However far it goes, the content stays less than half the length beyond.
        const float beyond = offset - std::clamp(offset, 0.f, range);
        return offset - beyond + beyond / (1 + 2 * std::abs(beyond) / std::max(1.f, length));
    }

    // The result does not depend on the length of the steps. Returns false when the movement has ended.
    bool Glide(float seconds, float loss)
    {
        if(const float beyond = Beyond(); beyond != 0)
        {
            // The exact motion of a critically damped spring, which returns as fast as it can
            // without swinging.
            const float push = speed + spring * beyond, fade = std::exp(-spring * seconds), end = offset - beyond;
            offset = end + (beyond + push * seconds) * fade;
            speed = (speed - spring * push * seconds) * fade;
            // Within half a unit, or once it has crossed back over the end, it is put exactly on
            // the end.
            if(std::abs(offset - end) > 0.5f && Beyond() != 0)
                return true;
            offset = end;
            speed = 0;
            return false;
        }
        // The speed fades by `loss` and also drops by the constant friction. `left` is the time
        // until it is 0: a speed of 600 with a loss of 2 gives a brake of 150 and ln(5) / 2, about
        // 0.8 seconds. The brake takes the sign of the speed, so the logarithm is not negative.
        const float brake = std::copysign(friction / loss, speed), left = std::log(1 + speed / brake) / loss;
        const float time = std::min(seconds, left), fade = std::exp(-loss * time);
        offset += (speed + brake) * (1 - fade) / loss - brake * time;
        speed = time < left ? (speed + brake) * fade - brake : 0;
        // A glide that has run over an end goes on, so that the next step pulls it back.
        return speed != 0 || Beyond() != 0;
    }
};
}

struct ScrollPane::Pane
{
    enum class State
    {
        Rest,
        Finger,
        Gliding,
        Sliding, // to a position set by code or by a page
        Ending   // at rest, but ScrollEnded has not been fired yet
    } state = State::Rest;

    explicit Pane(ScrollPane &owner) : ticker([&owner](float seconds) { owner.Tick(seconds); }) {}
    Axis x, y;
    // Refers to the child that the constructor adds.
    Component *content = nullptr;
    bool paged = false, wholePages = false;
    float loss = 2;

    Vec2 from, to; // of the slide
    float time = 0, length = 0;

    // `pulled` is kept without the resistance beyond an end. Taking it from the shown offset would
    // apply the resistance again with each move.
    Vec2 begin, finger, pulled; // the finger in the pane; the offset it asks for
    int beginPage = 0;
    struct Sample
    {
        double time;
        Vec2 place;
    };
    std::vector<Sample> way;

    std::string controllerName;
    Controller *controller = nullptr;
    int page = 0; // the last one that the controller and the pane had in common
    Event<> scrolled, ended, pulledDown;
    Ticker ticker;

    Vec2 Offset() const { return {x.offset, y.offset}; }
    // The first place minus the last, because the offset grows when the finger moves up or left. A
    // single sample gives no speed.
    Vec2 Speed() const
    {
        if(way.size() < 2)
            return {};
        const double seconds = way.back().time - way.front().time;
        return seconds > 0 ? (way.front().place - way.back().place) / float(seconds) : Vec2();
    }
    void Remember(double time, Vec2 place)
    {
        way.push_back({time, place});
        // A finger that rested before it was lifted leaves only the newest sample, so the list
        // does not glide.
        std::erase_if(way, [&](const Sample &sample) { return sample.time < time - memory; });
    }
};

ScrollPane::ScrollPane(const ElementData &data) : pane(std::make_unique<Pane>(*this))
{
    // Resized uses `pane->content`, so the content is created before Settle.
    auto content = std::make_unique<Component>();
    pane->content = static_cast<Component *>(&AddChild(std::move(content)));
    Settle(data);
    if(data.lists.empty())
        return;
    const ListData &list = data.lists.front();
    // Bit 1 allows vertical scrolling, bit 2 horizontal.
    pane->x.free = list.scroll & 2;
    pane->y.free = list.scroll & 1;
    pane->wholePages = list.layout == Layout::Pages;
    pane->paged = list.snap || pane->wholePages;
    pane->controllerName = list.pageController;
    SetOpaque(list.scroll != 0);
    SetClip(list.clip && list.scroll != 0);
}

ScrollPane::~ScrollPane() = default;

// ---- position ----

Vec2 ScrollPane::Offset() const { return {std::clamp(pane->x.offset, 0.f, pane->x.range), std::clamp(pane->y.offset, 0.f, pane->y.range)}; }
Vec2 ScrollPane::Range() const { return {pane->x.range, pane->y.range}; }

// 0 in a direction without anything to scroll, instead of a division by 0.
Vec2 ScrollPane::Fraction() const
{
    const Vec2 offset = Offset(), range = Range();
    return {range.x > 0 ? offset.x / range.x : 0, range.y > 0 ? offset.y / range.y : 0};
}

// Offset is clamped, so this also holds beyond the end, and for content that fits completely.
bool ScrollPane::AtEnd() const { return Offset() == Range(); }
bool ScrollPane::Dragging() const { return pane->state == Pane::State::Finger; }
// Glide and LetGo divide by this, so it must not be 0.
void ScrollPane::SetSpeedLoss(float perSecond) { pane->loss = std::max(0.01f, perSecond); }
Event<> &ScrollPane::Scrolled() { return pane->scrolled; }
Event<> &ScrollPane::ScrollEnded() { return pane->ended; }
Event<> &ScrollPane::Pulled() { return pane->pulledDown; }
Component &ScrollPane::Content() { return *pane->content; }

void ScrollPane::SetContentSize(Vec2 extent)
{
    pane->content->SetSize(extent);
    // Content of 1000 in a pane of 400 has a range of 600. A direction that is not free has none.
    const auto measure = [](Axis &axis, float whole, float seen) { axis.range = axis.free ? std::max(0.f, whole - seen) : 0; };
    measure(pane->x, extent.x, Width());
    measure(pane->y, extent.y, Height());
    // A running slide must not end outside the new range. A glide or a finger is left alone here,
    // since beyond an end they are handled anyway.
    pane->to = {std::clamp(pane->to.x, 0.f, pane->x.range), std::clamp(pane->to.y, 0.f, pane->y.range)};
    if(pane->state == Pane::State::Rest || pane->state == Pane::State::Ending)
        Show(Offset());
}

void ScrollPane::Resized(Vec2 before)
{
    Component::Resized(before);
    // Pages change their length with the pane: page 2 moves from 600 to 800 when the width grows
    // from 300 to 400. A pane that had no size yet begins at page 0.
    const int page = before.x > 0 && before.y > 0 ? pane->page : 0;
    SetContentSize(pane->content->Size());
    if(pane->wholePages && (pane->state == Pane::State::Rest || pane->state == Pane::State::Ending))
        Show(PageStart(page));
}

void ScrollPane::Show(Vec2 offset)
{
    // Compared before the offset is stored. The content is placed in any case, but Scrolled is
    // fired only for a real change.
    const bool moved = offset != pane->Offset();
    pane->x.offset = offset.x;
    pane->y.offset = offset.y;
    pane->content->SetPosition(-offset);
    Moved();
    if(moved)
        pane->scrolled.Fire();
}

void ScrollPane::Shift(Vec2 by)
{
    Pane &p = *pane;
    // Everything measured in offsets moves along, so that a slide or a drag goes on without a
    // jump. `finger` is a place in the pane and stays.
    for(Vec2 *place : {&p.from, &p.to, &p.pulled})
        *place += by;
    p.x.offset += by.x;
    p.y.offset += by.y;
    p.content->SetPosition(-p.Offset());
}

// ---- scrolling by code ----

void ScrollPane::SetOffset(Vec2 offset, float seconds)
{
    Go(offset, seconds);
    // Without this, FollowController would scroll back to the controller's old page.
    if(pane->controller || pane->wholePages)
        Agree(PageAt(offset));
}

void ScrollPane::Go(Vec2 offset, float seconds)
{
    Pane &p = *pane;
    offset = {std::clamp(offset.x, 0.f, p.x.range), std::clamp(offset.y, 0.f, p.y.range)};
    p.x.speed = p.y.speed = 0;
    // Needed for a jump too, since Tick fires ScrollEnded.
    p.ticker.Start();
    if(seconds > 0 && offset != p.Offset())
    {
        p.state = Pane::State::Sliding;
        p.from = p.Offset();
        p.to = offset;
        p.time = 0;
        p.length = seconds;
        return;
    }
    // A jump during a drag does not end the drag. It goes on from the new offset, which is why
    // `pulled` is set too.
    if(p.state != Pane::State::Finger)
        p.state = Pane::State::Ending;
    p.pulled = offset;
    Show(offset);
}

void ScrollPane::ScrollTo(Rect place, float seconds)
{
    // Moves as little as possible. With 400 units seen from offset 100, a place from 450 to 550
    // needs 150, and one from 50 needs 50. A place longer than the pane is shown from its start.
    const auto follow = [](float offset, float from, float to, float seen) {
        return from < offset || to - from > seen ? from : std::max(offset, to - seen);
    };
    // During a slide its target counts, not the offset passed on the way.
    const Vec2 now = pane->state == Pane::State::Sliding ? pane->to : Offset();
    SetOffset({follow(now.x, place.x, place.Right(), Width()), follow(now.y, place.y, place.Bottom(), Height())}, seconds);
}

void ScrollPane::ScrollTo(const Object &child, float seconds)
{
    const Vec2 from = child.ToOther(*pane->content, {}), to = child.ToOther(*pane->content, child.Size());
    ScrollTo(Rect{from.x, from.y, to.x - from.x, to.y - from.y}, seconds);
}

// ---- pages ----

int ScrollPane::PageCount() const
{
    // At least 1, so that a pane without a size does not divide by 0.
    const Vec2 pages = pane->content->Size() / Vec2{std::max(1.f, Width()), std::max(1.f, Height())};
    return std::max(1, int(std::round(pane->x.free ? pages.x : pages.y)));
}

Vec2 ScrollPane::PageStart(int page) const { return pane->x.free ? Vec2{float(page) * Width(), 0} : Vec2{0, float(page) * Height()}; }

// If two pages are equally near, the earlier one is taken.
int ScrollPane::PageAt(Vec2 offset) const
{
    int nearest = 0;
    for(int page = 1, count = PageCount(); page < count; ++page)
        if((PageStart(page) - offset).Length() < (PageStart(nearest) - offset).Length())
            nearest = page;
    return nearest;
}

int ScrollPane::Page() const { return PageAt(pane->state == Pane::State::Sliding ? pane->to : Offset()); }

void ScrollPane::SetPage(int page, float seconds)
{
    page = std::clamp(page, 0, PageCount() - 1);
    Go(PageStart(page), seconds);
    Agree(page);
}

void ScrollPane::Agree(int page)
{
    // Remembered as the common page, so that FollowController does not take the pane's own change
    // for one by the controller.
    pane->page = page;
    if(pane->controller)
        pane->controller->Select(page);
}

void ScrollPane::ShownChanged()
{
    Component::ShownChanged();
    if(!OnScreen() || pane->controllerName.empty())
        return;
    // Searched again each time the pane comes on screen, from the parent upward. The nearest
    // controller of that name is used, and its page is shown without a slide.
    pane->controller = nullptr;
    for(const Component *above = Parent(); above && !pane->controller; above = above->Parent())
        pane->controller = above->FindController(pane->controllerName);
    pane->ticker.Start();
    FollowController(0);
}

// Polls the controller, because it can be changed without an event.
void ScrollPane::FollowController(float seconds)
{
    Pane &p = *pane;
    // A finger goes first: a change of the controller waits until it is lifted. A negative page
    // selects nothing.
    if(!p.controller || p.controller->Page() == p.page || p.controller->Page() < 0 || p.state == Pane::State::Finger)
        return;
    p.page = p.controller->Page();
    Go(PageStart(p.page), seconds);
}

// ---- scrolling by touch ----

bool ScrollPane::CanMove(bool vertical, float way) const
{
    const Axis &axis = vertical ? pane->y : pane->x;
    // A positive `way` increases the offset. At an end, only the way back is possible.
    return axis.free && (way < 0 ? axis.offset > 0 : way > 0 && axis.offset < axis.range);
}

// A gesture goes to the innermost pane that can scroll in its direction. A pane at its end leaves it to a surrounding one.
bool ScrollPane::Wants(Vec2 way) const
{
    const bool vertical = std::abs(way.y) >= std::abs(way.x);
    const float along = vertical ? way.y : way.x;
    const Axis &axis = vertical ? pane->y : pane->x;
    if(!axis.free || axis.range <= 0)
        return false;
    if(CanMove(vertical, along))
        return true;
    // At its end, the pane refuses only if a surrounding one can move. Otherwise it takes the
    // gesture and gives way beyond the end.
    for(const Component *above = Parent(); above; above = above->Parent())
        if(const auto *other = dynamic_cast<const ScrollPane *>(above); other && other->CanMove(vertical, along))
            return false;
    return true;
}

void ScrollPane::Touched(Touch::Phase phase, Touch &touch)
{
    Pane &p = *pane;
    const Vec2 place = FromStage(touch.position);
    if(phase == Touch::Phase::Begin)
    {
        p.begin = p.finger = place;
        p.way.assign(1, {touch.time, place});
        p.beginPage = p.wholePages ? PageAt(Offset()) : 0;
        if(p.state == Pane::State::Gliding)
        {
            // The speed includes the pull back from beyond an end, so a touch during the return
            // also stops it.
            if(Vec2{p.x.Speed(), p.y.Speed()}.Length() > noticed) // the touch only stops the movement and is no tap
                Drag(place);
            p.x.speed = p.y.speed = 0;
        }
    }
    else if(phase == Touch::Phase::Move)
    {
        const Vec2 way = place - p.begin;
        // The drag begins where the threshold was crossed, not at the first touch. A finger that
        // has moved 20 units shifts the content by 8, without a jump of 12.
        if(p.state != Pane::State::Finger && way.Length() > dragBegins && Wants(-way))
            Drag(p.begin + way * (dragBegins / way.Length()));
        if(p.state == Pane::State::Finger)
        {
            p.Remember(touch.time, place);
            // Movement in a direction that is not free is left out.
            p.pulled += (p.finger - place) * Vec2{p.x.free ? 1.f : 0.f, p.y.free ? 1.f : 0.f};
            p.finger = place;
            Show({Axis::Rubber(p.pulled.x, p.x.range, Width()), Axis::Rubber(p.pulled.y, p.y.range, Height())});
            touch.Stop();
        }
    }
    else if(p.state == Pane::State::Finger)
    {
        p.Remember(touch.time, place);
        LetGo();
    }
    Component::Touched(phase, touch);
}

void ScrollPane::Drag(Vec2 from)
{
    Pane &p = *pane;
    p.state = Pane::State::Finger;
    p.finger = from;
    // Starts from the shown offset, so a list caught beyond its end stays under the finger.
    p.pulled = p.Offset();
    p.x.speed = p.y.speed = 0;
    if(Stage *stage = GetStage())
        stage->TakeTouch(*this);
}

void ScrollPane::LetGo()
{
    Pane &p = *pane;
    const Vec2 speed = p.Speed();
    p.state = Pane::State::Gliding;
    p.x.speed = p.x.free ? speed.x : 0;
    p.y.speed = p.y.free ? speed.y : 0;
    p.ticker.Start();
    // Read before SetPage, which may change the offset. The event comes last, when the new
    // movement has already been set up.
    const bool pulled = p.x.offset < -dragBegins || p.y.offset < -dragBegins;
    if(p.paged)
    {
        // The page nearest to where the glide would end: a speed of 600 with a loss of 2 goes
        // about 300 further. Whole pages turn by one at most, counted from the page at the first
        // touch.
        int page = PageAt(p.Offset() + speed / p.loss);
        if(p.wholePages)
            page = std::clamp(page, p.beginPage - 1, p.beginPage + 1);
        SetPage(page);
    }
    if(pulled)
        p.pulledDown.Fire();
}

bool ScrollPane::Wheel(Vec2 notches)
{
    // False means that nothing can move that way, so the caller may offer the wheel to something
    // else.
    if(!CanMove(true, notches.y) && !CanMove(false, notches.x))
        return false;
    // A paged list turns one page for each call, however many notches there are. Otherwise notches
    // add to the target of a running slide, so quick turns add up.
    if(pane->paged)
        SetPage(Page() + (notches.x + notches.y > 0 ? 1 : -1));
    else
        SetOffset((pane->state == Pane::State::Sliding ? pane->to : Offset()) + notches * wheelStep, 0.15f);
    return true;
}

// ---- movement after a touch ----

void ScrollPane::Disposing()
{
    // Stopped first, so that no tick comes during or after the cleanup.
    pane->ticker.Stop();
    for(Event<> *event : {&pane->scrolled, &pane->ended, &pane->pulledDown})
        event->Clear();
    Component::Disposing();
}

void ScrollPane::Tick(float seconds)
{
    Pane &p = *pane;
    // Listeners called by Show or by the events may destroy the pane, so it is checked before it
    // is used again.
    const Weak<ScrollPane> self = *this;
    switch(p.state)
    {
    case Pane::State::Gliding: {
        // Works on copies, because Show compares with the stored offset to find out whether
        // anything moved.
        Axis x = p.x, y = p.y;
        const bool movesX = x.Glide(seconds, p.loss), movesY = y.Glide(seconds, p.loss);
        // State and speeds are stored before Show, so that a listener can start a new movement
        // without having it overwritten.
        if(!movesX && !movesY)
            p.state = Pane::State::Ending;
        p.x.speed = x.speed;
        p.y.speed = y.speed;
        Show({x.offset, y.offset});
        break;
    }
    case Pane::State::Sliding:
        p.time = std::min(p.time + seconds, p.length);
        if(p.time < p.length)
            Show(p.from + (p.to - p.from) * Eased(Ease::CubicOut, p.time / p.length));
        else
        {
            p.state = Pane::State::Ending;
            Show(p.to);
        }
        break;
    case Pane::State::Ending:
        // At rest before the event is fired, so a listener may scroll again. With a controller the
        // ticker goes on, because its page has to be polled.
        p.state = Pane::State::Rest;
        if(!p.controller)
            p.ticker.Stop();
        p.ended.Fire();
        break;
    default:
        break;
    }
    if(self)
        FollowController(0.3f);
}
}
