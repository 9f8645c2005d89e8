#pragma once
#include "ui/GuiGameStage/UI_MenuPage.h"
#include "ui/screens/home/album/GoodPictures.h"

// Stands where the page of the club or of the ranks will be, and says what is to come.
class ClosedPage
{
public:
    enum class For
    {
        Club,
        Ranks
    };
    ClosedPage(GuiGameStage::UI_MenuPage &page, For what);
    void OnEnter();

private:
    GuiGameStage::UI_MenuPage &page;
    GoodPictures pictures;
};
