/*
 * Shows the lives and the time to the next one, and offers three ways out: refilling for coins,
 * free lives, or cancelling. Each button closes this window first and then hands control to
 * UIController, mostly through ReturnToRetry. Whether a level is showing decides what the free
 * button offers and does. Lives can change while the window is open, so the handlers read them
 * again at the tap.
 */
#include "ui/screens/home/shop/PurchaseLivesUIWin_UIView.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SharedNames.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"
#include <algorithm>

static const Screen<PurchaseLivesUIWin_UIView> screen(UISortingOrder::PurchaseLivesUIWin_UIView);

static PlayerHpData &Lives() { return GameEntry::DataManager().PlayerHpData; }
static bool InLevel() { return GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView); }

void PurchaseLivesUIWin_UIView::OnOpen()
{
    auto &window = ui().m_PurchaseLivesCom;
    window.m_Btn_Refill.m_n3.SetText(ToText(GameConfig::RefillHpGoldCost));
    window.m_Btn_Refill.OnClick([this] { OnClickRefillBtn(); });
    window.m_Btn_FreeLives.OnClick([this] { OnClickFreeLivesBtn(); });
    window.m_Btn_Cancel.OnClick([this] { OnClickCancelBtn(); });
    InitFreeBtn();
    Update();
}

// Lives come from the bank, which club members fill. Over a level, the club cannot be opened, so only those of the bank are offered.
void PurchaseLivesUIWin_UIView::InitFreeBtn()
{
    auto &window = ui().m_PurchaseLivesCom;
    const int banked = int(GameEntry::Team().LivesBankList.size());
    // At home the button stays available with an empty bank, because it then asks for lives
    // instead of taking them.
    window.m_HaveLives.Select(banked || !InLevel() ? "yes" : "no");
    window.m_Btn_FreeLives.m_Way.Select(banked ? "take" : "ask");
    // With 8 lives in the bank and hpMax 5, the button shows 5 over a level, but 8 at home.
    window.m_Btn_FreeLives.m_LivesNum.SetText(ToText(InLevel() ? std::min(banked, Lives().hpMax) : banked));
}

void PurchaseLivesUIWin_UIView::Update()
{
    ui().m_PurchaseLivesCom.m_Text_LivesCount.SetText(ToText(Lives().hp));
    ui().m_PurchaseLivesCom.m_Text_TimeCount.SetText(TimeComponent::GetTimeStringInfiniteTime(Lives().timeRecover));
}

void PurchaseLivesUIWin_UIView::CloseUIS()
{
    UIManager &screens = GameEntry::UIManager();
    screens.CloseUI(UISortingOrder::DailyActivityUI_UIView);
    screens.CloseUI(UISortingOrder::DungeonUI_UIView);
    if(!InLevel())
        screens.CloseUI(UISortingOrder::DungeonPlayPopUI_UIView);
}

void PurchaseLivesUIWin_UIView::OnClickRefillBtn()
{
    UIController &uiController = GameEntry::UIController();
    Close();
    // Checked before any coins are spent: with full or unlimited lives there is nothing to buy.
    if(Lives().hp >= Lives().hpMax || Lives().IsInfiniteHP()) // lives may have recovered
        return uiController.ReturnToRetry();
    // The refill is passed to Spend as a callback, so the code below only updates displays. If
    // Spend returns false, the player is sent on to get coins and does not return to the retry
    // here.
    if(!GameEntry::DataManager().PlayerGameData.Spend(GameConfig::RefillHpGoldCost, "购买体力", [] { Lives().RefillHpToFull(); }))
    {
        uiController.NoGold(NoGoldFrom::Lives);
        return CloseUIS();
    }
    UIController::UpdateTimeUI();
    GameEntry::Event().Fire(GoldUpdateEventArg());
    uiController.ReturnToRetry();
}

// Takes the id by value, because the coroutine can outlast the list that the id came from.
static Task<> UseLife(std::int64_t helpId)
{
    const bool used = co_await GameEntry::Team().UseLife(helpId);
    if(!used)
        TipUI_UIView::Tip(GameEntry::LanguageData().GetLocalization(TextKey::ActionFailed));
    GameEntry::UIController().ReturnToRetry(); // also without a new life, because an ended level must never be left without a window
}

// Uses as many banked lives as are missing, the oldest first.
static void UseBankedLives()
{
    // A copy, so that sorting and shortening leave the team's own list as it is.
    std::vector<LifeInfo> bank = GameEntry::Team().LivesBankList;
    std::ranges::sort(bank, {}, &LifeInfo::HelpId);
    // With hpMax 5, hp 3 and 4 banked lives, 2 remain. The max with 0 matters if hp exceeds hpMax:
    // a negative number would become a huge size_t, and the whole bank would be used.
    bank.resize(std::min(bank.size(), std::size_t(std::max(0, Lives().hpMax - Lives().hp))));
    // Each life gets its own task, started without waiting for the previous one, and each task
    // calls ReturnToRetry at its end. An empty list starts no task, so that case has to make the
    // call itself.
    for(const LifeInfo &life : bank)
        GameEntry::Run(UseLife(life.HelpId));
    if(bank.empty()) // they may have been used up in the meantime
        GameEntry::UIController().ReturnToRetry();
}

void PurchaseLivesUIWin_UIView::OnClickFreeLivesBtn()
{
    Close();
    if(InLevel())
        return UseBankedLives();
    CloseUIS();
    GameEntry::UIController().OpenFreeLivesUI();
}

void PurchaseLivesUIWin_UIView::OnClickCancelBtn()
{
    Close();
    if(Lives().hp < 1)
        GameEntry::UIController().OnPurchaseLivesUIClosing();
    else
        GameEntry::UIController().ReturnToRetry();
}
