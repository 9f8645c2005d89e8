/*
 * Builds the pop-up anew for each opening and puts it into a cover as large as the stage, which
 * takes the clicks beside the list. A click on a row goes through Choose, which closes first and
 * then reports a different choice. The cover doubles as the open flag, so Close may run at any
 * time.
 */
#include "engine/gui/ComboBox.h"
#include "engine/gui/List.h"
#include "engine/gui/Stage.h"
#include <limits>

namespace gui
{
ComboBox::ComboBox(Button &button, std::string popupUrl, std::vector<std::string> items)
    : face(button), popupUrl(std::move(popupUrl)), items(std::move(items))
{
    button.OnClick([this] { Open(); });
    SetSelected(0);
}

ComboBox::~ComboBox()
{
    Close();
    if(face)
        face->Clicked().Clear();
}

void ComboBox::SetSelected(int index)
{
    if(index < 0 || index >= int(items.size()))
        return;
    selected = index;
    if(face)
        face->SetTitle(items[index]);
}

void ComboBox::Open()
{
    std::unique_ptr<Component> made = Component::Create(popupUrl);
    List *list = made ? made->Find<List>("list") : nullptr;
    Stage *stage = face->GetStage();
    // While a cover exists, another call leaves the open pop-up alone; the component just made is
    // then dropped.
    if(!list || !stage || cover)
        return;
    cover = stage->Root().AddNew(std::make_unique<Component>());
    cover->SetSize(stage->Size());
    cover->SetOpaque(true);
    cover->SetSortingOrder(std::numeric_limits<int>::max());
    cover->OnClick([this] { Close(); });

    Component &popup = cover->AddNew(std::move(made));
    // The frame around the list keeps its size: with a border of 20, a button 200 wide gets rows
    // 180 wide.
    const Vec2 border = popup.Size() - list->Size();
    list->Show<Button>(int(items.size()), [this, width = face->Width() - border.x](int index, Button &row) {
        row.SetWidth(width);
        row.SetTitle(items[index]);
        row.OnClick([this, index] { Choose(index); });
    });
    list->SetSelected(selected);
    popup.SetSize({face->Width(), list->PlaceOf(list->Count() - 1).Bottom() + border.y});

    // Scaled like the button, and below it; above it where there is no room on the screen.
    const Vec2 top = face->ToStage({}), bottom = face->ToStage(face->Size());
    const float scale = (bottom.x - top.x) / face->Width(), height = popup.Height() * scale;
    popup.SetPivot({});
    popup.SetScale(scale);
    // With a stage height of 1000, a button from 900 to 960 and a pop-up 200 high, 1160 does not
    // fit, so it starts at 700.
    popup.SetPosition({top.x, bottom.y + height <= stage->Size().y ? bottom.y : top.y - height});
}

void ComboBox::Close()
{
    if(cover)
        cover->RemoveFromParent();
    cover = {};
}

void ComboBox::Choose(int index)
{
    Close();
    if(index == selected)
        return;
    SetSelected(index);
    Changed.Fire(index);
}
}
