/*
 * Runs a purchase from the request for a product to its failure message, and restores permanent
 * products. BuyGood checks that the goods can be granted, notes where the sale began and launches
 * Buy. For a permanent product Buy first tries RestoreInstead; otherwise it gets a receipt from
 * Pay and hands it to the in-app purchase component for delivery. A genuine delivery ends Buy
 * without a message, while a failed or unverified one fires PurchaseFailEventArgs. Restore
 * launches RestoreAll, which matches the store's owned products against the product table.
 */
#include "platform/store/InAppPurchaseHelper.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/tables/InPurchaseConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SharedNames.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/device/CrossPlatformManager.h"
#include "platform/store/InAppPurchaseComponent.h"
#include "platform/store/PlayerDataManager.h"
#include <algorithm>

// Localization keys, not finished text: Toast passes them through GetLocalization.
static constexpr const char *noConnection = "Purchase failed, please check your internet connection";
static constexpr const char *paid = "You have paid. Your purchase arrives soon.";
static constexpr const char *noPurchase = TextKey::ActionFailed;
static constexpr int cancelled = 1; // the store's code when the player has changed their mind

static void Toast(const char *key)
{
    GameEntry::UIManager().OpenUI(UISortingOrder::TipUI_UIView, GameEntry::LanguageData().GetLocalization(key));
}

namespace
{
// Shows the waiting screen, which takes all input, for as long as it exists.
struct Waiting
{
    Waiting() { GameEntry::UIManager().OpenUI(UISortingOrder::WaitUI_UIView); }
    ~Waiting() { GameEntry::UIManager().CloseUI(UISortingOrder::WaitUI_UIView); }
    // A copy would close the screen while the first owner still needs it.
    Waiting(const Waiting &) = delete;
};
}

// A permanent product that the store already lists as owned is restored instead of sold again.
static Task<bool> RestoreInstead(ProductDetail product)
{
    const Waiting waiting;
    const std::vector<std::string> owned = co_await CrossPlatformManager::Helper().QueryOwned();
    if(!std::ranges::count(owned, product.productId))
        co_return false;
    GameEntry::PlayerDataManager().inAppPurchaseInfo.OnRestoreProduct(product.goodsId);
    GameEntry::InAppPurchase().RequestUnconsumedProducts(); // its coins may still be undelivered
    Toast("Restore succeed");
    co_return true;
}

// An offer stays on sale until its payment is verified. If an earlier payment for the product is still waiting, that one is returned, so
// the player is not charged twice for one offer.
static Task<PurchaseResult> Pay(ProductDetail product)
{
    const std::vector<PurchaseResult> receipts = co_await CrossPlatformManager::Helper().QueryUnconsumed();
    // A receipt whose token was already granted is passed over; returning it would end this
    // purchase with an old payment and sell nothing new.
    for(const PurchaseResult &receipt : receipts)
        if(receipt.productId == product.productId && !GameEntry::DataManager().InPurchaseData.IsGranted(receipt.token))
            co_return receipt;
    co_return co_await CrossPlatformManager::Helper().Purchase(product);
}

// The product is taken by value because the coroutine goes on after BuyGood has returned and its
// temporary is gone.
static Task<> Buy(ProductDetail product)
{
    if(product.permanent)
    {
        const bool restored = co_await RestoreInstead(product);
        if(restored)
            co_return;
    }
    using Verdict = InAppPurchaseComponent::Verdict;
    PurchaseResult purchase;
    // Starts as Refused so that a failed payment, which never reaches Deliver, shows noPurchase
    // and not paid.
    Verdict verdict = Verdict::Refused;
    {
        // Limited to this block so that the waiting screen is closed before a toast or the failure
        // event.
        const Waiting waiting;
        purchase = co_await Pay(product);
        if(purchase.ok)
            verdict = co_await GameEntry::InAppPurchase().Deliver(purchase, true);
    }
    if(verdict == Verdict::Genuine)
        co_return;
    // A cancelled payment (code 1) shows no toast, but the event below is still fired for it.
    if(purchase.ok || purchase.code != cancelled)
        Toast(verdict == Verdict::Unknown ? paid : noPurchase);
    GameEntry::Event().Fire(PurchaseFailEventArgs{purchase.code, product.goodsId, purchase.msg});
}

void InAppPurchaseHelper::BuyGood(int goodId, PayPosition payPosition)
{
    NetManager &net = GameEntry::NetManager();
    if(net.HasServer() && net.User().ServerTime() == 0)
    {
        // The server's time is not known yet. This purchase is given up, but the sync started here
        // lets a later attempt pass.
        GameEntry::Run(net.SyncTime());
        return Toast(noConnection);
    }
    const InPurchaseConfig *good = GameEntry::ConfigManager().inPurchaseConfigDic->Find(goodId);
    // Checked before the payment, so the player is not charged for something that could not be
    // granted.
    if(!good || !GameEntry::PlayerDataManager().inAppPurchaseInfo.CanGrant(goodId))
        return Toast(noPurchase);
    // Must be set before TellPurchase, which puts it into the analytics event.
    curentPayPosition = payPosition;
    GameEntry::PlayerDataManager().inAppPurchaseInfo.TellPurchase(0, goodId, false, 1, "");
    GameEntry::Run(Buy({goodId, good->productId, "$" + good->price, good->productType == 1}));
}

static Task<> RestoreAll()
{
    std::vector<std::string> owned;
    {
        const Waiting waiting;
        owned = co_await CrossPlatformManager::Helper().QueryOwned();
    }
    // Goes through the table, not the owned list, so several goods that share one product id are
    // all restored.
    for(const auto &[id, good] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(std::ranges::count(owned, good.productId))
            GameEntry::PlayerDataManager().inAppPurchaseInfo.OnRestoreProduct(id);
    Toast(owned.empty() ? "Nothing to restore" : "Restore succeed");
}

void InAppPurchaseHelper::Restore() { GameEntry::Run(RestoreAll()); }
