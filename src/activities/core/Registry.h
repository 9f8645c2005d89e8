#pragma once
#include "activities/core/ActivityBase.h"

// The order in which activities load their records, and therefore the order in which events reach them.
enum class LoadOrder
{
    LevelChest,
    StarChest,
    LittlePig,
    Collect,
    NoAd,
    NoAdBundle,
    SignIn,
    NewPlayerBundle,
    DailyChallenge,
    DayOfWeek,
    EndlessTreasure,
    StreakClimb,
    Surprise,
    StreakRank,
    LimitedGifts,
    Festival,
    WatchAds,
    PreroundBuff,
    TreasureHunting,
    NewTreasure,
    BreakIce,
    CrossRiver,
    TurnTable,

    // Run by the server
    Race,
    BattlePass,
    Dungeon,
    ModeRace,
    TeamShopping,
    Instance,
};

// The activity classes linked into this program.
class ActivityRegistry
{
public:
    using Filter = std::function<bool(ActivityType)>;
    using Adder = void (*)(DataManager &, const Filter &);

    static void Register(LoadOrder order, Adder adder);          // asserts that the key is still free
    static void AddAll(DataManager &data, const Filter &wanted); // in load order; an empty filter accepts all
};

// Adds an activity to every game, from the activity's own source file. It is then reached as DataManager::Get<T>().
//
//   static const RegisterActivity<ActivitySignIn> activity(LoadOrder::SignIn);
template <class T> class RegisterActivity
{
public:
    explicit RegisterActivity(LoadOrder order) { ActivityRegistry::Register(order, Add); }

private:
    static void Add(DataManager &data, const ActivityRegistry::Filter &wanted)
    {
        auto activity = std::make_unique<T>();
        if(!wanted || wanted(activity->GetActivityType()))
            data.Add(std::move(activity));
    }
};
