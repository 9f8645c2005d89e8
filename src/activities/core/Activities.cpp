#include "activities/core/Activities.h"
#include "activities/collection/CollectionData.h"
#include "activities/core/Activity.h"
#include "activities/core/ActivityManager.h"
#include "activities/core/Roles.h"
#include "data/player/LevelData.h"
#include "platform/ads/AdManager.h"
#include "platform/store/InAppPurchaseInfo.h"
#include <algorithm>

// The activities that play a role, in load order.
template <class Role> static std::vector<Role *> WithRole()
{
    std::vector<Role *> found;
    for(ActivityBase *activity : ActivityBase::All())
        if(Role *role = dynamic_cast<Role *>(activity))
            found.push_back(role);
    return found;
}

// The answer of the one activity that plays the role, or `otherwise` in a game without it.
template <class Role, class Answer, class... Args>
static Answer Ask(Answer (Role::*question)(Args...) const, std::type_identity_t<Answer> otherwise, Args... args)
{
    const Role *activity = ActivityBase::Find<Role>();
    return activity ? (activity->*question)(args...) : otherwise;
}

template <class Role, class... Params, class... Args> static void Tell(void (Role::*message)(Params...), const Args &...args)
{
    for(Role *activity : WithRole<Role>())
        (activity->*message)(args...);
}

static bool Shows(ActivityType type)
{
    const ActivityBase *activity = ActivityBase::Find(type);
    return activity && activity->ActivityCanShow();
}

// The calendar comes first, so that an activity can open with the win that unlocks it. The collection comes next, so that it can take the
// cards that an activity grants while it loads.
Activities::Activities(DataManager &player, const ActivityRegistry::Filter &wanted) : data(player)
{
    player.Add(std::make_unique<ActivityManager>());
    player.collector = &player.Add(std::make_unique<CollectionData>());
    ActivityRegistry::AddAll(player, wanted);
    player.activities = this;
    AdManager::OnInterstitialAdHidden = [] { Tell(&InterstitialListener::OnInterstitialAdHidden); };
}

Activities::~Activities() { AdManager::OnInterstitialAdHidden = nullptr; }

// ---- after a win ----

bool Activities::CollectsGoods() const
{
    return Shows(ActivityType::ActivityCollect) && !Activity::Find(ActivityType::ActivityCollect)->ActivityComplete;
}

bool Activities::FillsStarChest() const { return Shows(ActivityType::StarChest); }
bool Activities::FillsLevelChest() const { return Shows(ActivityType::LevelChect); }
int Activities::BattlePassProgress(int levelHard) const { return Ask(&BattlePassRole::BattlePassProgress, 0, levelHard); }
int Activities::InstanceTickets(int levelHard) const { return Ask(&InstanceTicketRole::InstanceTickets, 0, levelHard); }
bool Activities::DungeonFillsBattlePass() const { return Ask(&BattlePassRole::DungeonFillsBattlePass, false); }
void Activities::DownloadTeamShoppingData() const { Tell(&TeamShoppingRole::DownloadTeamShoppingData); }

void Activities::UpdateDayOfWeekProgress() const
{
    if(Shows(ActivityType::DayOfWeek))
        Tell(&DayOfWeekRole::UpdatePlayerProgress, 1);
}

bool Activities::NeedReturnToMainMenu(int stars, int levels) const
{
    for(const NeedsHomeScreen *activity : WithRole<NeedsHomeScreen>())
        if(activity->NeedReturnToMainMenu(stars, levels))
            return true;
    return data.LevelData.IsDisposableLevelNeedReward();
}

// ---- streaks ----

std::optional<StreakClimbFloor> Activities::GetReachedFloor() const { return Ask(&StreakTowerRole::GetReachedFloor, {}); }
bool Activities::FallsFromTower() const { return Ask(&StreakTowerRole::FallsFromTower, false); }
void Activities::FailPopWindow() const { Tell(&StreakTowerRole::FailPopWindow); }
void Activities::StopTowerPoping() const { Tell(&StreakTowerRole::StopTowerPoping); }

