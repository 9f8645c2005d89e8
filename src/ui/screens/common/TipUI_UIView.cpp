#include "ui/screens/common/TipUI_UIView.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_TipItemCom.h"

using GuiGameStage::UI_TipItemCom;

static const Screen<TipUI_UIView> screen(UISortingOrder::TipUI_UIView);

void TipUI_UIView::Tip(const std::string &content) { GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, content); }

// Reuses the last line whose message has disappeared, or adds a new one.
int TipUI_UIView::FreeLine()
{
    gui::List &list = ui().m_List;
    for(int line = list.Count(); line > 0; --line)
        if(!static_cast<UI_TipItemCom *>(list.RowAt(line - 1))->m_Enter.Playing())
            return line - 1;
    list.AddRow();
    return list.Count() - 1;
}

// A message that still shows is not repeated: a second one would cover what lies below, such as the button that brings it.
static bool IsShown(gui::List &list, const std::string &content)
{
    for(int line = 0; line < list.Count(); ++line)
        if(auto &row = static_cast<UI_TipItemCom &>(*list.RowAt(line)); row.m_Enter.Playing() && row.m_TipContent1.GetText() == content)
            return true;
    return false;
}

void TipUI_UIView::ShowTip(const std::string &content)
{
    if(content.empty() || IsShown(ui().m_List, content))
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
    ui().m_List.ScrollToRow(index); // many messages at once would reach below the screen
    line.m_Enter.Play();
}
