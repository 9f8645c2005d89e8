/*
 * Shows the sales of three activities in one common gift panel. GiftWindow takes the sale from its
 * activity on opening, picks the look, fills the cards through ShowSale and then lets the derived
 * class add its own touches in OnSaleShown. A purchase comes back as the activity's event, after
 * which the rewards fly home. Until then, each update compares the sale on show with the current
 * one and closes the window if they differ.
 */
#include "activities/offers/ActivityBreakIce.h"
#include "activities/offers/ActivityFestival.h"
#include "activities/offers/ActivityLimitedGifts.h"
#include "engine/base/Log.h"
#include "engine/gui/EffectGuest.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiActivityBreakIceBundle/UI_BreakIceUI.h"
#include "ui/GuiActivityFestivalBundle/UI_ActivityFestivalUI.h"
#include "ui/GuiActivityLimitGift/UI_LimitGiftUI.h"
#include "ui/screens/activities/offers/OfferWindow.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TimeLeft.h"

using GuiActivityLimitGift::UI_GiftPanel;

// ---- the panel ----

// Binds a button to the product and returns that, or hides the button if there is nothing to sell.
static const InPurchaseConfig *BindBuyButton(gui::Button &button, const GiftSale::Gift *gift)
{
    // A missing gift and an id without a product are treated alike: the button is hidden and the
    // caller gets null.
    const InPurchaseConfig *product = gift ? Offers::FindProduct(gift->productId) : nullptr;
    button.SetVisible(product);
    if(!product)
        return nullptr;
    // A gift that can't be bought stays visible with a disabled button, unlike a missing product.
    button.SetEnabled(gift->canBuy);
    button.OnClick([id = product->id] { InAppPurchaseHelper::BuyGood(id, InAppPurchaseHelper::PayPosition::Else); });
    return product;
}

static void ShowDiscount(GuiGameStage::UI_NewPriceTagCom &tag, const GiftSale::Gift &gift)
{
    // A discount of 0 gets no tag, and neither does a gift that can no longer be bought.
    tag.SetVisible(gift.discount > 0 && gift.canBuy);
    tag.m_Text_Tag00.SetText(Format("{0}%", gift.discount));
}

// Pairs cards with gifts by position. With three cards and two gifts the third card is hidden;
// gifts beyond the last card would not be shown, so the caller has to pick a layout that is large
// enough.
template <class Card> static void ShowCards(std::initializer_list<Card *> cards, const std::vector<GiftSale::Gift> &gifts)
{
    for(std::size_t index = 0; index < cards.size(); ++index)
    {
        Card &card = *cards.begin()[index];
        const InPurchaseConfig *product = BindBuyButton(card.m_BuyBtn, index < gifts.size() ? &gifts[index] : nullptr);
        // Cards are shown again as well as hidden here, so an earlier state of the panel does not
        // matter.
        card.SetVisible(product);
        if(!product)
            continue;
        card.m_BuyBtn.SetTitle(GameUtils::GetPriceFormat(*product));
        const int coins = ShowRewardsBesidesCoins(card.m_GiftList, GiftOffer::GetRewardList(product->RewardSetID));
        card.m_GiftGoldText.SetText(ToText(coins));
        ShowCoins(card.m_Coins, coins);
        // The layout follows the number of rewards besides coins and stops at 6: four rewards
        // select 4, eight select 6.
        card.m_layout.Select(std::min(card.m_GiftList.Count(), 6));
        ShowDiscount(card.m_PriceTagCom, gifts[index]);
    }
}

// The number of products decides the layout, so every look can show every sale.
static void ShowSale(UI_GiftPanel &panel, const GiftSale &sale)
{
    // A sale with a buy-all product uses the three rows even for two gifts; the third row is then
    // hidden by ShowCards. Without buy-all, two gifts use the tall cards, and one or none the wide
    // card.
    const std::size_t count = sale.buyAll ? 3 : sale.gifts.size();
    panel.m_Gifts.Select(count < 2 ? "one" : count == 2 ? "two" : "three");
    if(count < 2)
        ShowCards({&panel.m_Wide1}, sale.gifts);
    else if(count == 2)
        ShowCards({&panel.m_Tall1, &panel.m_Tall2}, sale.gifts);
    else
        ShowCards({&panel.m_Row1, &panel.m_Row2, &panel.m_Row3}, sale.gifts);

    // Called even without a buy-all product, because that call is what hides the button.
    if(const InPurchaseConfig *product = BindBuyButton(panel.m_BuyAllBtn, sale.buyAll ? &*sale.buyAll : nullptr))
    {
        panel.m_BuyAllBtn.m_title1.SetText(GameUtils::GetPriceFormat(*product));
        ShowDiscount(panel.m_BuyAllBtn.m_PriceTagCom, *sale.buyAll);
    }
}

// ---- the windows ----

