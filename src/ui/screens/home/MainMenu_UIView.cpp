#include "ui/screens/home/MainMenu_UIView.h"

static const Screen<MainMenu_UIView> screen(UISortingOrder::MainMenu_UIView);

void MainMenu_UIView::OnOpen() { ui().m_BG.SetUrl("Home_CornerShop"); }
