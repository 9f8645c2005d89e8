/*
 * Builds the list of the shop, draws its rows and starts purchases. Fill is the one place that
 * decides which rows exist: it combines the product tables with what the player has bought, and
 * the list's callbacks then look up `rows` by index. InitShopUI begins with the short list,
 * ShowMoreShopUI switches to the long one, and UIInfoUpdatedEventArg rebuilds whichever is current
 * while the shop is shown. A tap on a product ends in Buy, one on the free coins in a video whose
 * reward fires that same event.
 */
#include "ui/screens/shop/ShopUIControl.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/InPurchaseData.h"
#include "data/PlayerGameData.h"
#include "data/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "data/tables/ShopRevealInfo.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/GameUtils.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "platform/AdHelper.h"
#include "platform/AdManager.h"
#include "platform/AnalysisHelper.h"
#include "platform/InAppPurchaseHelper.h"
#include "platform/InAppPurchaseInfo.h"
#include "ui/GuiGameStage/UI_ShopItem.h"
#include "ui/GuiGameStage/UI_ShopItemBundle.h"
#include "ui/GuiGameStage/UI_ShopItemSpecialBundle.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/GuiGameStage/UI_ShowMoreItem.h"
#include "ui/screens/GuiExtension.h"
#include "ui/screens/RewardCell.h"
#include "ui/screens/UIController.h"
#include "ui/screens/level/TipUI_UIView.h"
#include <algorithm>

static constexpr int onceOnly = 13, itsSuccessor = 27; // rows of InPurchaseConfig: who has bought the first sees the second
static constexpr const char *freeCoins = "看广告免费金币";

static DataManager &Data() { return GameEntry::DataManager(); }

// Numbers are the same in all languages.
static std::string GetLang(const std::string &key)
{
    // An empty key is returned as it is, so a product without a tag causes no lookup.
    return key.empty() || ToInteger(key) ? key : GameEntry::LanguageData().GetLocalization(key);
}

ShopUIControl::ShopUIControl(GuiGameStage::UI_ShopUI &shopUI) : shopUI(shopUI), shown(shopUI)
{
    // The class chosen here must match the cast in ShopItemRenderer for the same row type. Normal
    // and WatchGold rows share UI_ShopItem through the default.
    shopUI.m_List_ShopItem.SetKinds([this](int index) -> std::string {
        switch(rows[std::size_t(index)].ItemType)
        {
        case ShopListType::SpecialBundle:
            return GuiGameStage::UI_ShopItemSpecialBundle::URL;
        case ShopListType::Bundle:
            return GuiGameStage::UI_ShopItemBundle::URL;
        case ShopListType::ShowMore:
            return GuiGameStage::UI_ShowMoreItem::URL;
        default:
            return GuiGameStage::UI_ShopItem::URL;
        }
    });
    shopUI.m_List_ShopItem.SetRenderer([this](int index, gui::Component &item) { ShopItemRenderer(index, item); });
    shopUI.m_TitleBG.OnClick([] {
        if(const std::string words = Data().GameConfigData.OnCountTap(); !words.empty())
            TipUI_UIView::Tip(words);
    });
    GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &ShopUIControl::OnUIInfoUpdated);
}

// ---- which rows there are ----

void ShopUIControl::InitShopUI()
{
    // Must come before Fill, which reads it to choose the list.
    showMore = false;
    Fill();
    shopUI.m_List_ShopItem.ScrollToRow(0);
}

// A hidden shop is not rebuilt, so it keeps its old rows until InitShopUI or a later update fills
// it.
void ShopUIControl::OnUIInfoUpdated()
{
    if(shown)
        Fill();
}

void ShopUIControl::ShowMoreShopUI()
{
    // Stays set through later updates, until InitShopUI brings back the short list.
    showMore = true;
    Data().InPurchaseData.AddShopShowMoreCount();
    AnalysisHelper::TraceEventWithData("click_showmore");
    Fill();
}

