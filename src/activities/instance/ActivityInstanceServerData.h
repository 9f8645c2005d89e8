#pragma once
#include "activities/core/ActivityData.h"
#include "data/tables/RewardSetInfo.h"
#include <map>

// What the map has already shown and paid for one level.
struct InstanceListItemInfoData
{
    bool CloudOpened = false, DecoShowed = false, RewardSended = false;

    static void Members(auto &&member)
    {
        member("CloudOpened", &InstanceListItemInfoData::CloudOpened);
        member("DecoShowed", &InstanceListItemInfoData::DecoShowed);
        member("RewardSended", &InstanceListItemInfoData::RewardSended);
    }
};

// The part of a season's record that older versions of the game saved too. Levels count from 1.
struct ActivityInstanceData
{
    int levelPassed = 0;
    int currentLevel = 1; // the next to play; it stays on the last level
    int TicketsCount = 0;
    bool HasGuide = false;
    std::map<int, int> TryTimesByLevel;
    std::map<int, int> TryDifficultyByLevel; // of the latest try: 0 normal, 1 hard
    std::map<int, InstanceListItemInfoData> UIStateInfoDic;
    int currentShowingLevel = 1; // the level that the map last centred
    bool HasAutoPopStartWindow = false, HasAutoPopEndWindow = false, HasAutoPopFeedBackWindow = false;
    std::int64_t LastAutoPopTime = 0;

    static void Members(auto &&member)
    {
        using Data = ActivityInstanceData;
        member("levelPassed", &Data::levelPassed);
        member("currentLevel", &Data::currentLevel);
        member("TicketsCount", &Data::TicketsCount);
        member("HasGuide", &Data::HasGuide);
        member("TryTimesByLevel", &Data::TryTimesByLevel);
        member("TryDifficultyByLevel", &Data::TryDifficultyByLevel);
        member("UIStateInfoDic", &Data::UIStateInfoDic);
        member("currentShowingLevel", &Data::currentShowingLevel);
        member("HasAutoPopStartWindow", &Data::HasAutoPopStartWindow);
        member("HasAutoPopEndWindow", &Data::HasAutoPopEndWindow);
        member("HasAutoPopFeedBackWindow", &Data::HasAutoPopFeedBackWindow);
        member("LastAutoPopTime", &Data::LastAutoPopTime);
    }
};

// The player's record of one season. `activityClass` is the GroupID of its rows in Activity_InstanceLvlInfo.
struct ActivityInstanceServerData : ActivityData, ActivityInstanceData
{
    void Clamp() override;
    static void Members(auto &&member)
    {
        ActivityData::Members(member);
        ActivityInstanceData::Members(member);
    }
};

// The chest of a passed level. Until it is opened it is saved apart from the season's record, with its contents, so that it outlives its
// season and every change of the tables.
struct InstanceChest
{
    std::string seasonId;
    std::int64_t finishTime = 0;
    int level = 0;
    bool isHard = false;
    RewardSetInfo reward; // id 0: the tables hold no reward for it

    static void Members(auto &&member)
    {
        member("seasonId", &InstanceChest::seasonId);
        member("finishTime", &InstanceChest::finishTime);
        member("level", &InstanceChest::level);
        member("isHard", &InstanceChest::isHard);
        member("reward", &InstanceChest::reward);
    }
};
