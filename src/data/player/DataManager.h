#pragma once
#include "data/player/RewardType.h"
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include "frame/GameEntry.h"
#include <functional>
#include <memory>
#include <string>
#include <typeindex>

class ActivityAnswers;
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

// A part of the player's data that a floor above knows: an activity, the collection.
class PlayerPart
{
public:
    virtual ~PlayerPart() = default;
    virtual void Load() = 0; // its record, or a fresh one; from here on it listens to what happens
    virtual void PostLoginCheck() {}
};

// Takes the rewards that are collected rather than spent.
class RewardCollector
{
public:
    virtual ~RewardCollector() = default;
    virtual void DrawCard(int count, RewardType rarity, int activityId) = 0; // activityId above 0: from the cards of that activity
    virtual void GetActivityModels(const std::vector<int> &models) = 0;
};

// All that belongs to the player: it loads every record in the order in which they need each other, lets their time run, and gives rewards.
// What a record means is the record's own business. Small settings, such as LastGameState, are read from PlayerSettingComponent.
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

    // Parts are loaded after the records, in the order in which they were added, and found by their class.
    template <class T> T &Add(std::unique_ptr<T> part)
    {
        T &added = *part;
        AddPart(typeid(T), std::move(part));
        return added;
    }
    template <class T> T &Get() const { return static_cast<T &>(GetPart(typeid(T))); }

    void InitDataManager();
    void PostLoginCheck();
    void StartTimeCountDown(ITime &itime); // once a second from now on, until it is gone

    // Gives a reward: the player owns all of it when this returns. `reason` is for analytics.
    void AddProp(const RewardSetInfo &rewardSetInfo, const std::string &reason, int activityId = -1);
    void AddProp(const RewardCounts &rewards, const std::string &reason, int activityId = -1);

    static bool HasNoAdReward(int rewardSetID);
    static int GetGoldCntByRewardSetId(int rewardSetID);
    static std::pair<RewardType, int> GetRewardInfoByRewardSetID(int rewardSetID); // no coins when it holds several kinds

    bool hasPopedForcedUI = false; // in this run

    // Set by those who know.
    const ActivityAnswers *activities; // never null
    RewardCollector *collector = nullptr;
    // Claims lives for the club's bank. It keeps the claim until it is answered; only when nobody heard of it, the answer is false.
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