// The order of the pushes is the order on the screen: special offer, bundles, free coins, single
// products, and last the button for more. The special offer has to stay first, as CountDown looks
// for it in row 0.
void ShopUIControl::Fill()
{
    const auto &products = *GameEntry::ConfigManager().inPurchaseConfigDic;
    const InPurchaseData &bought = Data().InPurchaseData;
    rows.clear();
    specialBundle = Data().activities->GetShopOffer();
    // ShopItemSpecialBundleRenderer uses this product without a check, so the row may exist only
    // if the product is found.
    if(products.Find(specialBundle.purchaseId))
        rows.push_back({ShopListType::SpecialBundle, specialBundle.purchaseId});

    std::vector<int> ids;
    // Without a shelf for the player's shop level `ids` stays empty, and only the rows that do not
    // depend on it appear.
    if(const ShopRevealInfo *shelf = GameEntry::ConfigManager().shopRevealInfoDic->Find(bought.ShopLevel))
        ids = showMore ? shelf->showMoreIds : shelf->revealIds;
    // Ids that the product table does not know count as no type at all and are skipped.
    const auto isOf = [&](int id, InPurchaseType type) { return products.Find(id) && products.Find(id)->type == int(type); };
    // The successor takes the same place in the list: once 13 can no longer be shown, its row
    // carries 27 instead.
    for(const int id : ids)
        if(isOf(id, InPurchaseType::shopBundle))
            rows.push_back({ShopListType::Bundle, id == onceOnly && !bought.CanShowLimitGood(id) ? itsSuccessor : id});
    if(showMore && Data().RewardAdInfo.RewardAdCanShow(RewardADType::ShopCoin))
        rows.push_back({ShopListType::WatchGold});
    // Single products disappear when their limit is reached, and those whose reward set removes
    // ads also disappear for a player who already has that.
    for(const int id : ids)
        if(isOf(id, InPurchaseType::shop) && bought.CanShowLimitGood(id) &&
           !(Data().PlayerGameData.NoAd && DataManager::HasNoAdReward(products.Find(id)->RewardSetID)))
            rows.push_back({ShopListType::Normal, id});
    if(!showMore)
        rows.push_back({ShopListType::ShowMore});

    // The list's callbacks read `rows`, so the count is set only when they are complete.
    shopUI.m_List_ShopItem.SetCount(int(rows.size()));
    // Started anew with each filling, since the offer and its end time may have changed.
    countDown = CountDown();
}

// ---- what they look like ----

static void OnBuy(gui::Button &item, gui::Button &button, const std::function<void()> &buy)
{
    item.OnClick(buy);
    // The button lies on the item, which buys on a click too. Stopping the touch keeps one tap
    // from buying twice.
    button.Clicked().Set([buy](gui::Touch &touch) {
        touch.Stop();
        buy();
    });
}

void ShopUIControl::ShopItemRenderer(int index, gui::Component &item)
{
    const ShopListData &row = rows[std::size_t(index)];
    switch(row.ItemType)
    {
    case ShopListType::SpecialBundle:
        return ShopItemSpecialBundleRenderer(static_cast<GuiGameStage::UI_ShopItemSpecialBundle &>(item));
    case ShopListType::Bundle:
        return ShopItemBundleRenderer(static_cast<GuiGameStage::UI_ShopItemBundle &>(item), row.InpurID);
    case ShopListType::Normal:
        return ShopNormalItemBundleRenderer(static_cast<GuiGameStage::UI_ShopItem &>(item), row.InpurID);
    case ShopListType::WatchGold:
        return ShopWatchGoldRenderer(static_cast<GuiGameStage::UI_ShopItem &>(item));
    case ShopListType::ShowMore:
        static_cast<GuiGameStage::UI_ShowMoreItem &>(item).m_Btn_Purchase.OnClick([this] { ShowMoreShopUI(); });
    }
}

// A product without a reward set yields no rewards, so its row still shows a name and price.
static RewardCounts RewardsOf(const InPurchaseConfig &product)
{
    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(product.RewardSetID);
    return set ? GetRewardTypeCnt(*set) : RewardCounts();
}

// The special bundle has two upper cells for these two types, filled one after the other, so a
// third type here needs a third cell.
static bool IsLarge(RewardType type) { return type == RewardType::GoldCnt || type == RewardType::InfiniteHpTime; }

