#pragma once
#include "frame/GameEntry.h"
#include "platform/device/PlatformHelper.h"
#include <vector>

// Delivers every purchase exactly once: the server checks the receipt, the goods are granted, the receipt is consumed. If this is
// interrupted, the store reports the receipt again and the remaining steps are repeated.
class InAppPurchaseComponent
{
public:
    void Init();                                              // asks the store for its prices
    const ProductDetail *GetProductDetail(int goodsId) const; // null: the store has not answered
    void RequestUnconsumedProducts();                         // delivers goods that were paid for but not granted, and says so

    enum class Verdict
    {
        Genuine, // the goods were granted
        Refused,
        Unknown // the server did not answer; the check is repeated until it does
    };
    Task<Verdict> Deliver(PurchaseResult purchase, bool showTips);

private:
    Task<Verdict> Verify(PurchaseResult purchase, int goodId);
    Task<> QueryProducts();
    Task<> DeliverUnconsumed();
    Task<> RepeatLater();
    Task<> Settle(PurchaseResult purchase, bool given);
    static std::vector<ProductDetail> Goods();

    std::vector<ProductDetail> details;
    std::vector<std::string> underWay; // receipts
    Task<> repeating;
    Scope routines;
    GameEntry::Registered<InAppPurchaseComponent> registered{*this};
};
