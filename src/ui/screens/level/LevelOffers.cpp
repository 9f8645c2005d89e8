/*
 * Gathers the products on sale beside a lost level, draws them as swipeable cards with page dots,
 * and keeps their countdowns current. The first Show that finds offers fixes the set and order of
 * the cards; later calls only refresh those cards or mark them as over. OnPurchase merely records
 * what was bought, so its effect on the cards appears with the next Show. CountDown reports an
 * expired offer by returning false, and the Show that follows turns that card off.
 */
#include "ui/screens/level/LevelOffers.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/ResidentGift.h"
#include "data/player/RewardGetData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Text.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "game/flow/GoodModels.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/InAppPurchaseInfo.h"
#include "ui/GuiGameStage/UI_BundleItemInfo.h"
#include "ui/GuiGameStage/UI_LevelFailedBox.h"
#include "ui/GuiGameStage/UI_LevelOverBox.h"
#include "ui/GuiGameStage/UI_SelectBtn.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include <algorithm>

static RewardCounts Contents(const InPurchaseConfig *product)
{
    return product ? InOrder(RewardGetData::GetRewards(product->RewardSetID), bundleOrder) : RewardCounts();
}

// Fills one card from its offer. The product may be null, in which case the buy button is hidden
// and the reward list is empty; an offer that is over keeps its contents but loses its clock and
// its enabled button.
static void ShowCard(GuiGameStage::UI_LevelFailedBox &card, const LevelOffer &offer, bool isOver)
{
    const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(offer.purchaseId);
    card.m_BoxType.Select(int(offer.kind));
    if(offer.kind == FailedBoxType::Pig)
        card.m_Pig.SetTexture(GameEntry::GoodModels().GetPicture("piggy_bank"));
    else if(offer.kind == FailedBoxType::Time)
        card.m_Gift.SetTexture(GameEntry::GoodModels().GetPicture("gift"));
    card.m_Title.SetText(offer.title);
    card.m_n5.SetText(Format("{0}%", offer.discount));
    card.m_GoldPicCntCom.m_PigTxt.SetText(ToText(offer.coins));
    card.m_Time.SetVisible(offer.endTime > 0 && !isOver);
    card.m_Buy_Btn.SetVisible(product); // there may be no limited gift for this place
    card.m_Buy_Btn.SetTitle(product ? GameUtils::GetPriceFormat(*product) : "");
    // The id is copied into the handler, so a tap buys the product that was drawn on this card.
    card.m_Buy_Btn.OnClick(
        [id = offer.purchaseId] { InAppPurchaseHelper::BuyGood(id, InAppPurchaseHelper::PayPosition::FailedSettlement); });
    card.m_Buy_Btn.SetEnabled(!isOver);

    const RewardCounts rewards = Contents(product);
    // The pitch is the distance from one item to the next, normally 118 + 18 = 136. In a list 400
    // wide, four rewards get a pitch of 100, hence a gap of -18 and a scale of 100 / 118 = 0.85,
    // which makes them fit exactly. The max avoids dividing by zero when there are no rewards.
    const float width = 118, pitch = std::min(width + 18, card.m_Items.Width() / float(std::max<std::size_t>(1, rewards.size())));
    card.m_Items.SetGap({pitch - width, 0});
    card.m_Items.Show<GuiGameStage::UI_BundleItemInfo>(int(rewards.size()), [&](int index, GuiGameStage::UI_BundleItemInfo &item) {
        item.SetScale(std::min(1.f, pitch / width)); // many become smaller
        const auto &[type, amount] = rewards[std::size_t(index)];
        item.m_Loader_Item.SetUrl(GuiExtension::GetRewardItemUrl(type));
        item.m_Text_Num.SetText(RewardAmountText(type, amount));
    });
    // The renderer refers to locals of this function, so it is removed before they go out of
    // scope.
    card.m_Items.SetRenderer({});
}

// The analytics count each card when it is filled, and again whenever it comes to the front.
void LevelOffers::TraceOpening(int index) const
{
    if(index < 0 || index >= std::ssize(cards) || cards[std::size_t(index)].isOver) // the page follows a list that is being filled
        return;
    const FailedBoxType kind = cards[std::size_t(index)].offer.kind;
    if(kind == FailedBoxType::Pig || kind == FailedBoxType::NewPlayer)
        AnalysisHelper::TraceEventWithData("open_inpur",
                                           {{"open_position", kind == FailedBoxType::Pig ? "失败结算小猪" : "失败结算新手礼包"}});
}

// In display order.
static std::vector<LevelOffer> GetLevelOffers()
{
    std::vector<LevelOffer> offers;
    for(const Seller *seller : ActivityBase::FindAll<Seller>())
        if(std::optional<LevelOffer> offer = seller->GetLevelOffer())
            offers.push_back(std::move(*offer));
    // Sorted by the numeric order of the kinds; offers of the same kind stay in the order in which
    // their sellers were found.
    std::ranges::stable_sort(offers, {}, &LevelOffer::kind);
    return offers;
}

// Products that the personal offer must not repeat.
static std::vector<int> GetOfferedPurchases()
{
    std::vector<int> all;
    for(const Seller *seller : ActivityBase::FindAll<Seller>())
        std::ranges::copy(seller->GetOfferedPurchases(), std::back_inserter(all));
    return all;
}