// Coins and endless lives above, the others in a row below.
void ShopUIControl::ShopItemSpecialBundleRenderer(GuiGameStage::UI_ShopItemSpecialBundle &item)
{
    const InPurchaseConfig &product = *GameEntry::ConfigManager().inPurchaseConfigDic->Find(specialBundle.purchaseId);
    GuiGameStage::UI_RewardItemCom *const up[] = {&item.m_com_Up1, &item.m_com_Up2};
    GuiGameStage::UI_RewardItemCom *const down[] = {&item.m_com_Bottom1, &item.m_com_Bottom2, &item.m_com_Bottom3,
                                                    &item.m_com_Bottom4, &item.m_com_Bottom5, &item.m_com_Bottom6};
    std::size_t large = 0, small = 0;
    for(const auto &[type, count] : RewardsOf(product))
        if(IsLarge(type))
            ShowReward(*up[large++], type, count, "SpecialUp");
        else if(small < std::size(down))
            ShowReward(*down[small++], type, count, "Special");
    // The counts pick the layout: coins and three props give page 1 above and page 3 below. Small
    // rewards after the sixth get no cell.
    item.m_ctrl_UpCnt.Select(int(large));
    item.m_ctrl_DownCnt.Select(int(small));
    item.m_Text_BundleName.SetText(specialBundle.title);
    item.m_PurchaseBtn.SetTitle(GuiExtension::GetPriceFormat(product));
    OnBuy(item, item.m_PurchaseBtn, [this, id = product.id] { Buy({ShopListType::SpecialBundle, id}); });
}

// Now and then, for as long as the row lives.
static void PlayRandomLight(GuiGameStage::UI_ShopItemBundle &item)
{
    static Random random;
    gui::Transition *const lights[] = {&item.m_Ef_Light00, &item.m_Ef_Light01, &item.m_Ef_Light02, &item.m_Ef_Light03};
    // A row can be drawn again while a light is still running, so everything is stopped and hidden
    // before the next one is chosen.
    for(gui::Transition *light : lights)
        light->Stop();
    for(gui::Image *light : {&item.m_light01, &item.m_light02, &item.m_light03})
        light->SetVisible(false);
    gui::Transition::Options later;
    later.delay = 3;
    // The end of a transition calls this function again, which keeps the lights going without a
    // loop or a task.
    lights[random.Range(0, int(std::size(lights)))]->Play(later, [&item] { PlayRandomLight(item); });
}

void ShopUIControl::ShopItemBundleRenderer(GuiGameStage::UI_ShopItemBundle &item, int id)
{
    const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(id);
    // Can happen for the successor of the limited bundle, whose id Fill puts in without looking it
    // up.
    if(!product)
        return;
    GuiGameStage::UI_RewardItemCom *const left[] = {&item.m_com_Left1, &item.m_com_Left2, &item.m_com_Left3,
                                                    &item.m_com_Left4, &item.m_com_Left5, &item.m_com_Left6};
    std::size_t small = 0;
    // Items are drawn again with other products, so both are reset first. Otherwise a bundle
    // without coins or endless lives would keep those of the one before.
    item.m_ctrl_HasInfiHp.Select("no");
    item.m_txt_CoinItem.SetText("");
    // Coins become a plain number, endless lives go to the right cell, and up to six other rewards
    // fill the left cells in order.
    for(const auto &[type, count] : RewardsOf(*product))
        if(type == RewardType::GoldCnt)
            item.m_txt_CoinItem.SetText(ToText(count));
        else if(type == RewardType::InfiniteHpTime)
        {
            item.m_ctrl_HasInfiHp.Select("yes");
            ShowReward(item.m_com_Right, type, count, "BundleUp");
        }
        else if(small < std::size(left))
            ShowReward(*left[small++], type, count, "Bundle");
    item.m_ctrl_LeftComCnt.Select(int(small));

    item.m_Text_BundleName.SetText(GetLang(product->dsc));
    item.m_ImgLoader_Coins.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, product->icon));
    item.m_PurchaseBtn.m_Video.Select("no");
    item.m_PurchaseBtn.SetTitle(GuiExtension::GetPriceFormat(*product));
    item.m_TagCom.SetVisible(!product->tag.empty());
    item.m_TagCom.m_Text_Tag.SetText(GetLang(product->tag));
    OnBuy(item, item.m_PurchaseBtn, [this, id] { Buy({ShopListType::Bundle, id}); });
    PlayRandomLight(item);
}

