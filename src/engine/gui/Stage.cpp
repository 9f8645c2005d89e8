/*
 * Runs the tree of GUI objects under one root: frames, drawing, touches and focus. Step runs the
 * tickers first, then tells objects that they were shown, tidies the focus and destroys removed
 * objects last. A touch finds its target through Under, and the chain from there up to the root
 * receives its phases until TouchEnd turns it into a tap or not. Since handlers may remove objects
 * at any moment, chains hold weak references and are copied before they are walked.
 */
#include "engine/gui/Stage.h"
#include "engine/gui/Button.h"
#include "engine/gui/Inside.h"
#include "engine/gui/PageCache.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Ticker.h"

namespace gui
{
// Used by the static functions, which have no stage at hand. Step sets it again, so with several
// stages it is the one stepped or made last.
static Stage *current = nullptr;
static constexpr float sameSpot = 36; // between the two taps of a double tap
// Two limits: a second tap after 0.3 counts as a double tap; one after 0.4 does not, but is still
// ignored if the screen under it has changed.
static constexpr double doubleTap = 0.35, slowDoubleTap = 0.5;

using Chain = std::vector<Weak<Object>>; // an object and its parents, innermost first

struct Stage::State
{
    // Each ticker knows its index here. A stopped one leaves a null until the next Step closes the
    // gaps.
    std::vector<Ticker *> tickers;
    std::vector<std::unique_ptr<Object>> gone; // removed in this frame
    std::vector<Weak<Object>> changed;
    unsigned long long steps = 1;
    int width = int(Design.x), height = int(Design.y);

