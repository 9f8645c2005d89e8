#include "ui/screens/common/TipUI_UIView.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_TipItemCom.h"

using GuiGameStage::UI_TipItemCom;

static const Screen<TipUI_UIView> screen(UISortingOrder::TipUI_UIView);

void TipUI_UIView::Tip(const std::string &content) { GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, content); }

static bool IsUsed(const gui::List &list, int line) { return static_cast<UI_TipItemCom *>(list.RowAt(line))->m_Enter.Playing(); }

// Reuses the last line whose message has disappeared, or adds a new one.
int TipUI_UIView::FreeLine()
{
    gui::List &list = ui().m_List;
    for(int line = list.Count(); line > 0; --line)
        if(!IsUsed(list, line - 1))
            return line - 1;
    list.AddRow();
    return list.Count() - 1;
}

// A single message stands at the top of the list, whichever line it has. Beside others, the list only moves if the new one would be off the
// screen.
void TipUI_UIView::ShowLine(int index)
{
    gui::List &list = ui().m_List;
    const Rect place = list.PlaceOf(index);
    int used = 0;
    for(int line = 0; line < list.Count(); ++line)
        used += IsUsed(list, line);
    if(used == 0)
        list.SetOffset({0, place.y});
    else if(const float top = list.ToStage({0, place.y - list.Offset().y}).y; top < 0 || top + place.height > ui().Height())
        list.ScrollTo(*list.RowAt(index));
}

void TipUI_UIView::ShowTip(const std::string &content)
{
    if(content.empty())
        return;
    const int index = FreeLine();
    auto &line = static_cast<UI_TipItemCom &>(*ui().m_List.RowAt(index));
    line.m_TipContent1.SetWords(content);
    line.m_TipContent2.SetWords(content);
    const float width = line.m_TipContent1.TextSize().x;
    const bool wide = width >= 750;
    line.m_mode.Select(wide ? "wide" : "normal");
    line.m_n5.SetWidth(width + 80);
    line.m_n5.SetX((line.Width() - line.m_n5.Width()) / 2);
    ui().m_List.SetRowHeight(index, wide ? 212 : 136);
    ShowLine(index);
    line.m_Enter.Play();
}
