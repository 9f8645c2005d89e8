// The small windows of a running season: its start, its rules, and the premium pass.
#include "data/config/GameConfig.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassStartUI.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassTipUI.h"
#include "ui/GuiActivityBattlePass/UI_PurchaseBattlePassCom.h"
#include "ui/GuiActivityBattlePass/UI_PurchaseCom.h"
#include "ui/screens/activities/battle_pass/BattlePassSkin.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/UIController.h"

using namespace GuiActivityBattlePass;

// Announces a season. Before the pass is unlocked, its button names the level that unlocks it.
class BattlePassStartUI_UIView final : public ScreenOf<UI_BattlePassStartUI>
{
public:
    void OnOpen()
    {
        ui().m_ctrl_skin.Select(BattlePassSkin::Page());
        ui().m_load_Decoration_1.SetUrl(BattlePassSkin::Current().labelUrl);
        ui().m_locked.Select(!BattlePass().IsLevelUnlocked());
        // All three buttons only close the window, Go included; opening the next one is left to
        // other code.
        for(gui::Object *button : std::initializer_list<gui::Object *>{&ui().m_btn_Close, &ui().m_btn_Lock, &ui().m_btn_Go})
            button->OnClick([this] { Close(); });
        // Called on opening, so it does not depend on how or when the window is closed.
        BattlePass().PopStartWindow();
    }

private:
    // Texts in the player's language are set here and not in OnOpen, so that a change of language
    // can write them again.
    void OnLanguage() override
    {
        ui().m_txt_Title.SetText(BattlePassSkin::Name());
        UIController::PreViewBtnLanguage(ui().m_btn_Lock, ActivityType::BattlePass);
    }
};

class BattlePassTipUI_UIView final : public ScreenOf<UI_BattlePassTipUI>
{
public:
    void OnOpen() { ui().m_ctrl_skin.Select(BattlePassSkin::Page()); }

private:
    void OnLanguage() override
    {
        ui().m_Rules.m_TitleText.SetText(BattlePassSkin::Name());
        // The rules text has a place for the season's name, which is filled in here.
        GameUtils::SetLangFormat(ui().m_Rules.m_NoteText, BattlePassSkin::Name());
    }
};

// What both windows of the premium pass share: they describe it, and close when it is bought or an activity ends.
template <class UI> class PremiumWindow : public ScreenOf<UI>
{
protected:
    void OnEnable() override
    {
        // This event is how the window learns of a purchase: OnBuy only starts one and does not
        // close anything.
        GameEntry::Event().Subscribe<UpdateBattlePassUIEventArg>(*this, &BaseUIView::Close);
        // The handler does not look at which activity has ended, so the end of another one closes
        // the window too.
        GameEntry::Event().Subscribe<ActivityEndEventArg>(*this, &BaseUIView::Close);
    }
    // The order of the numbers matters to the translated text: first the lives with the premium
    // pass, then the usual maximum.
    static void DescribeLives(gui::Text &text) { GameUtils::SetLangFormat(text, BattlePass().VipHpMax(), GameConfig::HpMax); }
};

// Sells the premium pass. A failed or cancelled purchase leaves it open.
class PurchaseBattlePassCom_UIView final : public PremiumWindow<UI_PurchaseBattlePassCom>
{
public:
    void OnOpen()
    {
        // The product can be null. The window still opens then, with the buy button disabled and
        // no price on it.
        const InPurchaseConfig *product = ServerActivityBattlePass::GetVipProduct();
        ui().m_ctl_skin.Select(BattlePassSkin::Page());
        ui().m_btn_Close.OnClick([this] { Close(); });
        ui().m_btn_Buy.OnClick(OnBuy);
        ui().m_btn_Buy.SetEnabled(product && !BattlePass().HasBuyVip());
        ui().m_btn_Buy.SetTitle(product ? GameUtils::GetPriceFormat(*product) : "");
        // Sets the time at once, so the text is not left unset until the first UpdateBySecond.
        SetTimeInfo();
    }

private:
    void OnLanguage() override { DescribeLives(ui().m_txt_DescMid); }
    void UpdateBySecond() override { SetTimeInfo(); }
    void SetTimeInfo() { ui().m_txt_Time.SetText(TimeLeft(BattlePass().GetActivityEndTime())); }

    static void OnBuy()
    {
        const InPurchaseConfig *product = ServerActivityBattlePass::GetVipProduct();
        // Checked again at the tap, because the window may have been open for a while: the
        // activity may have ended or the pass been bought since OnOpen set up the button.
        if(product && BattlePass().ActivityCanShow() && !BattlePass().HasBuyVip())
            InAppPurchaseHelper::BuyGood(product->id, InAppPurchaseHelper::PayPosition::HomePopup);
    }
};

// Tells the owner of the premium pass what it gives.
class PurchaseCom_UIView final : public PremiumWindow<UI_PurchaseCom>
{
public:
    void OnOpen()
    {
        ui().m_c1.Select(BattlePassSkin::Page());
        ui().m_btn_Close.OnClick([this] { Close(); });
        ui().m_btn_Continue.OnClick([this] { Close(); });
    }

private:
    void OnLanguage() override { DescribeLives(ui().m_txt_DescMid); }
};

// The values given here are also what other code waits on: the guide, for example, goes on when
// the rules window or the purchase window has closed under its value.
static const Screen<BattlePassStartUI_UIView> startScreen(UISortingOrder::BattlePassStartUI_UIView);
static const Screen<BattlePassTipUI_UIView> rulesScreen(UISortingOrder::BattlePassTipUI_UIView);
static const Screen<PurchaseBattlePassCom_UIView> purchaseScreen(UISortingOrder::PurchaseBattlePassCom_UIView);
static const Screen<PurchaseCom_UIView> ownedScreen(UISortingOrder::PurchaseCom_UIView);
