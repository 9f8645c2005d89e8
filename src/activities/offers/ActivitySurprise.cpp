/*
 * Follows a purchase from its start to its completion, so that an unfinished one can be offered
 * again with a larger reward set. Purchase events drive the state: a start stores the product and
 * its set, the window calls SetProp and SetTryBuy, and completion unlocks the stored set for
 * GetSurpriseReward to hand out. This state lapses after an interval, but awaitedProducts outlives
 * it for payments that are verified late.
 */
#include "activities/offers/ActivitySurprise.h"
#include "activities/core/Registry.h"
#include "data/player/Countdown.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"

static const RegisterActivity<ActivitySurprise> activity(LoadOrder::Surprise);

void ActivitySurprise::Load()
{
    ReadJson(PlayerSettingEnum::ActivitySurprise, *this);
    CheckInfo();
    SaveToLocal();
    GameEntry::Event().Subscribe(*this, &ActivitySurprise::OnAttemptPurchase);
    GameEntry::Event().Subscribe(*this, &ActivitySurprise::OnPurchaseFailed);
}

// With the default intervals, a surprise shown at second 1000 lapses around 19000 if it was bought
// and around 4600 if it was not.
bool ActivitySurprise::HasLapsed() const { return HasPassed(isShoping ? propInterval : unPropInterval, propTime, TimeComponent::Ts()); }

void ActivitySurprise::CheckInfo()
{
    if(!HasLapsed())
        return;
    isProp = isShoping = tryBuy = false;
    surpriseRewardId = inPurchaseConfigId = 0;
}

void ActivitySurprise::OnAttemptPurchase(const PurchaseSurRewardEventArg &purchase)
{
    const InPurchaseConfig *product = Offers::FindProduct(purchase.InPurchaseConfigID);
    if(!product || purchase.trackEvent != 1)
        return;
    if(purchase.statusCode == 0)
        OnPurchaseStarted(*product);
    else if(purchase.statusCode == 1)
        OnPurchaseCompleted(*product);
    SaveToLocal();
}

void ActivitySurprise::OnPurchaseStarted(const InPurchaseConfig &product)
{
    // Comes first, because tryBuy or isShoping from a lapsed surprise would otherwise decide how
    // this purchase is treated.
    CheckInfo();
    tryBuy = tryBuy && product.id == inPurchaseConfigId; // the window's offer does not carry over to another product
    isBuy = product.SurRewardSetID < 1 || isShoping;
    surpriseRewardId = isBuy ? 0 : product.SurRewardSetID;
    inPurchaseConfigId = isBuy ? 0 : product.id;
    if(tryBuy && !isBuy)
        awaitedProducts.push_back(product.id);
}

// An error code from the store means that nothing was charged. Without one, the receipt may still come.
void ActivitySurprise::OnPurchaseFailed(const PurchaseFailEventArgs &failure)
{
    if(failure.code != 0 && std::erase(awaitedProducts, failure.goodId) > 0)
        SaveToLocal();
}

void ActivitySurprise::OnPurchaseCompleted(const InPurchaseConfig &product)
{
    const bool isFromWindow = tryBuy && !isShoping && product.SurRewardSetID > 0 && product.SurRewardSetID == surpriseRewardId;
    isBuy = true;
    tryBuy = false;
    if(isFromWindow)
        isShoping = true;
    else
    {
        surpriseRewardId = inPurchaseConfigId = 0;
        CheckInfo();
    }
}

int ActivitySurprise::GetSurpriseReward(const InPurchaseConfig &product)
{
    // Erased before either branch, so that a product granted by the first one does not stay
    // awaited and earn its set again.
    const bool wasAwaited = std::erase(awaitedProducts, product.id) > 0;
    if(GetCanBuySurpriseReward(product.SurRewardSetID))
        MarkGranted();
    else if(wasAwaited)
        SaveToLocal();
    else
        return 0;
    return product.SurRewardSetID;
}

void ActivitySurprise::MarkGranted()
{
    surpriseRewardId = 0;
    SaveToLocal();
}

void ActivitySurprise::SetProp(bool state)
{
    isProp = state;
    propTime = TimeComponent::Ts();
    SaveToLocal();
}

void ActivitySurprise::SetTryBuy()
{
    tryBuy = true;
    SaveToLocal();
}