StreakLeavelType Activities::GetStreakLeaveType() const
{
    using enum StreakLeavelType;
    const bool climb = Ask(&StreakTowerRole::LosesClimbOnLeaving, false);
    if(Ask(&StreakRankRole::LosesStreakOnLeaving, false))
        return climb ? StreakClimbNRank : StreakRank;
    return climb ? StreakClimb : None;
}

Streaks Activities::GetStreaks() const
{
    return {Ask(&StreakTowerRole::GetClimbLevel, 0), Ask(&StreakRankRole::GetWinStreakCount, 0), Ask(&StreakRankRole::GetStreakRank, 0)};
}

// ---- around a level ----

bool Activities::HuntsTreasure() const { return Ask(&TreasureHuntRole::HuntsTreasure, false); }
int Activities::CrossRiverRound() const { return Ask(&CrossRiverRole::CrossRiverRound, -1); }
int Activities::PigProgress() const { return Ask(&PiggyBankRole::PigProgress, 0); }
bool Activities::PigCanBeBought() const { return Ask(&PiggyBankRole::PigCanBeBought, false); }
std::optional<RaceSeries> Activities::GetRaceSeries() const { return Ask(&ModeRaceRole::GetRaceSeries, {}); }
void Activities::AddModeRaceProgress(const std::string &modeName) const { Tell(&ModeRaceRole::AddModeRaceProgress, modeName); }

template <class Host> static Host &HostOr(Host &otherwise)
{
    Host *host = ActivityBase::Find<Host>();
    return host ? *host : otherwise;
}

DailyHost &Activities::Daily() const { return HostOr(ActivityAnswers::Daily()); }
DungeonHost &Activities::Dungeon() const { return HostOr(ActivityAnswers::Dungeon()); }
InstanceHost &Activities::Instance() const { return HostOr(ActivityAnswers::Instance()); }

// ---- offers ----

void Activities::ConnectStore(InAppPurchaseInfo &store)
{
    for(Seller *seller : WithRole<Seller>())
        if(const std::optional<InPurchaseType> type = seller->GetPurchaseType())
        {
            assert(!store.sellers.contains(*type) && "two activities sell one kind of product");
            store.sellers[*type] = [seller](const InPurchaseConfig &good) { return seller->OnPurchased(good); };
        }
    store.PiggyBankCoins = [] { return Ask(&PiggyBankRole::PiggyBankCoins, 0); };
    store.SurpriseReward = [](const InPurchaseConfig &good) {
        for(Seller *seller : WithRole<Seller>())
            if(const int reward = seller->GetSurpriseReward(good))
                return reward;
        return 0;
    };
    store.OfferName = [](const InPurchaseConfig &good) {
        for(const Seller *seller : WithRole<Seller>())
            if(std::string name = seller->GetOfferName(good); !name.empty())
                return name;
        return std::string();
    };
}

std::vector<LevelOffer> Activities::GetLevelOffers() const
{
    std::vector<LevelOffer> offers;
    for(const Seller *seller : WithRole<Seller>())
        if(std::optional<LevelOffer> offer = seller->GetLevelOffer())
            offers.push_back(std::move(*offer));
    std::stable_sort(offers.begin(), offers.end(), [](const LevelOffer &a, const LevelOffer &b) { return a.kind < b.kind; });
    return offers;
}

std::vector<int> Activities::GetOfferedPurchases() const
{
    std::vector<int> all;
    for(const Seller *seller : WithRole<Seller>())
        for(const int purchaseId : seller->GetOfferedPurchases())
            all.push_back(purchaseId);
    return all;
}

static const Seller *ShowingSeller(ActivityType type) { return Shows(type) ? dynamic_cast<Seller *>(ActivityBase::Find(type)) : nullptr; }

std::optional<LevelOffer> Activities::GetShopOffer(ActivityType type) const
{
    const Seller *seller = ShowingSeller(type);
    return seller ? seller->GetShopOffer() : std::nullopt;
}

std::optional<UISortingOrder> Activities::GetOfferScreen(ActivityType type) const
{
    const Seller *seller = ShowingSeller(type);
    return seller ? seller->GetOfferScreen() : std::nullopt;
}
