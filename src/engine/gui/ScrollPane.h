#pragma once
#include "engine/gui/Component.h"
#include <memory>

namespace gui
{
// A window on something larger, moved with the finger: it settles which of several nested panes a gesture belongs to, glides on,
// springs back, snaps to pages.
class ScrollPane : public Component
{
public:
    explicit ScrollPane(const ElementData &data);
    ~ScrollPane() override;

    Vec2 Offset() const;                            // units from the start, within the range
    Vec2 Range() const;                             // the largest offset
    Vec2 Fraction() const;                          // 0 to 1, exactly so at the ends
    void SetOffset(Vec2 offset, float seconds = 0); // limited to the range; the handlers of Scrolled are told
    void SetFraction(Vec2 fraction) { SetOffset(fraction * Range()); }
    void ScrollTo(const Object &child, float seconds = 0); // no further than needed to see it
    bool AtStart() const;
    bool AtEnd() const;
    bool Dragging() const;
    void SetDragging(bool allowed);     // by finger and wheel; code may always scroll
    void SetSpeedLoss(float perSecond); // how soon it comes to rest when it was let go: e-folds of its speed
    int Page() const;                   // a page is as large as the pane, or a row that it snaps to
    void SetPage(int page, float seconds = 0.3f);
    Event<> &Scrolled();
    Event<> &ScrollEnded(); // told in a later step, also after code has scrolled
    Event<> &Pulled();      // let go beyond the start
    Component &Content();

protected:
    void SetContentSize(Vec2 size);
    void ScrollTo(Rect place, float seconds); // of the content
    void Shift(Vec2 by);                      // something before the seen part has grown: that stays where it is
    virtual int PageCount() const;
    virtual Vec2 PageStart(int page) const;
    virtual void Moved() {} // the offset or the size has changed: before Scrolled is told
    void Resized(Vec2 before) override;
    void ShownChanged() override;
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
