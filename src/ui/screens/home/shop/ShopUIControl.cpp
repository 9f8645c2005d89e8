/*
 * Fills the product list of the shop and turns a tap on a row into a longer list, a rewarded video
 * or a purchase. The constructor only installs callbacks, so the list stays empty until InitShopUI
 * runs. Fill replaces the rows and starts the countdown for the offer in the first one; the list's
 * callbacks then read the rows by index. Taps go through Take, which chooses the action, while
 * UIInfoUpdatedEventArg either rebuilds the list or only repaints it.
 */
#include "ui/screens/home/shop/ShopUIControl.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/InPurchaseData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Scheduler.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "platform/ads/RewardedVideo.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/shop/ShopRows.h"

static constexpr const char *freeCoins = "看广告免费金币";
static constexpr double doubleTap = 0.5; // in seconds; a finger that taps on after "Show More" buys nothing

static DataManager &Data() { return GameEntry::DataManager(); }

ShopUIControl::ShopUIControl(GuiGameStage::UI_ShopUI &shop) : shopUI(shop)
{
    shop.m_List_ShopItem.SetKinds([this](int index) { return ShopRows::GetURL(rows[std::size_t(index)].ItemType); });
    shop.m_List_ShopItem.SetRenderer([this](int index, gui::Component &item) {
        const ShopListData &row = rows[std::size_t(index)];
        item.SetEnabled(IsOnSale(row));
        ShopRows::Render(item, row, [this, row] { Take(row); }); // sells what the row shows, even if the list has changed since
    });
    shop.m_TitleBG.OnClick([] {
        if(const std::string words = Data().GameConfigData.OnCountTap(); !words.empty())
            TipUI_UIView::Tip(words);
    });
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &ShopUIControl::OnUIInfoUpdated);
}

// ---- choosing the rows ----

void ShopUIControl::InitShopUI()
{
    Fill(false);
    shopUI->m_List_ShopItem.ScrollToRow(0);
}

// Row texts are rebuilt at the length now on screen: the list counts as long when its last row is
// not "Show More", and an empty list is rebuilt as the short one.
void ShopUIControl::OnShopLanguage() { Fill(!rows.empty() && rows.back().ItemType != ShopListType::ShowMore); }

// During a visit all rows keep their places, also those that are sold out: a second tap must never ask for another product than the first.
// What a purchase adds to the list comes with the next visit.
void ShopUIControl::OnUIInfoUpdated()
{
    if(shopUI && shopUI->Alpha() == 0) // another page of the home screen is open
        InitShopUI();
    else if(shopUI)
        shopUI->m_List_ShopItem.Refresh();
}

void ShopUIControl::ShowMoreShopUI()
{
    showMore = true;
    lastTapOnMore = Scheduler::Current().RealNow();
    Data().InPurchaseData.AddShopShowMoreCount();
    Fill(true);
    AnalysisHelper::TraceEventWithData("click_showmore");
}

void ShopUIControl::Fill(bool isLong)
{
    // The rows must be replaced before SetCount, because the callbacks index into them without a
    // range check.
    rows = GetShopList(isLong);
    shopUI->m_List_ShopItem.SetCount(int(rows.size()));
    specialBundleTimeCountDownCo = UpdateTimeCountDown();
}

Task<> ShopUIControl::UpdateTimeCountDown()
{
    if(rows.empty() || rows[0].ItemType != ShopListType::SpecialBundle)
        co_return;
    // Ends once the screen is gone. Without a component for row 0 this second is skipped and the
    // next one tries again.
    for(; shopUI; co_await Seconds(1))
        if(gui::Component *item = shopUI->m_List_ShopItem.RowAt(0))
            ShopRows::ShowTimeLeft(*item, rows[0].specialBundleData);
}

// ---- buying ----

void ShopUIControl::Take(const ShopListData &row)
{
    // Each swallowed tap moves the mark. After "Show More" at 10.0, a tap at 10.3 is dropped, and
    // so is one at 10.7, only 0.4 after the last; one at 11.3 counts. The initial -1 lets a tap at
    // time 0 through.
    if(const double now = Scheduler::Current().RealNow(); now - lastTapOnMore < doubleTap)
        lastTapOnMore = now;
    else if(row.ItemType == ShopListType::ShowMore)
        ShowMoreShopUI();
    else if(row.ItemType == ShopListType::WatchGold)
        OnClickWatchADFreeGold();
    else
        Buy(row);
}

void ShopUIControl::Buy(const ShopListData &row) const
{
    using enum InAppPurchaseHelper::PayPosition;
    const bool special = row.ItemType == ShopListType::SpecialBundle;
    // The position combines two facts: a special bundle bought after "Show More" is reported as
    // InternalPurchasePopShowMore, any other product before it as InternalPurchaseFull.
    InAppPurchaseHelper::BuyGood(row.InpurID, showMore ? (special ? InternalPurchasePopShowMore : InternalPurchaseShowMore)
                                                       : (special ? InternalPurchasePopFull : InternalPurchaseFull));
}

static void GiveFreeGold()
{
    // Uses nothing of the control, so it does not depend on the shop still being open when the
    // video ends. The event comes last, so that its listeners read the new totals.
    RewardSetInfo coins;
    coins.GoldCnt = Data().RewardAdConfigData.ShopCoinCnt();
    Data().RewardAdInfo.WatchRewardAd(RewardADType::ShopCoin);
    Data().AddProp(coins, freeCoins);
    GameEntry::UIController().ShopUIBuyOver(coins);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

void ShopUIControl::OnClickWatchADFreeGold()
{
    PlayRewardedVideo({.placement = freeCoins, .traceRequest = false, .grantIfShowFails = true}, GiveFreeGold);
}
