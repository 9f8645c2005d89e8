#pragma once
#include "engine/gui/ScrollPane.h"
#include <functional>
#include <string>
#include <string_view>

namespace gui
{
// Rows of one or several kinds, in a column, a row, a grid or as pages. Rows are reused and keep the handlers of their last use until the
// renderer sets new ones. A virtual list only creates the visible rows, so RowAt may return null; otherwise it behaves the same.
//
//   list.Show<UI_TeamItem>(teams.size(), [&](int index, UI_TeamItem &row) { row.m_Name.SetText(teams[index].name); });
class List : public ScrollPane
{
public:
    explicit List(const ElementData &data);
    ~List() override;

    using Renderer = std::function<void(int index, Component &row)>;
    void SetRenderer(Renderer renderer);
    void SetKinds(std::function<std::string(int index)> kind); // component of each row; else the one of the description
    void SetCount(int count);                                  // draws the visible rows before it returns
    int Count() const;
    void Refresh(); // draws the visible rows again, at once
    template <class Row> void Show(int count, std::function<void(int, Row &)> renderer)
    {
        SetRenderer([renderer = std::move(renderer)](int index, Component &row) { renderer(index, static_cast<Row &>(row)); });
        SetCount(count);
    }

    // Rows without a renderer
    Component &AddRow(std::string_view url = "");
    void RemoveRows();
    void ShowSamples(); // the sample rows of its description, for pictures of the component alone

    Component *RowAt(int index) const;    // null if it is not drawn now
    int IndexOf(const Object &row) const; // or of something inside a row; -1: none
    int FirstVisible() const;
    Rect PlaceOf(int index) const;                  // in the content, also of a row that is not drawn
    void SetRowHeight(int index, float height);     // of this row only; 0: the row's own height
    void ScrollToRow(int index, float seconds = 0); // no further than needed to see it
    void SetSelected(int index);                    // -1: none
    int Selected() const;
    void ResizeToFit(int rows = -1); // as high, or wide, as its rows
    void SetGap(Vec2 gap);
    void SetReversedOrder(bool value);     // the first row is drawn on top
    Event<int, Component &> &RowClicked(); // Selected is set before

protected:
    void Draw(Canvas &canvas) override;
    void Resized(Vec2 before) override;
    void Moved() override;
    void Tapped(Touch &touch) override;
    int PageCount() const override;
    Vec2 PageStart(int page) const override;

private:
    struct Rows;
    void Update();
    void Measure();
    void Release(std::size_t place);
    Component &Take(int index, const std::string &kind);
    void Render(int index, Component &row);
    std::unique_ptr<Rows> rows;
};
}