// Sells the gifts of one activity under a count-down. The activity grants a purchase and reports it with a BoughtEvent; the window then
// flies the rewards home and closes. It also closes when the sale that it shows is over.
template <class UI, class Offer, class BoughtEvent> class GiftWindow : public OfferWindow<UI>
{
public:
    void OnOpen()
    {
        // This copy is what the window shows and compares against later; it is not replaced while
        // the window is open.
        sale = GetOffer().GetSale();
        Panel().m_CloseBtn.OnClick([this] { this->Close(); });
        GameEntry::Event().Subscribe(*this, &GiftWindow::OnCloseGetReward);
        // A change in the player's data runs the same check as the clock, so a sale that has ended
        // closes the window without waiting for the next second.
        GameEntry::Event().Subscribe<UIInfoUpdatedEventArg>(*this, &GiftWindow::UpdateBySecond);
    }

protected:
    static Offer &GetOffer() { return GameEntry::DataManager().Get<Offer>(); }
    virtual UI_GiftPanel &Panel() const = 0;
    virtual void OnSaleShown(const GiftSale &shown) = 0;
    // The GiftIndex of a BoughtEvent is the product, except for the limited gifts.
    virtual int RewardSetOf(int giftIndex) const { return Offers::FindProduct(giftIndex)->RewardSetID; }

    // The skin number is appended to the position, so position "Gift" with skin 6 is reported as
    // giftskin "Gift6".
    static void TraceOpening(const std::string &position, int skin)
    {
        AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", position}, {"giftskin", position + ToText(skin)}});
    }

private:
    void OnShow() override
    {
        // Without a sale there is nothing to draw, and the code below dereferences it.
        if(!sale)
            return this->CloseNoAni();
        GetOffer().isWindowShowing = true;
        // If the layout has no page for this look, the error is logged and the current page stays,
        // so the gifts can still be sold.
        if(this->ui().m_LookType.HasPage(ToText(sale->look)))
            this->ui().m_LookType.Select(ToText(sale->look));
        else
            Log::Error("{0} has no look {1}", this->ui().Url(), sale->look);
        ShowSale(Panel(), *sale);
        OnSaleShown(*sale);
        UpdateBySecond();
    }
    // Allows for an empty sale, since the title may be asked for when there was nothing to show.
    void OnLanguage() override { Panel().m_TitleText.SetText(sale ? this->GetLang(sale->titleKey) : ""); }
    void OnCloseHandle() override { OnDisable(); }
    // Runs for closing as well as for disabling; clearing the flag twice does no harm. The
    // activity is looked up with Find and tested, so the flag is skipped if there is no such
    // activity.
    void OnDisable() override
    {
        if(Offer *offer = ActivityBase::Find<Offer>())
            offer->isWindowShowing = false;
    }

    // After the device has slept, the next sale may already have begun.
    void UpdateBySecond() override
    {
        // While the rewards fly home, the end of the sale must not close the window.
        if(this->IsAside())
            return;
        const std::optional<GiftSale> current = GetOffer().GetSale();
        // The end time serves as the identity of a sale. If the window shows one that ends at 1000
        // and the current one ends at 2000, a new sale has begun and the window closes instead of
        // selling the old one under a new time.
        if(!current || current->endTime != sale->endTime)
            return this->Close();
        Panel().m_TimeText.SetTitle(TimeLeft(sale->endTime));
    }

    void OnCloseGetReward(const BoughtEvent &bought) { CloseChestUI(bought.GiftIndex); }
    void CloseChestUI(int giftIndex)
    {
        // The flag is cleared before the reward animation begins, so the activity does not regard
        // the window as showing while it is aside.
        GetOffer().isWindowShowing = false;
        this->Run(this->StepAsideFor(FlyRewardsHome(GiftOffer::GetRewardList(RewardSetOf(giftIndex)))));
    }

    std::optional<GiftSale> sale;
};

class ActivityFestivalUI_UIView final
    : public GiftWindow<GuiActivityFestivalBundle::UI_ActivityFestivalUI, ActivityFestival, FestivalCloseGetRewardEventArg>
{
    UI_GiftPanel &Panel() const override { return ui().m_LimitGiftCom; }
    void OnSaleShown(const GiftSale &shown) override
    {
        GetOffer().SetPropUpTime();
        GetOffer().SetBuyEnd(false);
        TraceOpening(OfferName::FestivalGift, shown.look);
    }
};

class LimitGiftUI_UIView final : public GiftWindow<GuiActivityLimitGift::UI_LimitGiftUI, ActivityLimitedGifts, CloseGetRewardEventArg>
{
    UI_GiftPanel &Panel() const override { return ui().m_LimitGiftCom; }
    // Overrides the lookup by product id, which would fail here because the index counts the gifts
    // of the sale.
    int RewardSetOf(int giftIndex) const override { return GetOffer().GetRewardId(giftIndex); } // its position
    void OnSaleShown(const GiftSale &shown) override
    {
        GetOffer().SetPropUpTime();
        // The badge belongs to the buy-all product and goes away once that can't be bought.
        Panel().m_BestValue.SetVisible(shown.buyAll && shown.buyAll->canBuy);
        if(shown.look == 6)
            gui::PlayEffect(Panel().m_EffectLoader, "Limited6Effect");
        // Reports the id of the current limited gift as the skin, where the other two windows
        // report the look.
        TraceOpening(OfferName::LimitedGift, GetOffer().GetCurentLimitedGiftId());
    }
};

class BreakIceUI_UIView final
    : public GiftWindow<GuiActivityBreakIceBundle::UI_BreakIceUI, ActivityBreakIce, BreakIceCloseGetRewardEventArg>
{
    UI_GiftPanel &Panel() const override { return ui().m_breakIceCom; }
    void OnSaleShown(const GiftSale &shown) override
    {
        // Tints just the wide card, which ShowSale uses for a sale of a single gift.
        Panel().m_Wide1.m_Tint.Select("blue");
        TraceOpening(OfferName::BreakIce, shown.look);
    }
};

static const Screen<ActivityFestivalUI_UIView> festival(UISortingOrder::ActivityFestivalUI_UIView);
static const Screen<LimitGiftUI_UIView> limitedGifts(UISortingOrder::LimitGiftUI_UIView);
static const Screen<BreakIceUI_UIView> breakIce(UISortingOrder::BreakIceUI_UIView);