    Event<Touch &> anyTouch;
    Chain focus, touched;
    Weak<Button> button; // that is pressed
    // A touch can still become a tap while tap is true; TakeTouch and TouchCancel clear it.
    // tapping is true only while TouchEnd calls the tap handlers.
    bool touching = false, tap = false, tapping = false;
    double lastTime = -1;
    Vec2 lastPlace;
    int taps = 0;
    Weak<Object> screen; // that took the last touch
    // Tells a touch beside all screens from one on a screen that has since been destroyed, as the
    // weak reference is empty in both cases.
    bool wasOnScreen = false;
};

Stage::Stage() : state(std::make_unique<State>()), root(std::make_unique<Component>())
{
    current = this;
    root->SetName("Stage");
    root->inside->stage = this;
    root->SetSize(size);
    root->UpdateShown();
}

Stage::~Stage()
{
    // The root goes while the state still exists, because destructors in the tree may stop tickers
    // or bury objects. Tickers that outlive the stage lose their pointer to it, so that a later
    // Stop does nothing.
    root.reset();
    state->gone.clear();
    for(Ticker *ticker : state->tickers)
        if(ticker)
            ticker->stage = nullptr;
    if(current == this)
        current = nullptr;
}

Stage &Stage::Current()
{
    assert(current);
    return *current;
}

void Stage::SetScreen(int width, int height)
{
    state->width = std::max(1, width);
    state->height = std::max(1, height);
    // The smaller ratio lets the whole design fit. A screen of 540 x 1200 gives min(0.5, 0.625) =
    // 0.5 and a stage of 1080 x 2400 units. The sizes are at least 1, so the scale, by which
    // touches are divided, is never 0.
    scale = std::min(float(state->width) / Design.x, float(state->height) / Design.y);
    size = Vec2{float(state->width), float(state->height)} / scale;
    root->SetSize(size);
}

// ---- a frame ----

void Ticker::Start()
{
    if(stage)
        return;
    stage = &Stage::Current();
    place = stage->state->tickers.size();
    stage->state->tickers.push_back(this);
}

void Ticker::Stop()
{
    if(!stage)
        return;
    // Not erased, since that would move the others away from their places and disturb the loop in
    // Step if a ticker is stopped from there.
    stage->state->tickers[place] = nullptr;
    stage = nullptr;
}

void Stage::Step(float seconds)
{
    current = this;
    ++state->steps;
    auto &tickers = state->tickers;
    // The count is taken before the loop, so a ticker started by another one first runs in the
    // next step. Indices stay valid when such a start makes the vector grow.
    for(std::size_t i = 0, count = tickers.size(); i < count; ++i)
        if(tickers[i])
            tickers[i]->tick(seconds);
    std::erase(tickers, nullptr);
    // From A, null, C remain A and C, and the place of C changes from 2 to 1. Stop relies on this
    // number.
    for(std::size_t i = 0; i < tickers.size(); ++i)
        tickers[i]->place = i;

    FreeUnseenPages(seconds);
    TellShown();
    TidyFocus();
    while(!state->gone.empty()) // destructors may remove further objects
    {
        std::vector<std::unique_ptr<Object>> going;
        // Objects buried by these destructors land in the emptied list, not in the one being
        // destroyed, and go in the next round.
        going.swap(state->gone);
    }
}

unsigned long long Stage::Steps() const { return state->steps; }

void Stage::Draw(Canvas &canvas)
{
    canvas.Begin(state->width, state->height);
    canvas.transform = {scale, 0, 0, scale};
    root->Paint(canvas);
    canvas.End();
}

static bool Darkens(const Object &object, Vec2 stage)
{
    constexpr float dark = 0.5f;
    const auto *ground = dynamic_cast<const Graph *>(&object);
    // Both alphas count together: a fill of 0.6 in an object of 0.8 gives 0.48, which is not dark
    // enough.
    if(!ground || !ground->OnScreen() || ground->Shape().shape != Shape::Rectangle || ground->Alpha() * ground->Shape().fill.a < dark)
        return false;
    const Vec2 first = ground->ToStage({}), last = ground->ToStage(ground->Size());
    // One unit of tolerance at each side, so that rounding does not rule out a ground that fills
    // the stage.
    return first.x < 1 && first.y < 1 && last.x > stage.x - 1 && last.y > stage.y - 1;
}

// The ground of a window lies directly in it, or is called BG in one of its parts. Other shades may have a hole, such as that of a guide.
bool Stage::Covers(const Object &object) const
{
    const auto *window = dynamic_cast<const Component *>(&object);
    if(!window || !window->OnScreen() || window->Alpha() < 1)
        return false;
    for(int i = 0; i < window->ChildCount(); ++i)
    {
        const auto *part = dynamic_cast<const Component *>(&window->ChildAt(i));
        const Object *ground = part ? part->Find("BG") : &window->ChildAt(i);
        if(ground && Darkens(*ground, size) && (!part || part->Alpha() == 1))
            return true;
    }
    return false;
}

bool Stage::DrawTopWindow(Canvas &canvas)
{
    const std::vector<Object *> &order = root->inside->Order();
    // The order runs from back to front, so the search starts at its end to find the topmost such
    // window.
    const auto top = std::find_if(order.rbegin(), order.rend(), [this](const Object *object) { return Covers(*object); });
    if(top == order.rend())
        return false;
    canvas.Begin(state->width, state->height);
    canvas.transform = {scale, 0, 0, scale};
    // base() points one past the element found, hence the - 1. If the third of four objects covers
    // the rest, the third and fourth are painted.
    for(auto object = top.base() - 1; object != order.end(); ++object)
        (*object)->Paint(canvas);
    canvas.End();
    return true;
}

void Stage::Bury(std::unique_ptr<Object> object)
{
    // Without a stage, the object is destroyed as soon as this returns.
    if(current)
        current->state->gone.push_back(std::move(object));
}

void Stage::NoteShown(Object &object)
{
    if(current)
        current->state->changed.push_back(object);
}

void Stage::TellShown()
{
    std::vector<Weak<Object>> list;
    // Changes that the handlers cause go into the emptied list and are told in the next step.
    list.swap(state->changed);
    for(const Weak<Object> &object : list)
    {
        // Compares with the state last told: an object that was hidden and shown again within a
        // step gets no event, and one that is listed twice gets only one.
        if(!object || object->handlers->wasShown == object->shown)
            continue;
        object->handlers->wasShown = object->shown;
        if(object->shown)
            object->handlers->shown.Fire();
    }
}

// ---- hit testing ----

Object *Stage::ObjectAt(Vec2 place) const { return Under(*root, place); }

bool Stage::Reaches(Vec2 place, const Object &object) const
{
    // Climbs from the object hit to its parents; the result is null, and so false, if the object
    // is not among them or the place is outside the stage.
    const Object *touched = Rect{0, 0, size.x, size.y}.Contains(place) ? ObjectAt(place) : nullptr;
    while(touched && touched != &object)
        touched = touched->Parent();
    return touched;
}

Object *Stage::Under(Object &object, Vec2 inParent) const
{
    // Rules out the children too. A scale of 0 also has no inverse, which the next step needs.
    if(!object.visible || !object.onPage || !object.touchable || object.scale.x == 0 || object.scale.y == 0)
        return nullptr;
    const Vec2 local = object.Transform().Inverse()(inParent);
    if(auto *component = dynamic_cast<Component *>(&object))
    {
        Component::Inside &in = *component->inside;
        if(in.clip && !Rect{0, 0, object.size.x, object.size.y}.Contains(local))
            return nullptr;
        const Object *const mask = in.mask.Get();
        // A normal mask lets touches through only inside its rectangle, a reversed one only
        // outside it.
        if(mask && Rect{0, 0, mask->size.x, mask->size.y}.Contains(mask->Transform().Inverse()(local)) == in.maskReversed)
            return nullptr;
        const auto &order = in.Order();
        // What is painted last lies on top and is asked first. The object itself gets its turn
        // only after all its children.
        for(auto child = order.rbegin(); child != order.rend(); ++child)
            if(*child != mask)
                if(Object *hit = Under(**child, local))
                    return hit;
    }
    return object.Hit(local) ? &object : nullptr;
}

// ---- touches ----

static Chain ChainOf(Object *object)
{
    Chain chain;
    for(; object; object = object->Parent())
        chain.push_back(*object);
    return chain;
}

void Stage::Tap(Object &object, Touch &touch)
{
    touch.target = &object;
    for(const Weak<Object> &part : ChainOf(&object))
        if(part && !touch.stopped)
            part->Tapped(touch);
}

void Stage::Tell(Touch::Phase phase, Touch &touch)
{
    // A copy, as TakeTouch may replace the chain during this loop. The new chain applies from the
    // next phase on; in this one, the outer objects still hear of the touch unless it is stopped.
    const Chain chain = state->touched;
    touch.target = chain.empty() ? nullptr : chain.front().Get();
    for(const Weak<Object> &part : chain)
        if(part && !touch.stopped)
            part->Touched(phase, touch);
}

bool Stage::TouchBegin(Vec2 pixel, double time)
{
    if(state->touching)
        TouchCancel();
    // Claims the touch, so that it does not reach the scene behind either.
    if(InputLock::Held())
        return true;
    State &s = *state;
    Touch touch{.position = pixel / scale, .time = time};
    // A touch elsewhere gets the larger limit itself, and thus fails both comparisons below.
    const double since = (touch.position - s.lastPlace).Length() < sameSpot ? time - s.lastTime : slowDoubleTap;
    const Weak<Object> target = ObjectAt(touch.position);
    Chain touched = ChainOf(target.Get());
    // The last in the chain is the root, so the one before it is the screen, a direct child of the
    // root. It is null if only the root or nothing was hit.
    Object *const screen = touched.size() > 1 ? touched[touched.size() - 2].Get() : nullptr;
    const bool isSameScreen = s.wasOnScreen ? s.screen && s.screen.Get() == screen : !screen;
    // As touching remains false, the moves and the end of this touch are ignored as well.
    if(since < slowDoubleTap && !isSameScreen)
        return true; // the second tap of a double tap never reaches a screen that the first one has uncovered or opened
    s.taps = since < doubleTap ? s.taps + 1 : 1;
    s.lastTime = time;
    s.lastPlace = touch.position;
    s.screen = screen;
    s.wasOnScreen = screen;
    touch.taps = s.taps;
    s.touching = s.tap = true;
    s.touched = std::move(touched);
    s.anyTouch.Fire(touch);
    SetFocus(target.Get());

    const Chain chain = s.touched;
    // Only the innermost button is pressed, even if it lies within another one.
    for(const Weak<Object> &part : chain)
        if(auto *button = dynamic_cast<Button *>(part.Get()))
        {
            s.button = button;
            button->Press(true);
            break;
        }
    Tell(Touch::Phase::Begin, touch);
    return !chain.empty();
}

void Stage::TouchMove(Vec2 pixel, double time)
{
    State &s = *state;
    if(!s.touching)
        return;
    Touch touch{pixel / scale, s.taps, time};
    // The button is released while the finger is outside it and pressed again when it returns.
    if(Button *button = s.button.Get())
        button->Press(Rect{0, 0, button->size.x, button->size.y}.Contains(button->FromStage(touch.position)));
    Tell(Touch::Phase::Move, touch);
}

void Stage::TouchEnd(Vec2 pixel, double time)
{
    State &s = *state;
    if(!s.touching)
        return;
    Touch touch{pixel / scale, s.taps, time};
    const Chain chain = s.touched;
    const bool tap = s.tap && !InputLock::Held();
    // Found before any handler runs, since the handlers of the end may move or remove what lies
    // under the finger. Without a tap, this chain is empty and nothing below matches.
    const Chain now = ChainOf(tap ? ObjectAt(touch.position) : nullptr);
    if(Button *button = s.button.Get())
        button->Press(false);
    s.touching = s.tap = false;
    s.button = {};
    Tell(Touch::Phase::End, touch);
    s.touched.clear();
    // Stopping the end of the touch does not stop the tap that follows.
    touch.stopped = false;
    // A touch that begins on one child of a panel and ends on another taps the panel, the first
    // parent they share.
    for(const Weak<Object> &part : chain) // the innermost object under both the start and the end of the touch
        if(part && std::any_of(now.begin(), now.end(), [&](const Weak<Object> &other) { return other.Get() == part.Get(); }))
        {
            s.tapping = true;
            Tap(*part, touch);
            s.tapping = false;
            return;
        }
}

bool Stage::IsTapping() const { return state->tapping; }

void Stage::TouchCancel()
{
    state->tap = false;
    // The objects still receive an End, at the place where the touch began, so that they can
    // finish what they started. With tap cleared, no tap follows.
    TouchEnd(state->lastPlace * scale, state->lastTime);
}

void Stage::TakeTouch(Object &taker)
{
    state->tap = false;
    state->touched = {taker};
    if(Button *button = state->button.Get())
        button->Press(false);
    state->button = {};
}

Event<Touch &> &Stage::AnyTouch() { return state->anyTouch; }

void Stage::Wheel(Vec2 pixel, Vec2 notches)
{
    if(InputLock::Held())
        return;
    // Offered from the innermost object outwards until one returns true.
    for(const Weak<Object> &part : ChainOf(ObjectAt(pixel / scale)))
        if(part && part->Wheel(notches))
            return;
}

// ---- focus and keys ----

Object *Stage::Focus() const { return state->focus.empty() ? nullptr : state->focus.front().Get(); }

void Stage::SetFocus(Object *object)
{
    // The new focus is in place before the handlers run, so they already see it. Only objects that
    // leave the chain are told: when the focus moves between two fields of a panel, the panel
    // hears nothing.
    const Chain now = ChainOf(object), before = std::exchange(state->focus, now);
    for(const Weak<Object> &part : before)
        if(part && part->handlers &&
           std::none_of(now.begin(), now.end(), [&](const Weak<Object> &other) { return other.Get() == part.Get(); }))
            part->handlers->focusOut.Fire();
}

// Passes the focus of a hidden object to its nearest parent that is still visible.
void Stage::TidyFocus()
{
    // Checked anew after each handler, which may itself move the focus. If no parent is shown
    // either, the focus ends up empty.
    while(!state->focus.empty() && (!state->focus.front() || !state->focus.front()->shown))
    {
        const Weak<Object> part = state->focus.front();
        state->focus.erase(state->focus.begin());
        if(part && part->handlers)
            part->handlers->focusOut.Fire();
    }
}

bool Stage::WantsText() const
{
    const Object *focus = Focus();
    return focus && focus->WantsText();
}

void Stage::Type(const std::string &text)
{
    if(Object *focus = Focus())
        focus->Type(text);
}

void Stage::Compose(const std::string &text, int cursor)
{
    if(Object *focus = Focus())
        focus->Compose(text, cursor);
}

void Stage::Key(int key, bool shift, bool control)
{
    // Keys go to the focused object alone, not to its parents, and are dropped if there is none.
    if(Object *focus = Focus())
        focus->Key(key, shift, control);
}
}
