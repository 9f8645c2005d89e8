#pragma once
#include "activities/core/Activity.h"
#include "engine/base/OrderedMap.h"

// Chests that go round again once the last one was opened.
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
        int loopStart;
        const char *name;   // for analytics and the log
        const char *server; // what the server calls its numbers
    };

    ActivityType GetActivityType() const final { return kind.type; }
    void Load() final;
    bool ActivityCanShow() const override { return !ActivityComplete && Activity::ActivityCanShow(); }
    void AddProgress(int count) override;
    int GetMaxCntByID(int id) const override { return GetStep(id).target; }
    int GetRewardIDByID(int id) const final { return GetStep(id).reward; }
    int GetNextAvailID(int id) const final { return steps.Contains(id + 1) ? id + 1 : kind.loopStart; }

protected:
    explicit ActivityLoopChest(const Kind &kind) : kind(kind) {}
    virtual OrderedMap<int, Step> ReadSteps() const = 0;
    virtual bool Read() = 0;
    void ToNextLevel() override;
    const Step &GetStep(int id) const; // also of ids behind the last one, as screens count on
    OrderedMap<int, Step> steps;

private:
    void InitInfo();
    void CheckInfo();
    const Kind &kind;
};

// One step for each won level.
class ActivityLevelChest final : public ActivityLoopChest
{
public:
    ActivityLevelChest();
    void SaveToLocal() const override;
    bool ActivityCanShow() const override; // for some players only

private:
    OrderedMap<int, Step> ReadSteps() const override;
    bool Read() override;
};

// The stars of won levels. It takes more of them while a video may bring more.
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

private:
    OrderedMap<int, Step> ReadSteps() const override;
    bool Read() override;
    void ToNextLevel() override;
};
