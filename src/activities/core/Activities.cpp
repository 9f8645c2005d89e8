#include "activities/core/Activities.h"
#include "activities/collection/CollectionData.h"
#include "activities/core/Activity.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Roles.h"
#include "data/player/LevelData.h"
#include "platform/ads/AdManager.h"
#include "platform/store/InAppPurchaseInfo.h"

static bool Shows(ActivityType type)
{
    const ActivityBase *activity = ActivityBase::Find(type);
    return activity && activity->ActivityCanShow();
}

const Seller *Seller::FindShowing(ActivityType type) { return Shows(type) ? dynamic_cast<Seller *>(ActivityBase::Find(type)) : nullptr; }

// The calendar comes first, so that an activity can open with the win that unlocks it. The collection comes next, so that it can take the
// cards that an activity grants while it loads.
Activities::Activities(DataManager &player, const ActivityRegistry::Filter &wanted) : data(player)
{
    player.Add(std::make_unique<ActivityManager>());
    player.collector = &player.Add(std::make_unique<CollectionData>());
    ActivityRegistry::AddAll(player, wanted);
    player.activities = this;
    AdManager::OnInterstitialAdHidden = [] {
        for(InterstitialListener *listener : ActivityBase::FindAll<InterstitialListener>())
            listener->OnInterstitialAdHidden();
    };
}

Activities::~Activities() { AdManager::OnInterstitialAdHidden = nullptr; }

bool Activities::CollectsGoods() const
{
    return Shows(ActivityType::ActivityCollect) && !Activity::Find(ActivityType::ActivityCollect)->ActivityComplete;
}

bool Activities::FillsStarChest() const { return Shows(ActivityType::StarChest); }
bool Activities::FillsLevelChest() const { return Shows(ActivityType::LevelChect); }
int Activities::BattlePassProgress(int levelHard) const { return ActivityBase::Ask<BattlePassRole>().BattlePassProgress(levelHard); }
int Activities::InstanceTickets(int levelHard) const { return ActivityBase::Ask<InstanceTicketRole>().InstanceTickets(levelHard); }
bool Activities::DungeonFillsBattlePass() const { return ActivityBase::Ask<BattlePassRole>().DungeonFillsBattlePass(); }
bool Activities::PigCanBeBought() const { return ActivityBase::Ask<PiggyBankRole>().PigCanBeBought(); }

bool Activities::NeedReturnToMainMenu(int stars, int levels) const
{
    for(const NeedsHomeScreen *activity : ActivityBase::FindAll<NeedsHomeScreen>())
        if(activity->NeedReturnToMainMenu(stars, levels))
            return true;
    return data.LevelData.IsDisposableLevelNeedReward();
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
