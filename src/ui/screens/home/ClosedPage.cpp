#include "ui/screens/home/ClosedPage.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"

ClosedPage::ClosedPage(GuiGameStage::UI_MenuPage &page, For what) : page(page)
{
    const bool tooEarly = what == For::Club && GameEntry::DataManager().LevelData.levelIndex < GameConfig::TeamOpenLevel;
    page.m_Page.Select(what == For::Club ? "club" : "rank");
    page.m_Opens.Select(tooEarly ? "level" : "soon");
}

// Three goods wait behind the sign. Most players never come here, so they are drawn only now.
void ClosedPage::OnEnter()
{
    if(!page.m_Good1.Empty())
        return;
    pictures.Show(page.m_Good1, "teddy");
    pictures.Show(page.m_Good2, "penguin");
    pictures.Show(page.m_Good3, "duck");
}
