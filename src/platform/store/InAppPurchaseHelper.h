#pragma once

// The player's way into the store.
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

    // Returns at once. What was bought is given by InAppPurchaseInfo; what was not is told by PurchaseFailEventArgs.
    static void BuyGood(int goodId, PayPosition payPosition);
    static void Restore(); // what was bought for good, on another device or before

    static inline PayPosition curentPayPosition = PayPosition::Else; // of the last purchase
};
