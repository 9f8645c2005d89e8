#pragma once
#include "engine/gui/Component.h"
#include <memory>

namespace gui
{
// Shows a part of larger content, which the player scrolls by touch: with momentum, elastic ends and optional snapping to pages. It also
// decides which of several nested panes a gesture belongs to.
class ScrollPane : public Component
{
public:
    explicit ScrollPane(const ElementData &data);
    ~ScrollPane() override;

    Vec2 Offset() const;                            // units from the start, within the range
    Vec2 Range() const;                             // the largest offset
    Vec2 Fraction() const;                          // 0 to 1, exact at both ends
    void SetOffset(Vec2 offset, float seconds = 0); // clamped to the range; fires Scrolled
    void SetFraction(Vec2 fraction) { SetOffset(fraction * Range()); }
    void ScrollTo(const Object &child, float seconds = 0); // no further than needed to see it
    bool AtEnd() const;
    bool Dragging() const;
    void SetSpeedLoss(float perSecond); // after a swipe, the speed falls by the factor e so many times a second
    int Page() const;                   // a page is as large as the pane, or a row that it snaps to
    void SetPage(int page, float seconds = 0.3f);
    Event<> &Scrolled();
    Event<> &ScrollEnded(); // fired in a later step, also after code has scrolled
    Event<> &Pulled();      // released while it was pulled beyond the start
    Component &Content();

protected:
    void SetContentSize(Vec2 size);
    void ScrollTo(Rect place, float seconds); // of the content
    void Shift(Vec2 by);                      // content before the visible part has grown by this much; the visible part stays in place
    virtual int PageCount() const;
    virtual Vec2 PageStart(int page) const;
    virtual void Moved() {} // called when the offset or the size has changed, before Scrolled is fired
    void Resized(Vec2 before) override;
    void ShownChanged() override;
    void Disposing() override;
    void Touched(Touch::Phase phase, Touch &touch) override;
    bool Wheel(Vec2 notches) override;

private:
    bool CanMove(bool vertical, float way) const;
    bool Wants(Vec2 way) const;
    void Drag(Vec2 from);
    void LetGo();
    void Tick(float seconds);
    void Go(Vec2 offset, float seconds);
    void Show(Vec2 offset);
    void Agree(int page);
    void FollowController(float seconds);
    int PageAt(Vec2 offset) const;

    struct Pane;
    std::unique_ptr<Pane> pane;
};
}