void ShopUIControl::ShopNormalItemBundleRenderer(GuiGameStage::UI_ShopItem &item, int id)
{
    const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(id);
    if(!product)
        return;
    item.m_Text_Num.SetText(GetLang(product->dsc));
    item.SetIcon(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, product->icon));
    // Has to be set, because the row for free coins uses the same class with "yes".
    item.m_Btn_Purchase.m_Video.Select("no");
    item.m_Btn_Purchase.SetTitle(GuiExtension::GetPriceFormat(*product));
    OnBuy(item, item.m_Btn_Purchase, [this, id] { Buy({ShopListType::Normal, id}); });
}

void ShopUIControl::ShopWatchGoldRenderer(GuiGameStage::UI_ShopItem &item)
{
    item.m_Text_Num.SetText(ToText(Data().RewardAdConfigData.ShopCoinCnt()));
    item.SetIcon(GameUtils::GetItemUrl(ResBundleEnum::GuiGameStage, "图标1"));
    item.m_Btn_Purchase.m_Video.Select("yes");
    item.m_Btn_Purchase.SetTitle(GetLang("FREE"));
    // A static function, so the row's click needs no `this`.
    OnBuy(item, item.m_Btn_Purchase, OnClickWatchADFreeGold);
}

Task<> ShopUIControl::CountDown()
{
    // An offer without an end time, or a list without an offer, needs no clock.
    if(rows.empty() || rows[0].ItemType != ShopListType::SpecialBundle || !specialBundle.endTime)
        co_return;
    for(; shown; co_await Seconds(1))
    {
        // Held at 0 once the offer is over: with an end of 5000 and a time of 5003 the difference
        // of -3 becomes 0. The row itself stays until the next Fill.
        const std::int64_t left = std::max<std::int64_t>(specialBundle.endTime - TimeComponent::Ts(), 0);
        // The list may have no item for row 0 at the moment, so it is looked up anew each second
        // and skipped if null.
        if(auto *item = static_cast<GuiGameStage::UI_ShopItemSpecialBundle *>(shopUI.m_List_ShopItem.RowAt(0)))
            item->m_Time_Txt.SetText(TimeComponent::GetTimeStringLimitTime(double(left)));
    }
}

// ---- what the player takes ----

void ShopUIControl::Buy(const ShopListData &row) const
{
    using enum InAppPurchaseHelper::PayPosition;
    const bool special = row.ItemType == ShopListType::SpecialBundle;
    // The position reported with the purchase combines two facts: whether the long list was open
    // at the tap, and whether the row was the special offer. A bundle in the short list gives
    // InternalPurchaseFull.
    InAppPurchaseHelper::BuyGood(row.InpurID, showMore ? (special ? InternalPurchasePopShowMore : InternalPurchaseShowMore)
                                                       : (special ? InternalPurchasePopFull : InternalPurchaseFull));
}

static void GiveFreeGold()
{
    RewardSetInfo coins;
    coins.GoldCnt = Data().RewardAdConfigData.ShopCoinCnt();
    // Recorded before the event below, because that makes a visible shop run Fill, which asks
    // whether the row for free coins can still be shown.
    Data().RewardAdInfo.WatchRewardAd(RewardADType::ShopCoin);
    Data().AddProp(coins, freeCoins);
    // Takes the same set that was added, so the amount shown cannot differ from the amount given.
    GameEntry::UIController().ShopUIBuyOver(coins);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

void ShopUIControl::OnClickWatchADFreeGold()
{
    // The reward is a free function that uses no member of the shop, so it does not depend on this
    // object when the video ends.
    if(AdHelper::CanPlayRewardAD(freeCoins))
        AdManager::ShowRewardedAd(GiveFreeGold, freeCoins);
    else
        TipUI_UIView::Tip(GetLang("广告正在加载提示"));
}
