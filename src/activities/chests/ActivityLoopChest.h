#pragma once
#include "activities/core/Activity.h"
#include "engine/base/OrderedMap.h"

struct GameWinData;
struct LevelCompleteEventArg;

// A ladder of chests that loops back after its last chest.
class ActivityLoopChest : public ActivityProgress
{
public:
    struct Step
    {
        int target = 0, reward = 0;
    };
    struct Kind
    {
        ActivityType type;
        const PlayerSetting<std::string> &setting;
        int RewardGetData::*tally;
        int loopStart;
        const char *name;   // for analytics and the log
        const char *server; // prefix of its keys in the uploaded player data
    };

    ActivityType GetActivityType() const final { return kind.type; }
    void Load() final;
    bool ActivityCanShow() const override { return !ActivityComplete && Activity::ActivityCanShow(); }
    bool NeedReturnToMainMenu() const final; // a chest is full
    void AddProgress(int count) override;
    int GetMaxCntByID(int id) const override { return GetStep(id).target; }
    int GetRewardIDByID(int id) const final { return GetStep(id).reward; }
    int GetNextAvailID(int id) const final { return steps.Contains(id + 1) ? id + 1 : kind.loopStart; }

    // Reserved: nothing in the game calls this.
    void InitActivityByID(int id) { CurrentChestID = id; } // does not save

protected:
    explicit ActivityLoopChest(const Kind &kind) : kind(kind) {}
    virtual OrderedMap<int, Step> ReadSteps() const = 0;
    virtual bool Read() = 0;
    virtual int EarnedBy(const GameWinData &win) const = 0;
    void ToNextLevel() override;
    const Step &GetStep(int id) const; // an id beyond the last one wraps into the loop
    OrderedMap<int, Step> steps;

private:
    void InitInfo();
    void CheckInfo();
    void OnLevelComplete(const LevelCompleteEventArg &level);
    const Kind &kind;
};

// Fills by one with each won level.
class ActivityLevelChest final : public ActivityLoopChest
{
public:
    ActivityLevelChest();
    void SaveToLocal() const override;
    bool ActivityCanShow() const override; // only in one test group

    // Reserved: nothing in the game calls this.
    Step GetLevelChestInfoByID(int id) const { return GetStep(id); }

private:
    OrderedMap<int, Step> ReadSteps() const override;
    bool Read() override;
    int EarnedBy(const GameWinData &) const override { return 1; }
};

// Fills with the stars of won levels. Its targets are higher while a video can multiply those stars.
class ActivityStarChest final : public ActivityLoopChest
{
public:
    bool HaveSuccessStarReward = false;
    int StarChestAddTarget = 0;

    ActivityStarChest();
    void SaveToLocal() const override;
    void AddProgress(int count) override;
    int GetMaxCntByID(int id) const override;
    int GetTotalStar() const;

    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("HaveSuccessStarReward", &ActivityStarChest::HaveSuccessStarReward);
        member("StarChestAddTarget", &ActivityStarChest::StarChestAddTarget);
    }

    // Reserved: nothing in the game calls this.
    Step GetStarChestInfoByID(int id) const { return GetStep(id); }

private:
    OrderedMap<int, Step> ReadSteps() const override;
    bool Read() override;
    int EarnedBy(const GameWinData &win) const override;
    void ToNextLevel() override;
};
