/*
 * Asks the UI manager which screens are showing and returns the objects on them that flying
 * rewards head for. Nothing is cached, so an answer holds only for the moment of the call. When
 * the needed screen is closed, callers get an empty Landing, a null pointer or a shorter list.
 */
#include "ui/screens/common/flights/Counters.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_HomeUI.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/GuiGameStage/UI_RewardFlyUIWin.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/common/CardPacks.h"

using namespace GuiGameStage;

template <class UI> static UI *Showing(UISortingOrder screen)
{
    // The cast below is unchecked, so `screen` must be the one whose root object is a UI.
    const BaseUIView *view = GameEntry::UIManager().GetShowingUI(screen);
    return view ? static_cast<UI *>(view->GetRootGcom()) : nullptr;
}

static UI_MainMenu *Home() { return Showing<UI_MainMenu>(UISortingOrder::MainMenu_UIView); }

// Null unless it is the visible page
static UI_HomeUI *HomePage()
{
    const UI_MainMenu *home = Home();
    return home ? dynamic_cast<UI_HomeUI *>(home->m_MenuList.RowAt(home->m_MenuType.Page())) : nullptr;
}

Counters::Landing Counters::FindLanding(RewardType type, bool bought)
{
    using enum RewardType;
    UI_MainMenu *home = Home();
    if(!home)
        return {};
    if(type == HpCnt || type == InfiniteHpTime)
        return {home->m_Btn_PlayerHp.m_Heart, &home->m_Btn_PlayerHp.m_Ef_Scale, SoundType::get_life};
    // A bought AutoClearTime still goes to the play button, but falls back to m_Btn_Bottom2 when
    // the home page is not the visible one.
    const bool toTheBar = IsCardPack(type) || (bought && type != AutoClearTime && type != ClockTime);
    if(UI_HomeUI *page = toTheBar ? nullptr : HomePage())
        return {page->m_Main, &page->m_Ef_PlayBtnScale};
    auto &tab = IsCardPack(type) ? home->m_BottomCom.m_Btn_Bottom1 : home->m_BottomCom.m_Btn_Bottom2;
    return {tab, &tab.m_Ef_Scale};
}

std::vector<UI_MainMenuGoldButton *> Counters::GoldCounters()
{
    std::vector<UI_MainMenuGoldButton *> counters;
    // The order of these checks matters: with the shop open and no purse, the shop's counter
    // precedes the main menu's.
    if(auto *purse = Showing<UI_RewardFlyUIWin>(UISortingOrder::RewardFlyUIWin_UIView))
        counters.push_back(&purse->m_ReawrdFlyCom.m_GoldCom);
    if(auto *shop = Showing<UI_ShopUI>(UISortingOrder::ShopUI_UIView))
        counters.push_back(&shop->m_Btn_PlayerGold);
    if(UI_MainMenu *home = Home())
        counters.push_back(&home->m_Btn_PlayerGold);
    return counters;
}

gui::Object *Counters::GoalReward()
{
    UI_HomeUI *page = HomePage();
    return page ? &page->m_Btn_PlayerGoal.m_PB_PlayerGoal.m_RewardItem : nullptr;
}
