#pragma once
#include "engine/gui/Component.h"
#include <functional>
#include <string>
#include <string_view>

namespace gui
{
// A window on something larger, moved with the finger: it settles which of several nested panes a gesture belongs to, glides on,
// springs back, snaps to pages.
class ScrollPane : public Component
{
public:
    explicit ScrollPane(const ElementData &data);
    ~ScrollPane() override;

    Vec2 Offset() const;                                // units from the start
    Vec2 Range() const;                                 // the largest offset
    void SetOffset(Vec2 offset, float seconds = 0);     // limited to the range; the handlers of Scrolled are told
    void ScrollTo(const Object &child, float seconds = 0);
    bool AtStart() const;
    bool AtEnd() const;
    bool Dragging() const;
    void SetDragging(bool allowed);                     // by finger and wheel; code may always scroll
    void SetSpeedLoss(float perSecond);
    int Page() const;
    void SetPage(int page, float seconds = 0.3f);
    Event<> &Scrolled();
    Event<> &ScrollEnded();                             // also after code has scrolled
    Event<> &Pulled();                                  // let go beyond the start
    Component &Content();

protected:
    friend class Stage;
    void Resized(Vec2 before) override;
    struct Pane;
    std::unique_ptr<Pane> pane;
};

// Rows of the same or of several kinds, in a column, a row, a grid or as pages. Rows come from a pool. A virtual list has only as many as
// are seen; for the caller there is no difference but that RowAt may be nothing.
//
//   list.Show<UI_TeamItem>(teams.size(), [&](int index, UI_TeamItem &row) { row.m_Name.SetText(teams[index].name); });
class List : public ScrollPane
{
public:
    explicit List(const ElementData &data);
    ~List() override;

    using Renderer = std::function<void(int index, Component &row)>;
    void SetRenderer(Renderer renderer);
    void SetKinds(std::function<std::string(int index)> kind);      // component of each row; else the one of the description
    void SetCount(int count);                   // draws the visible rows before it returns
    int Count() const;
    void Refresh();                             // draws the visible rows again, at once
    template<class Row> void Show(int count, std::function<void(int, Row &)> renderer)
    {
        SetRenderer([renderer = std::move(renderer)](int index, Component &row) { renderer(index, static_cast<Row &>(row)); });
        SetCount(count);
    }

    // Rows without a renderer
    Component &AddRow(std::string_view url = "");
    void RemoveRow(int index);
    void RemoveRows();

    Component *RowAt(int index) const;          // nothing when it is not drawn now
    int IndexOf(const Object &row) const;       // or of something inside a row; -1: none
    int FirstVisible() const;
    void SetRowHeight(int index, float height); // of this one; 0: as the row says
    void ScrollToRow(int index, float seconds = 0);
    void SetSelected(int index);                // -1: none
    int Selected() const;
    void ResizeToFit(int rows = -1);            // as high, or wide, as its rows
    void SetGap(Vec2 gap);
    void SetColumns(int columns);
    void SetReversedOrder(bool value);          // the first row is drawn on top
    Event<int, Component &> &RowClicked();      // Selected is set before

protected:
    void Resized(Vec2 before) override;

private:
    struct Rows;
    std::unique_ptr<Rows> rows;
};
}
