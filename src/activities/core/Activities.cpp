#include "activities/core/Activities.h"
#include "activities/album/CollectionData.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Roles.h"
#include "platform/store/InAppPurchaseInfo.h"

const Seller *Seller::FindShowing(ActivityType type)
{
    return ActivityBase::Shows(type) ? dynamic_cast<Seller *>(ActivityBase::Find(type)) : nullptr;
}

// The calendar comes first, so that an activity can open with the win that unlocks it. The collection comes next, so that it can take the
// cards that an activity grants while it loads.
void Activities::AddTo(DataManager &data, const ActivityRegistry::Filter &wanted)
{
    data.Add(std::make_unique<ActivityManager>());
    data.collector = &data.Add(std::make_unique<CollectionData>());
    ActivityRegistry::AddAll(data, wanted);
}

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
