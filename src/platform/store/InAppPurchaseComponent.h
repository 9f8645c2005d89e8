#pragma once
#include "frame/GameEntry.h"
#include "platform/device/PlatformHelper.h"
#include <vector>

// Carries each purchase from the store's receipt to the player's goods, once: the server checks the receipt, the goods are given, the
// receipt is used up. Whatever comes between, the store shows the receipt again and the rest is made up for.
class InAppPurchaseComponent
{
public:
    void Init();                                              // asks the store for its prices
    const ProductDetail *GetProductDetail(int goodsId) const; // null: the store has not answered
    void RequestUnconsumedProducts();                         // goods that were paid for and not given

    enum class Verdict
    {
        Genuine, // and given
        Refused,
        Unknown // nobody could say: it is asked again later
    };
    Task<Verdict> Deliver(PurchaseResult purchase, bool showTips);

private:
    Task<Verdict> Verify(PurchaseResult purchase, int goodId);
    Task<> QueryProducts();
    Task<> DeliverUnconsumed();
    Task<> Settle(PurchaseResult purchase, bool given);
    static std::vector<ProductDetail> Goods();

    std::vector<ProductDetail> details;
    std::vector<std::string> underWay; // receipts
    Scope routines;
    GameEntry::Registered<InAppPurchaseComponent> registered{*this};
};
