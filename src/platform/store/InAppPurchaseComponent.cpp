/*
 * Takes receipts from the store to granted goods. Deliver is the one path for all of them: it has
 * Verify check the receipt, records it together with its goods, and leaves saving and consuming to
 * Settle. DeliverUnconsumed feeds it the receipts that the store still reports. If the check gives
 * no answer, RepeatLater starts that round again. The list underWay is shared by these routines
 * and keeps a receipt from being handled twice at the same time.
 */
#include "platform/store/InAppPurchaseComponent.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Log.h"
#include "frame/CultureUtils.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/protocol/Inapp.pb.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "platform/store/PlayerDataManager.h"
#include <algorithm>

std::vector<ProductDetail> InAppPurchaseComponent::Goods()
{
    std::vector<ProductDetail> goods;
    // The price text stays empty here, which means unknown. Products of type 1 are the permanent
    // ones.
    for(const auto &[id, row] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        goods.push_back({id, row.productId, "", row.productType == 1});
    return goods;
}

static int FindGood(const std::string &productId)
{
    for(const auto &[id, row] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(row.productId == productId)
            return id;
    // 0 stands for a product that is not in the table; PriceOf gives 0 for an id it cannot find.
    return 0;
}

static float PriceOf(int goodId)
{
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(goodId);
    return good ? CultureUtils::ParsePrice(good->price) : 0;
}

void InAppPurchaseComponent::Init()
{
    // Once there are details, further calls do nothing. An empty answer leaves the list empty, so
    // the next call asks again.
    if(details.empty())
        routines.Run(QueryProducts());
}

Task<> InAppPurchaseComponent::QueryProducts() { details = co_await CrossPlatformManager::Helper().QueryProducts(Goods()); }

const ProductDetail *InAppPurchaseComponent::GetProductDetail(int goodsId) const
{
    const auto detail = std::ranges::find(details, goodsId, &ProductDetail::goodsId);
    // The pointer leads into the list and is valid only until QueryProducts replaces it, so
    // callers should not keep it.
    return detail == details.end() ? nullptr : &*detail;
}

void InAppPurchaseComponent::RequestUnconsumedProducts() { routines.Run(DeliverUnconsumed()); }

Task<> InAppPurchaseComponent::DeliverUnconsumed()
{
    const std::vector<PurchaseResult> purchases = co_await CrossPlatformManager::Helper().QueryUnconsumed();
    for(const PurchaseResult &purchase : purchases)
    {
        // This must be read before Deliver, which records the receipt. Deliver also returns
        // Genuine for a receipt granted earlier, and without this flag the player would be told of
        // its arrival again.
        const bool isNew = !GameEntry::DataManager().InPurchaseData.IsGranted(purchase.token);
        const Verdict verdict = co_await Deliver(purchase, true);
        if(isNew && verdict == Verdict::Genuine)
            GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView,
                                          GameEntry::LanguageData().GetLocalization("Your purchase has arrived!"));
    }
}

Task<> InAppPurchaseComponent::RepeatLater()
{
    co_await RealSeconds(5);
    RequestUnconsumedProducts();
}

// A game without a server has only the simulated store, so its receipts are accepted.
Task<InAppPurchaseComponent::Verdict> InAppPurchaseComponent::Verify(PurchaseResult purchase, int goodId)
{
    NetManager &net = GameEntry::NetManager();
    if(!net.HasServer())
        co_return Verdict::Genuine;
    pb::Inapp::PayVerify question;
    question.set_product_id(purchase.productId);
    question.set_purchase_token(purchase.token);
    question.set_order_id(purchase.orderId);
    // The price is that of the table, matching the fixed currency below, and not the local price
    // that the store shows.
    question.set_price(PriceOf(goodId));
    question.set_currency("USD");
    question.set_pay_position(int(InAppPurchaseHelper::curentPayPosition));
    const ServerReply reply = co_await net.Ask(net.GameUrl.purchaseUrl + "/payv", question);
    pb::Inapp::PayResult result;
    // A failed request or an unreadable reply says nothing about the receipt. It must not count as
    // refused, because a refused receipt is consumed without goods.
    if(reply.StatusCode != 200 || !reply.Read(result))
        co_return Verdict::Unknown;
    if(!result.ok())
        Log::Warning("A purchase was refused: {0}", result.reason());
    co_return result.ok() ? Verdict::Genuine : Verdict::Refused;
}

// The server reports this time only at the next login, and offers are chosen by it before then.
static void RecordPurchaseTime()
{
    AnalysisData &statistics = GameEntry::DataManager().AnalysisData;
    statistics.LastPurchase = TimeComponent::Ts();
    statistics.SaveToLocal();
}

// The receipt and its goods are saved in the same frame, so a recorded receipt is never granted again.
Task<InAppPurchaseComponent::Verdict> InAppPurchaseComponent::Deliver(PurchaseResult purchase, bool showTips)
{
    InPurchaseData &record = GameEntry::DataManager().InPurchaseData;
    InAppPurchaseInfo &inAppPurchaseInfo = GameEntry::PlayerDataManager().inAppPurchaseInfo;
    const int goodId = FindGood(purchase.productId);
    // While one call waits for the server, the store may report the same receipt again; the second
    // call stops here. This Unknown starts no repetition, unlike the one below.
    if(std::ranges::count(underWay, purchase.token) || !inAppPurchaseInfo.CanGrant(goodId))
        co_return Verdict::Unknown;
    underWay.push_back(purchase.token);
    Verdict verdict = Verdict::Genuine;
    // A receipt that was granted before skips the check and the goods and goes straight to Settle.
    // This finishes a delivery that was interrupted between granting and consuming.
    if(!record.IsGranted(purchase.token))
    {
        verdict = co_await Verify(purchase, goodId);
        if(verdict == Verdict::Genuine)
        {
            record.Count(goodId, purchase.token);
            RecordPurchaseTime();
            inAppPurchaseInfo.OnInAppPurchase(goodId, showTips, 1, purchase.token);
            GameEntry::Event().Fire(ADGroupCheckEventArg{});
        }
    }
    if(verdict == Verdict::Unknown)
    {
        // The receipt must leave the list, or the repeated round would stop at the test above.
        std::erase(underWay, purchase.token);
        // Several receipts without an answer share one waiting routine, so a single new round
        // covers them all.
        if(repeating.Done())
            repeating = RepeatLater();
    }
    else
        routines.Run(Settle(purchase, verdict == Verdict::Genuine));
    co_return verdict;
}

Task<> InAppPurchaseComponent::Settle(PurchaseResult purchase, bool given)
{
    // A consumed receipt never comes back, so the goods must be in the save first.
    if(given)
        co_await GameEntry::PlayerSettingComponent().WaitUntilSaved();
    NetManager &net = GameEntry::NetManager();
    // A refused receipt skips the wait and this message and is only consumed.
    if(given && net.HasServer())
    {
        pb::Inapp::Grant grant;
        grant.set_order_id(purchase.orderId);
        grant.set_purchase_token(purchase.token);
        co_await net.AskOnce(net.GameUrl.purchaseUrl + "/grant", grant);
    }
    co_await CrossPlatformManager::Helper().Consume(purchase.token);
    // If the store still reports the receipt after this, Deliver takes it up again; one that was
    // granted is then consumed without new goods.
    std::erase(underWay, purchase.token);
}
