#include "activities/offers/ActivitySurprise.h"
#include "activities/core/Registry.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/TimeComponent.h"

static const RegisterActivity<ActivitySurprise> activity(LoadOrder::Surprise);

void ActivitySurprise::Load()
{
    ReadJson(PlayerSettingEnum::ActivitySurprise, *this);
    if(!tryBuy) // Otherwise the player may have paid for the surprise, and the receipt is still to come.
        CheckInfo();
    SaveToLocal();
    GameEntry::Event().Subscribe(*this, &ActivitySurprise::OnAttemptPurchase);
}

bool ActivitySurprise::HasLapsed() const { return TimeComponent::Ts() >= propTime + (isShoping ? propInterval : unPropInterval); }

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
    CheckInfo();
    tryBuy = tryBuy && product.id == inPurchaseConfigId; // The window's offer does not carry over to another product.
    isBuy = product.SurRewardSetID < 1 || isShoping;
    surpriseRewardId = isBuy ? 0 : product.SurRewardSetID;
    inPurchaseConfigId = isBuy ? 0 : product.id;
}

// A purchase from the window earns the surprise however late it is verified.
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
    if(!GetCanBuySurpriseReward(product.SurRewardSetID))
        return 0;
    Set();
    return product.SurRewardSetID;
}

void ActivitySurprise::Set()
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
