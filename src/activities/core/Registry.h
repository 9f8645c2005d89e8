#pragma once
#include "activities/core/ActivityBase.h"
#include "activities/core/LoadOrder.h"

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
