#include "ui/screens/home/MainMenu_UIView.h"
#include "data/DataManager.h"
#include "data/LevelData.h"
#include "engine/base/Text.h"
#include "ui/GuiGameStage/UI_HomeUI.h"

static const Screen<MainMenu_UIView> screen(UISortingOrder::MainMenu_UIView);
static constexpr int homePage = 2; // of the page list

void MainMenu_UIView::OnOpen()
{
    auto &home = static_cast<GuiGameStage::UI_HomeUI &>(*ui().m_MenuList.RowAt(homePage));
    home.m_BG.SetUrl("Home_CornerShop");
    home.m_Main.SetTitle(Format("{0} {1}", GetLang("Level"), GameEntry::DataManager().LevelData.showingLevelIndex));
    home.m_Main.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView); });
}
