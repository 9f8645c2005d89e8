#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include <functional>
#include <memory>
#include <string>
#include <typeindex>

class AdData;
class AnalysisData;
class ClassifyData;
class GameConfigData;
class InPurchaseData;
class ITime;
class LevelData;
class NoticeNRewardData;
class PlayerGameData;
class PlayerHpData;
class RegionData;
class RewardAdConfigData;
class RewardAdInfo;
class RewardGetData;
class TableVariants;
struct HandleShuShuPushEventArg;
struct RewardSetInfo;

// Player data that is defined in a higher layer, such as an activity or the collection.
class PlayerPart
{
public:
    virtual ~PlayerPart() = default;
    virtual void Load() = 0;                                    // reads or creates its record and subscribes to events
    virtual void PostLoginCheck() {}                            // may be called again: a login that failed at the start is repeated later
    virtual bool NeedReturnToMainMenu() const { return false; } // after a win: something waits for the player on the home screen
};

// Receives the rewards that go into the collection: cards and models.
class RewardCollector
{
public:
    virtual ~RewardCollector() = default;
    virtual void DrawCard(int count, RewardType rarity, int activityId) = 0; // activityId > 0 selects that activity's cards
    virtual void GetActivityModels(const std::vector<int> &models) = 0;
};

// Owns the player's records: loads them in dependency order, runs their count-downs and grants rewards. Small settings such as
// LastGameState are read from PlayerSettingComponent instead.
class DataManager : public Trackable
{
    struct Records;
    std::unique_ptr<Records> records;

public:
    DataManager();
    ~DataManager();

    ::GameConfigData &GameConfigData;
    ::TableVariants &TableVariants;
    ::PlayerHpData &PlayerHpData;
    ::PlayerGameData &PlayerGameData;
    ::LevelData &LevelData;
    ::InPurchaseData &InPurchaseData;
    ::RewardGetData &RewardGetData;
    ::AnalysisData &AnalysisData;
    ::RegionData &RegionData;
    ::AdData &AdData;
    ::RewardAdInfo &RewardAdInfo;
    ::RewardAdConfigData &RewardAdConfigData;
    ::ClassifyData &ClassifyData;
    ::NoticeNRewardData &NoticeNReward;

    // Parts are loaded after the records, in the order in which they were added. Get finds them by class.
    template <class T> T &Add(std::unique_ptr<T> part)
    {
        T &added = *part;
        AddPart(typeid(T), std::move(part));
        return added;
    }
    template <class T> T &Get() const { return static_cast<T &>(GetPart(typeid(T))); }
    const std::vector<std::unique_ptr<PlayerPart>> &Parts() const;

    void InitDataManager();
    void PostLoginCheck();
    void StartTimeCountDown(ITime &itime); // calls TimeCountDown every second for as long as the object lives

    // Grants a reward before it returns. `reason` is reported to analytics. The second form skips NoAd and Model.
    void AddProp(const RewardSetInfo &rewardSetInfo, const std::string &reason, int activityId = -1);
    void AddProp(const RewardCounts &rewards, const std::string &reason, int activityId = -1);

    // Grants a row of RewardSetInfo and returns it. If it is missing, logs that and returns null: the caller decides whether the prize
    // stays claimable or is used up.
    const RewardSetInfo *AddRewardSet(int id, const std::string &reason, int activityId = -1);

    // Fired for each kind of reward, with its amount and reason. It outlives the game, so a test may listen through a restart.
    static inline Event<RewardType, int, const std::string &> Granted;

    static bool HasNoAdReward(int rewardSetID);
    static int GetGoldCntByRewardSetId(int rewardSetID);
    static std::pair<RewardType, int> GetRewardInfoByRewardSetID(int rewardSetID); // {GoldCnt, 0} if it has several kinds

    bool hasPopedForcedUI = false; // in this run

    // Set by higher layers.
    RewardCollector *collector = nullptr;
    // Asks the server to add lives to the club's bank. Returns false only if the request never reached the server.
    std::function<Task<bool>(int lives)> GetBoxLives;

private:
    void AddPart(std::type_index type, std::unique_ptr<PlayerPart> part);
    PlayerPart &GetPart(std::type_index type) const;
    void Give(RewardType type, int count, const std::string &reason, int activityId);
    void GiveLives(int count);
    Task<> ClaimLives(int count);
    void ShareWithServer();
    void ShareWithAnalytics();
    void HandleShuShuPush(const HandleShuShuPushEventArg &push);

    Scope routines;
    GameEntry::Registered<DataManager> registered{*this};
};