// Rebuilds the current offers and reconciles the cards with them, so it can be called again after
// a purchase or an expiry. It also returns false when there are no cards at all, because all_of
// holds for an empty list.
bool LevelOffers::Show(GuiGameStage::UI_LevelOverBox &box, Random &random)
{
    const auto &products = GameEntry::ConfigManager().inPurchaseConfigDic;
    std::vector<LevelOffer> offers = GetLevelOffers();
    if(const ResidentGift gift = ResidentGift::Get(random, GetOfferedPurchases()); gift.purchaseId)
        if(const InPurchaseConfig *product = products->Find(gift.purchaseId))
            offers.push_back({.kind = FailedBoxType::Resident,
                              .title = GameEntry::LanguageData().GetLocalization("常驻礼包标题"),
                              .purchaseId = gift.purchaseId,
                              .discount = product->discount < 1 ? 60 : product->discount,
                              .endTime = gift.endTime});
    // An end time of 0 means no limit. A limited gift may stay without a known product, as its
    // card then just hides the buy button, but it goes once a gift was bought; other kinds need a
    // product in the configuration.
    std::erase_if(offers, [&](const LevelOffer &offer) {
        const bool isOver = offer.endTime && offer.endTime < TimeComponent::Ts();
        return isOver || (offer.kind == FailedBoxType::Time ? hasBoughtGift : !products->Find(offer.purchaseId));
    });

    // Filled only while empty: a card whose offer has disappeared stays in place as over instead
    // of being removed, which keeps the indices of the others stable.
    if(cards.empty())
        for(const LevelOffer &offer : offers)
            cards.push_back({offer});
    for(Card &card : cards)
    {
        // A card normally finds its offer again by kind and product. If a seller now offers a
        // different product of the same kind, there is no match and the card becomes over rather
        // than changing what it sells.
        const auto now = std::ranges::find_if(offers, [&](const LevelOffer &offer) {
            const bool isPersonal = offer.kind == FailedBoxType::Resident; // it may change when the player has bought something else
            return offer.kind == card.offer.kind && (isPersonal || offer.purchaseId == card.offer.purchaseId);
        });
        card.isOver = now == offers.end();
        if(!card.isOver)
            card.offer = *now;
    }

    const int count = int(cards.size());
    box.m_Com_BoxList.Show<GuiGameStage::UI_LevelFailedBox>(count, [&](int index, GuiGameStage::UI_LevelFailedBox &card) {
        ShowCard(card, cards[std::size_t(index)].offer, cards[std::size_t(index)].isOver);
        TraceOpening(index);
    });
    box.m_Com_BoxList.SetRenderer({});
    const auto showPage = [&box] {
        for(int page = 0; page < box.m_Com_Bottom.Count(); ++page)
            static_cast<gui::Button *>(box.m_Com_Bottom.RowAt(page))->SetSelected(page == box.m_PageType.Page());
    };
    // A single card needs no dots, so the list is then shown with zero rows.
    box.m_Com_Bottom.Show<GuiGameStage::UI_SelectBtn>(count > 1 ? count : 0, [&](int index, GuiGameStage::UI_SelectBtn &dot) {
        dot.OnClick([&box, index] { box.m_PageType.Select(index); });
    });
    box.m_Com_Bottom.SetRenderer({});
    // The page may be left from a longer list; it is reset before showPage and before the handler
    // is set, so this correction does not count as a swipe in the analytics.
    if(box.m_PageType.Page() >= count)
        box.m_PageType.SelectSilently(0, true);
    showPage();
    // The handler keeps this object and the box, so both must outlive any further page change.
    box.m_PageType.Changed().Set([this, &box, showPage] {
        showPage();
        TraceOpening(box.m_PageType.Page());
    });
    // CountDown comes first because it also writes the remaining times, which are needed even if
    // the second test fails.
    return CountDown(box) && !std::ranges::all_of(cards, &Card::isOver);
}

bool LevelOffers::CountDown(GuiGameStage::UI_LevelOverBox &box) const
{
    for(std::size_t i = 0; i < cards.size(); ++i)
    {
        const std::int64_t left = cards[i].offer.endTime - TimeComponent::Ts();
        if(!cards[i].offer.endTime || cards[i].isOver)
            continue;
        // At exactly 0 seconds the offer still counts as running, which agrees with the strict
        // comparison in Show. After expiry, Show marks the card as over, and it is skipped here
        // from then on, so it does not report false every second.
        if(left < 0)
            return false;
        static_cast<GuiGameStage::UI_LevelFailedBox *>(box.m_Com_BoxList.RowAt(int(i)))
            ->m_TimeLeft.SetText(TimeComponent::GetTimeStringLimitTime(double(left)));
    }
    return true;
}

// The personal offer counts as bought only if the purchase was started from this place and one of
// the cards carries that product. Otherwise a new player or limited time bundle, wherever it was
// bought, sets the flag that removes limited gifts in the next Show.
void LevelOffers::OnPurchase(const PurchaseEventArg &purchase)
{
    const InPurchaseConfig *product = GameEntry::ConfigManager().inPurchaseConfigDic->Find(purchase.InPurchaseConfigID);
    if(!product)
        return;
    const auto isResident = [&](const Card &card) {
        return card.offer.kind == FailedBoxType::Resident && card.offer.purchaseId == product->id;
    };
    const auto type = InPurchaseType(product->type);
    if(InAppPurchaseHelper::curentPayPosition == InAppPurchaseHelper::PayPosition::FailedSettlement &&
       std::ranges::any_of(cards, isResident))
        ResidentGift::Bought();
    else if(type == InPurchaseType::newPlayerBundle || type == InPurchaseType::limitTimeBundle)
        hasBoughtGift = true;
}
