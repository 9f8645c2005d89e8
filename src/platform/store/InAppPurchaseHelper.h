#pragma once

// Starts purchases in the store.
class InAppPurchaseHelper
{
public:
    enum class PayPosition
    {
        Else = 0,
        FailedSettlement = 1,
        SurpriseGiftBag = 2,
        InternalPurchaseShowMore = 3,
        InternalPurchaseFull = 4,
        HomePopup = 5,
        InternalPurchasePopShowMore = 6,
        InternalPurchasePopFull = 7
    };

    // Returns at once. Purchased goods are granted by InAppPurchaseInfo; a failure is reported by PurchaseFailEventArgs.
    static void BuyGood(int goodId, PayPosition payPosition);
    static void Restore(); // permanent products that were bought earlier or on another device

    static inline PayPosition curentPayPosition = PayPosition::Else; // of the last purchase
};
