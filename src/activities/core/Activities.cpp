#include "activities/core/Activities.h"
#include "activities/collection/CollectionData.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Roles.h"
#include "platform/ads/AdManager.h"
#include "platform/store/InAppPurchaseInfo.h"

const Seller *Seller::FindShowing(ActivityType type)
{
    const ActivityBase *activity = ActivityBase::Find(type);
    return activity && activity->ActivityCanShow() ? dynamic_cast<const Seller *>(activity) : nullptr;
}

// The calendar comes first, so that an activity can open with the win that unlocks it. The collection comes next, so that it can take the
// cards that an activity grants while it loads.
Activities::Activities(DataManager &player, const ActivityRegistry::Filter &wanted)
{
    player.Add(std::make_unique<ActivityManager>());
    player.collector = &player.Add(std::make_unique<CollectionData>());
    ActivityRegistry::AddAll(player, wanted);
    AdManager::OnInterstitialAdHidden = [] {
        for(InterstitialListener *listener : ActivityBase::FindAll<InterstitialListener>())
            listener->OnInterstitialAdHidden();
    };
}

Activities::~Activities() { AdManager::OnInterstitialAdHidden = nullptr; }

void Activities::ConnectStore(InAppPurchaseInfo &store)
{
    for(Seller *seller : ActivityBase::FindAll<Seller>())
        if(const std::optional<InPurchaseType> type = seller->GetPurchaseType())
        {
            assert(!store.sellers.contains(*type) && "two activities sell one kind of product");
            store.sellers[*type] = [seller](const InPurchaseConfig &good) { return seller->OnPurchased(good); };
        }
    store.PiggyBankCoins = [] { return ActivityBase::Ask<PiggyBankRole>().PiggyBankCoins(); };
    store.SurpriseReward = [](const InPurchaseConfig &good) {
        for(Seller *seller : ActivityBase::FindAll<Seller>())
            if(const int reward = seller->GetSurpriseReward(good))
                return reward;
        return 0;
    };
    store.OfferName = [](const InPurchaseConfig &good) {
        for(const Seller *seller : ActivityBase::FindAll<Seller>())
            if(std::string name = seller->GetOfferName(good); !name.empty())
                return name;
        return std::string();
    };
}
