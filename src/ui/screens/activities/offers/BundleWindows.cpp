/*
 * Sells three offers for real money: the new-player bundle, the "no ads" bundle and the surprise
 * offer. Each window finds its product, fills in rewards and price, and passes the product's id to
 * InAppPurchaseHelper when the buy button is clicked. The first two learn of a purchase through
 * BuyOver, the surprise window through a purchase event. A check every second closes a window
 * whose offer has ended.
 */
#include "activities/offers/ActivityNewPlayerBundle.h"
#include "activities/offers/ActivityNoAd.h"
#include "activities/offers/ActivitySurprise.h"
#include "data/player/GameConfigData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiActivityNewPlayerBundle/UI_NewPlayerBundleUIWin.h"
#include "ui/GuiActivityNoAd/UI_NoAdBundleUIWin.h"
#include "ui/GuiActivitySurpriseBundle/UI_ActivitySurpriseUIWin.h"
#include "ui/screens/activities/offers/OfferWindow.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/shop/SellingWindow.h"

using PayPosition = InAppPurchaseHelper::PayPosition;

// Sells the new-player bundle until its time is up.
class NewPlayerBundleUIWin_UIView final : public OfferWindow<GuiActivityNewPlayerBundle::UI_NewPlayerBundleUIWin>, public SellingWindow
{
public:
    // The rewards fly home while the window is aside; IsAside then keeps UpdateBySecond from
    // closing it.
    void BuyOver(const RewardSetInfo &reward) override { Run(StepAsideFor(FlyRewardsHome(GetRewardTypeCnt(reward)))); }

private:
    static ActivityNewPlayerBundle &Bundle() { return GameEntry::DataManager().Get<ActivityNewPlayerBundle>(); }

    void OnShow() override
    {
        // The offer can have ended before the window is shown. Leaving here also avoids reading
        // the bundle's product, which is dereferenced below without a check.
        if(!Bundle().ActivityCanShow())
            return CloseNoAni();
        Bundle().PopWindow();
        InitUI(*Bundle().GetCurNewPlayerBundleInfo());
        UpdateBySecond();
    }

    void InitUI(const InPurchaseConfig &product)
    {
        using enum RewardType;
        // Sets the order of the rewards in the list, whatever their order in the reward set.
        static constexpr RewardType order[] = {GoldCnt, TipCnt, RevertCnt, RefreshCnt, AddOneTile, InfiniteHpTime};
        auto &window = ui().m_NewPlayerBundleCom;
        const RewardCounts rewards = InOrder(GiftOffer::GetRewardList(product.RewardSetID), order);
        // The list receives the rewards other than coins, and the returned number of coins goes
        // into a label of its own.
        window.m_ItemGold.SetText(ToText(ShowRewardsBesidesCoins(window.m_Items, rewards)));
        window.m_Tex_Tag.m_Text_Tag00.SetText(Format("{0}%", GameEntry::DataManager().GameConfigData.NewPlayerBundlePriceOff));
        window.m_Btn_Buy.SetTitle(GameUtils::GetPriceFormat(product));
        // The id is copied into the handler, so the click does not depend on the product reference
        // that was passed in.
        window.m_Btn_Buy.OnClick([id = product.id] { InAppPurchaseHelper::BuyGood(id, PayPosition::HomePopup); });
        window.m_Btn_Close.OnClick([this] { Close(); });
    }

    void UpdateBySecond() override
    {
        ui().m_NewPlayerBundleCom.m_Text_TimeLimit.SetTitle(TimeLeft(Bundle().ActivityEndTime));
        // The purchase itself may end the offer. While the window is aside its time still runs,
        // but it must not close in the middle of the reward animation.
        if(!IsAside() && !Bundle().ActivityCanShow())
            Close();
    }
};

// Sells "no ads" together with coins.
class NoAdBundleUIWin_UIView final : public ScreenOf<GuiActivityNoAd::UI_NoAdBundleUIWin>, public SellingWindow
{
public:
    void OnOpen()
    {
        ui().m_NoAdBundleCom.m_n14.OnClick([this] { Close(); });
        // The price, the coins and the buy handler are set up just when a product is configured.
        if(const InPurchaseConfig *product = ActivityNoAdBundle::GetInPurchaseConfig())
            InitUI(*product);
        AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "去广告礼包"}});
    }
    // The reward set is not needed here: no reward animation is started from this window.
    void BuyOver(const RewardSetInfo &) override { Close(); }

