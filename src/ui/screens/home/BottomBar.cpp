/*
 * Connects the five bottom buttons with page numbers, which are their positions in
 * mainMenuButtonList. A tap only plays the press transitions and passes the number on; the look
 * changes when Select is called.
 */
#include "ui/screens/home/BottomBar.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

BottomBar::BottomBar(GuiGameStage::UI_BottomCom &bar, const std::function<void(int page)> &onClickBottomBtn)
    : bar(bar), mainMenuButtonList{&bar.m_Btn_Bottom0, &bar.m_Btn_Bottom1, &bar.m_Btn_Bottom2, &bar.m_Btn_Bottom3, &bar.m_Btn_Bottom4}
{
    for(int page = 0; auto *button : mainMenuButtonList)
    {
        // Copies the callback and the number, because the parameter may be gone and `page` has
        // moved on by the time of a tap.
        button->OnClick([onClickBottomBtn, page] {
            Log::Info("click mainmenubtn index {0}", page);
            onClickBottomBtn(page);
        });
        button->TouchBegin().Set([button](gui::Touch &) { button->m_UpToDown.Play(); });
        button->TouchEnd().Set([button](gui::Touch &) { // also called if the finger has left the button
            button->m_UpToDown.Stop();
            button->m_DownToUp.Play();
        });
        ++page;
    }
}

void BottomBar::Select(int page)
{
    bar.m_MenuType.SelectSilently(page);
    for(auto *button : mainMenuButtonList)
    {
        // Read before the state changes below.
        const bool selected = button == mainMenuButtonList[page], was = button->m_state.Page() == 1;
        button->SetTouchable(!selected);
        // An unchanged button does not repeat its transition.
        if(selected == was)
            continue;
        button->m_state.Select(selected ? "selected" : "no");
        // The release transition may still be running and would disturb the next one.
        button->m_DownToUp.Stop();
        (selected ? button->m_Selected : button->m_Unselected).Play();
    }
}

void BottomBar::SetRedMark(int page, int count)
{
    // The page must be from 0 to 4, as there is no range check.
    mainMenuButtonList[page]->m_redMark.Select(count ? "yes" : "no");
    mainMenuButtonList[page]->m_text_red.SetText(ToText(count));
}
