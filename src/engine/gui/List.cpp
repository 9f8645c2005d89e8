/*
 * Shows rows in a scroll pane and reuses the components of rows that are no longer needed.
 * RowPlaces knows where every index lies, shown lists the components in use, and pool holds the
 * detached ones by kind. Update is the centre: it releases rows, takes and renders missing ones
 * and sets their positions. Measure feeds sizes that have changed back into the places and then
 * runs Update again. Changes of count, size, gap or offset all end in Update, which ignores calls
 * made while it is running.
 */
#include "engine/gui/List.h"
#include "engine/gui/Button.h"
#include "engine/gui/Package.h"
#include "engine/gui/RowPlaces.h"
#include <algorithm>
#include <map>
#include <utility>

namespace gui
{
struct List::Rows
{
    struct Row // one that is drawn now
    {
        int index;
        std::string kind;
        Weak<Component> component;
    };

    struct Known
    {
        std::string kind;
        Vec2 size;
    };

    ListData look;
    Renderer render;
    std::function<std::string(int)> kind;
    RowPlaces places;
    std::map<int, float> heights; // set by SetRowHeight
    std::map<int, Known> known;   // rows whose size differs from that of their kind
    std::vector<Row> shown;       // by index
    std::map<std::string, std::vector<std::unique_ptr<Object>>, std::less<>> pool;
    std::map<std::string, Vec2, std::less<>> sizes; // of each kind, from its description
    int selected = -1;
    bool byHand = false; // its rows come from AddRow
    bool reversed = false, updating = false;
    Event<int, Component &> clicked;