private:
    void InitUI(const InPurchaseConfig &product)
    {
        auto &window = ui().m_NoAdBundleCom;
        window.m_Text_GoldCnt.SetText(ToText(DataManager::GetGoldCntByRewardSetId(product.RewardSetID)));
        window.m_Btn_Buy.m_Text_NowPrice.SetText(GameUtils::GetPriceFormat(product));
        window.m_Btn_Buy.OnClick([id = product.id] { InAppPurchaseHelper::BuyGood(id, PayPosition::HomePopup); });
    }

    void UpdateBySecond() override
    {
        if(!GameEntry::DataManager().Get<ActivityNoAdBundle>().ActivityAvailable()) // the offer has ended, or "no ads" was restored
            Close();
    }
};

// Offers a product whose purchase was abandoned, with its surprise reward set. After the purchase, the shop's animation closes it.
class ActivitySurpriseUIWin_View final : public OfferWindow<GuiActivitySurpriseBundle::UI_ActivitySurpriseUIWin>
{
public:
    void OnOpen()
    {
        // Copied once, so that showing, buying and comparing purchases all refer to the same
        // product even if the activity moves on to another.
        inPurchaseConfigId = Surprise().inPurchaseConfigId;
        ui().m_mainCom.m_Close_Btn.OnClick([this] { Close(); });
        ui().m_mainCom.m_Buy_Btn.OnClick([this] { Buy(); });
        GameEntry::Event().Subscribe(*this, &ActivitySurpriseUIWin_View::OnAttemptPurchase);
    }

private:
    static ActivitySurprise &Surprise() { return GameEntry::DataManager().Get<ActivitySurprise>(); }

    // The product is looked up again at each showing. If it is not found, the window goes without
    // an animation, and neither SetProp nor the analytics event is reached.
    void OnShow() override
    {
        const InPurchaseConfig *product = Offers::FindProduct(inPurchaseConfigId);
        if(!product)
            return CloseNoAni();
        Surprise().SetProp(true);
        InitUI(*product);
        AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", "内购失败弹出"}});
    }

    void InitUI(const InPurchaseConfig &product)
    {
        auto &window = ui().m_mainCom;
        // Two reward sets of one product are compared: RewardSetID gives the ordinary coins and
        // SurRewardSetID what is sold here. With 1000 and 1500 coins, the window shows 1000 as the
        // original amount and 1500 as the offer.
        const int ordinaryCoins = DataManager::GetGoldCntByRewardSetId(product.RewardSetID);
        window.m_OriginalPrice.SetText(ToText(ordinaryCoins));
        ShowCoins(window.m_OriginalCoins, ordinaryCoins);
        const RewardCounts rewards = InOrder(GiftOffer::GetRewardList(product.SurRewardSetID), bundleOrder);
        const int coins = ShowRewardsBesidesCoins(window.m_Lis, rewards);
        window.m_Price.SetText(ToText(coins));
        ShowCoins(window.m_Coins, coins);
        // Chosen after the list has been filled, since its count tells whether there is anything
        // besides coins.
        window.m_RewardType.Select(window.m_Lis.Count() > 0 ? "bundle" : "coins");
        window.m_Buy_Btn.SetTitle(GameUtils::GetPriceFormat(product));
    }

    void UpdateBySecond() override
    {
        if(Surprise().HasLapsed())
            Close();
    }

    void Buy()
    {
        // Tested at the click as well as every second, because the offer can lapse between two
        // updates. If OnGameFailed returns false, the window closes and no purchase is started.
        if(Surprise().HasLapsed() || !Surprise().OnGameFailed()) // the player would get the ordinary reward
            return Close();
        // Marks the attempt before the store is called, so the mark is in place by the time a
        // result arrives.
        Surprise().SetTryBuy();
        InAppPurchaseHelper::BuyGood(inPurchaseConfigId, PayPosition::SurpriseGiftBag);
    }

    // Status 1 for this product hides the window without closing it, since the shop's animation
    // still has to do that. The same status for another product closes it, and with other statuses
    // it stays as it is.
    void OnAttemptPurchase(const PurchaseEventArg &purchase)
    {
        if(purchase.statusCode == 1 && purchase.InPurchaseConfigID == inPurchaseConfigId)
            SetVisible(false);
        else if(purchase.statusCode == 1)
            Close();
    }

    int inPurchaseConfigId = 0;
};

static const Screen<NewPlayerBundleUIWin_UIView> newPlayerBundle(UISortingOrder::NewPlayerBundleUIWin_UIView);
static const Screen<NoAdBundleUIWin_UIView> noAdBundle(UISortingOrder::NoAdBundleUIWin_UIView);
static const Screen<ActivitySurpriseUIWin_View> surprise(UISortingOrder::ActivitySurpriseUIWin_View);
