#pragma once
#include "ui/GuiGameStage/UI_BottomCom.h"
#include <array>
#include <functional>

// The five buttons under the pages of the home screen. The open page's button is raised and ignores taps.
class BottomBar
{
public:
    BottomBar(GuiGameStage::UI_BottomCom &bar, const std::function<void(int page)> &onClickBottomBtn);

    void Select(int page);
    void SetRedMark(int page, int count); // 0: none

private:
    GuiGameStage::UI_BottomCom &bar;
    std::array<GuiGameStage::UI_MainMenuBottomButton *, 5> mainMenuButtonList;
};