    // An empty name from the callback falls back to the item of the description, as does a missing
    // callback.
    std::string KindOf(int index) const
    {
        std::string own = kind ? kind(index) : std::string();
        return own.empty() ? look.item : own;
    }
    Vec2 SizeOf(const std::string &kind)
    {
        const auto known = sizes.find(kind);
        if(known != sizes.end())
            return known->second;
        const ComponentData *const data = Packages::FindComponent(kind);
        // A kind without a description counts as zero in size, and that result is cached too.
        return sizes[kind] = data ? data->size : Vec2();
    }
    void ShowSelected(int index, Component &row) const
    {
        if(auto *button = dynamic_cast<Button *>(&row); button && button->IsRadio())
            button->SetSelected(index == selected);
    }
    // Records the real size of a row. Only sizes that differ from the kind's stay in known, so a
    // row that returns to its normal size loses its entry. The component must still exist.
    void Note(const Row &row)
    {
        const Vec2 size = row.component->Size();
        places.SetSize(row.index, size);
        if(size == SizeOf(row.kind))
            known.erase(row.index);
        else
            known[row.index] = {row.kind, size};
    }
    // Gives the first shown row whose index is not below the wanted one, so callers must compare
    // the index themselves: with rows 2, 3 and 5 shown, Find(4) gives row 5. It is also the place
    // where a new row must be inserted to keep shown sorted.
    auto Find(int index)
    {
        return std::lower_bound(shown.begin(), shown.end(), index, [](const Row &row, int wanted) { return row.index < wanted; });
    }
    bool BeginsBefore(float end, int index) const
    {
        const Rect place = places.PlaceOf(index);
        return (places.Vertical() ? place.y : place.x) < end;
    }
    // Rows that only touch an edge of the view do not count. With offset 100 and view 200, a row
    // from 60 to 100 is not seen, nor is one that begins at 300.
    bool Seen(float offset, float view, int index) const
    {
        const Rect place = places.PlaceOf(index);
        return (places.Vertical() ? place.Bottom() : place.Right()) > offset && BeginsBefore(offset + view, index);
    }
};

List::List(const ElementData &data) : ScrollPane(data), rows(std::make_unique<Rows>())
{
    if(!data.lists.empty())
        rows->look = data.lists.front();
    rows->places.Describe(rows->look, data.size);
    if(rows->look.fixed)
        ShowSamples();
}

List::~List() = default;

void List::ShowSamples()
{
    RemoveRows();
    for(const RowData &sample : rows->look.rows)
    {
        Component &row = AddRow(sample.item);
        ElementData about;
        about.size = row.Size();
        about.overrides = sample.overrides;
        row.Settle(about);
    }
    Update();
}

// ---- row pool ----

// Returns a row to the pool, unless code has moved it to another parent.
void List::Release(std::size_t place)
{
    // The entry leaves shown in any case, even if the component is gone or has another parent, so
    // Update can create a new row for this index.
    Rows::Row row = std::move(rows->shown[place]);
    rows->shown.erase(rows->shown.begin() + std::ptrdiff_t(place));
    if(row.component && row.component->Parent() == &Content())
        rows->pool[row.kind].push_back(row.component->Detach());
}

// Gets a component from the pool or creates one, and enters it both in shown and in the content.
// This invalidates iterators into shown.
Component &List::Take(int index, const std::string &kind)
{
    auto &pool = rows->pool[kind];
    std::unique_ptr<Object> fresh;
    if(pool.empty())
        fresh = Component::Create(kind);
    else
    {
        fresh = std::move(pool.back());
        pool.pop_back();
        // Its last use may have left another size.
        fresh->SetSize(rows->SizeOf(kind));
    }
    if(!fresh)
        fresh = std::make_unique<Component>(); // the failure has been logged
    auto &row = static_cast<Component &>(*fresh);
    const auto place = rows->shown.insert(rows->Find(index), {index, kind, row});
    const int before = int(place - rows->shown.begin());
    // Children are drawn in order, so the child index follows the row index or runs against it.
    // With rows 4, 5 and 7 shown in reversed order, row 6 has two rows before it and becomes child
    // 4 - 1 - 2 = 1, between 7 and 5.
    Content().AddChild(std::move(fresh), rows->reversed ? int(rows->shown.size()) - 1 - before : before);
    return row;
}

// Sizes imposed by the list are set before the renderer runs, so the renderer sees them and can
// still change them.
void List::Render(int index, Component &row)
{
    if(rows->look.layout == Layout::Pages)
        row.SetSize(Size());
    if(const auto height = rows->heights.find(index); height != rows->heights.end())
        rows->places.Vertical() ? row.SetHeight(height->second) : row.SetWidth(height->second);
    rows->ShowSelected(index, row);
    if(rows->render)
        rows->render(index, row);
}

// ---- creating rows ----

// Creates the rows that have become visible and releases those that no longer are.
void List::Update()
{
    Rows &r = *rows;
    if(r.updating)
        return;
    const struct Guard // a renderer may throw
    {
        bool &flag;
        explicit Guard(bool &flag) : flag(flag) { flag = true; }
        ~Guard() { flag = false; }
    } guard(r.updating);
    // Rows added by hand are all kept, because the caller filled them once and no renderer could
    // restore their content.
    const bool some = r.look.virtualRows && !r.byHand;
    Vec2 offset = Offset();
    for(int tries = 0; tries < 10; ++tries) // creating rows may change the scroll range
    {
        const float from = r.places.Vertical() ? offset.y : offset.x, view = r.places.Vertical() ? Height() : Width();
        for(std::size_t i = r.shown.size(); i-- > 0;) // in reverse, so that the first row is reused first
            if(r.shown[i].index >= r.places.Count() || (some && !r.Seen(from, view, r.shown[i].index)))
                Release(i);
        // The highest index still shown after the releases, or -1. It tells below whether a row is
        // being created in front of existing ones.
        const int first = some && r.places.Count() ? r.places.FirstAt(from) : 0, last = r.shown.empty() ? -1 : r.shown.back().index;
        for(int i = first; i < r.places.Count() && (!some || r.BeginsBefore(from + view, i)); ++i)
        {
            const auto known = r.Find(i);
            const bool exists = known != r.shown.end() && known->index == i;
            if(exists || (some && !r.Seen(from, view, i))) // the first row ends before the view if the offset lies in a gap
                continue;
            // The row gets its expected place from its kind or its last size. Only after rendering
            // is the real size known, and Note then moves all that follows.
            Component &row = Take(i, r.KindOf(i));
            Render(i, row);
            const Rect before = r.places.PlaceOf(i);
            // Searched again, since Take has changed shown and the earlier iterator is no longer
            // valid.
            r.Note(*r.Find(i));
            const bool above = r.places.Vertical() ? before.y < offset.y : before.x < offset.x;
            // If a row above the offset was expected to be 50 high and turns out 80, the rows
            // after it move down by 30, and Shift gets that difference. Without a shown row
            // further on, nothing could jump.
            if(above && i < last) // keeps the visible rows in place
                Shift(r.places.Vertical() ? Vec2{0, row.Height() - before.height} : Vec2{row.Width() - before.width, 0});
        }
        SetContentSize(r.places.Whole());
        // The new content size or a shift may have moved the offset, and then other rows can be
        // visible. The limit on tries ends the loop if sizes never settle.
        if(Offset() == offset)
            break;
        offset = Offset();
    }
    // Positions come last, because each size noted above can move the rows after it.
    for(const Rows::Row &row : r.shown)
        if(row.component && row.component->Parent() == &Content())
            row.component->SetPosition(r.places.PlaceOf(row.index).Corner());
}

// Takes over the sizes of rows that have changed since the last update.
void List::Measure()
{
    bool changed = false;
    for(const Rows::Row &row : rows->shown)
        if(row.component && row.component->Size() != rows->places.SizeOf(row.index))
        {
            rows->Note(row);
            changed = true;
        }
    if(changed)
        Update();
}

void List::SetRenderer(Renderer renderer) { rows->render = std::move(renderer); }
void List::SetKinds(std::function<std::string(int)> kind) { rows->kind = std::move(kind); }
int List::Count() const { return rows->places.Count(); }

// Rows that were never shown count with the size of their kind, others with their last one. So a list that is filled again can be scrolled
// back to its previous position.
void List::SetCount(int count)
{
    Rows &r = *rows;
    r.byHand = false;
    r.places.Resize(std::max(0, count), r.look.layout == Layout::Pages ? Size() : r.SizeOf(r.look.item));
    // Without a callback the loop does not run, as there is only one kind and Resize already got
    // its size. The order of the steps matters: sizes of kinds first, then the last known sizes,
    // then the heights from SetRowHeight, which win.
    for(int i = r.kind ? 0 : count; i < count; ++i)
        r.places.SetSize(i, r.SizeOf(r.KindOf(i)));
    for(const auto &[index, row] : r.known)
        if(index < count && row.kind == r.KindOf(index))
            r.places.SetSize(index, row.size);
    for(const auto &[index, height] : r.heights)
        if(index < count)
            r.places.SetLength(index, height);
    Refresh();
}

void List::Refresh()
{
    Rows &r = *rows;
    for(std::size_t i = r.shown.size(); i-- > 0;)
        if(r.shown[i].index >= Count() || r.shown[i].kind != r.KindOf(r.shown[i].index))
            Release(i);
    // A copy, because a renderer may add or remove rows and so change shown during the loop.
    // Components destroyed meanwhile are skipped through their weak references.
    const std::vector<Rows::Row> shown = r.shown;
    for(const Rows::Row &row : shown)
        if(row.component)
            Render(row.index, *row.component);
    Measure();
    // Measure only updates if a size has changed, so rows still missing are created here.
    Update();
}

Component &List::AddRow(std::string_view url)
{
    const std::string kind(url.empty() ? std::string_view(rows->look.item) : url);
    const int index = Count();
    rows->byHand = true;
    // Taken before the count grows. Otherwise Update would find the new index without a component
    // and create and render one itself.
    Component &row = Take(index, kind);
    rows->places.Resize(index + 1, row.Size());
    rows->places.SetSize(index, row.Size());
    Update();
    return row;
}

void List::RemoveRows()
{
    // With a count of 0 every shown index is out of range, so Update releases all rows to the
    // pool.
    rows->places.Resize(0, {});
    Update();
}

// ---- finding rows ----

Component *List::RowAt(int index) const
{
    const auto row = rows->Find(index);
    return row != rows->shown.end() && row->index == index ? row->component.Get() : nullptr;
}

int List::IndexOf(const Object &object) const
{
    for(const Object *part = &object; part; part = part->Parent())
        for(const Rows::Row &row : rows->shown)
            if(row.component.Get() == part)
                return row.index;
    return -1;
}

int List::FirstVisible() const { return Count() ? rows->places.FirstAt(rows->places.Vertical() ? Offset().y : Offset().x) : -1; }
Rect List::PlaceOf(int index) const { return rows->places.PlaceOf(index); }

void List::ScrollToRow(int index, float seconds)
{
    if(index < 0 || index >= Count())
        return;
    if(rows->look.layout == Layout::Pages)
        return SetPage(index, seconds);
    Measure();
    // Scrolling can create rows whose real sizes move the target, so this repeats until its place
    // holds still. The margins widen the area: a row at y 200, 50 high, with margins of 10 above
    // and 20 below, asks for 190 to 270.
    for(int tries = 0; tries < 10; ++tries) // rows created on the way may have another height than expected
    {
        const Rect place = PlaceOf(index);
        const ListData &margins = rows->look; // other elements may cover them
        ScrollTo({place.x - margins.left, place.y - margins.top, place.width + margins.left + margins.right,
                  place.height + margins.top + margins.bottom},
                 seconds);
        if(PlaceOf(index) == place)
            break;
    }
}

int List::PageCount() const { return rows->places.Count() / rows->places.PerLine(); }

// The offset at which a page begins, found from its first row: with 3 rows per line, page 2 begins
// at row 6. A page past the end, or an empty list, gives the origin.
Vec2 List::PageStart(int page) const
{
    if(page * rows->places.PerLine() >= Count())
        return {};
    const Rect place = rows->places.PlaceOf(page * rows->places.PerLine());
    return rows->places.Vertical() ? Vec2{0, place.y - rows->look.top} : Vec2{place.x - rows->look.left, 0};
}

// ---- appearance ----

void List::SetRowHeight(int index, float height)
{
    Rows &r = *rows;
    // Kept even for an index beyond the count, so that SetCount can apply it later. In a
    // horizontal list the value is a width.
    if(height > 0)
        r.heights[index] = height;
    else
        r.heights.erase(index);
    if(index >= Count())
        return;
    Component *const row = RowAt(index);
    const Vec2 own = r.SizeOf(row ? r.Find(index)->kind : r.KindOf(index));
    r.places.SetLength(index, height > 0 ? height : r.places.Vertical() ? own.y : own.x);
    if(row)
        row->SetSize(r.places.SizeOf(index));
    Update();
}

// The index is not checked against the count. Rows created later get their state in Render.
void List::SetSelected(int index)
{
    rows->selected = index;
    for(const Rows::Row &row : rows->shown)
        if(row.component)
            rows->ShowSelected(row.index, *row.component);
}

int List::Selected() const { return rows->selected; }
Event<int, Component &> &List::RowClicked() { return rows->clicked; }

void List::Tapped(Touch &touch)
{
    // A click handler may destroy the list, so it is checked before the base class is called.
    const Weak<List> self = *this;
    int index = touch.target ? IndexOf(*touch.target) : -1;
    for(const Rows::Row &row : rows->shown) // a row in which no object takes touches
        if(index < 0 && row.component &&
           Rect{0, 0, row.component->Width(), row.component->Height()}.Contains(row.component->FromStage(touch.position)))
            index = row.index;
    if(index >= 0)
    {
        SetSelected(index);
        rows->clicked.Fire(index, *RowAt(index));
    }
    if(self)
        ScrollPane::Tapped(touch);
}

// Each new size runs Resized and so Update, which can create rows and change the total length. The
// loop ends when the size no longer changes.
void List::ResizeToFit(int count)
{
    Measure();
    for(int tries = 0; tries < 10; ++tries) // the larger list may create rows of another height than expected
    {
        const Vec2 whole = rows->places.Whole(count), before = Size();
        SetSize(rows->places.Vertical() ? Vec2{before.x, whole.y} : Vec2{whole.x, before.y});
        if(Size() == before)
            break;
    }
}

void List::SetGap(Vec2 gap)
{
    rows->look.gap = gap;
    // The size stays the same, but this passes the new gap to the places and lays out all rows
    // again.
    Resized(Size());
}

void List::SetReversedOrder(bool value)
{
    if(std::exchange(rows->reversed, value) == value)
        return;
    for(const Rows::Row &row : rows->shown)
        if(row.component && row.component->Parent() == &Content())
            Content().SetIndexOf(*row.component, value ? 0 : -1);
}

void List::Resized(Vec2 before)
{
    Rows &r = *rows;
    r.places.Describe(r.look, Size());
    if(r.look.layout == Layout::Pages)
        for(int i = 0; i < Count(); ++i)
        {
            r.places.SetSize(i, Size());
            if(Component *row = RowAt(i))
                row->SetSize(Size());
        }
    // Set before the base class reacts to the new size, so that it works with the new content.
    // Rows are created only after both.
    SetContentSize(r.places.Whole());
    ScrollPane::Resized(before);
    Update();
}

void List::Moved()
{
    if(rows)
        Update();
}

void List::Draw(Canvas &canvas)
{
    // Rows may have changed size since the last picture, so the places are corrected before
    // drawing.
    Measure();
    ScrollPane::Draw(canvas);
}
}
