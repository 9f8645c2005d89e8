#pragma once
#include "activities/core/ActivityFace.h"
#include "data/player/DataManager.h"
#include "data/player/PlayerRecord.h"
#include "frame/ActivityType.h"
#include "frame/ResBundleEnum.h"
#include <vector>

// What all activities of the player have in common: when they are seen, when they can be played, and how far along their ladder of chests
// they are. The screens show the second pair of numbers and move it to the first as they tell of what was won.
class Activity : public PlayerPart, public Trackable
{
public:
    int CurrentChestID = 0, CurrentProgress = 0;
    int ShowingChestID = 0, ShowingProgress = 0;
    bool ActivityComplete = false; // nothing moves the ladder any more

    Activity();
    ~Activity() override;
    virtual ActivityType GetActivityType() const = 0;
    virtual void SaveToLocal() const = 0;
    virtual bool CanInPurchase() const { return true; }
    virtual bool ActivityCanShow() const;
    virtual bool ActivityCanOpen() const;                                   // one that only shows is a preview
    virtual std::vector<ResBundleEnum> NeedAssetList() const { return {}; } // of its screens; it is hidden until they are there

    // Its button at home
    virtual ActivityFace Face() const;                         // the end of its time, and the progress that was shown last
    virtual bool SelectOpenUI() { return false; }              // it was tapped. True: it has chosen a screen itself
    virtual bool ActivityOutOfDate() const { return false; }   // it has only to be wound up, which needs no button
    virtual ButtonProgress TakeButtonProgress() { return {}; } // counts what levels have brought it; this is told once
    virtual void OnButtonProgressLanded() {}                   // not when the home screen is closed before
    virtual void ResetInMainUITime() {}                        // the home screen has told all

    bool IsCreateDaysReached() const;
    bool ManualFinish();
    void SyncShowingData();
    void SetCurrentProgress(int chestId, int progress); // current and shown
    bool IsInfoDiff() const { return CurrentChestID != ShowingChestID || CurrentProgress != ShowingProgress; }

    static std::vector<ActivityType> GetCurrentActivities(); // those that show now, for the buttons of the home screen
    static Activity *Find(ActivityType type);                // null: this game has none
    template <class T> static T *Find()
    {
        for(Activity *activity : all)
            if(T *found = dynamic_cast<T *>(activity))
                return found;
        return nullptr;
    }

    static void Members(auto &&member)
    {
        member("CurrentChestID", &Activity::CurrentChestID);
        member("CurrentProgress", &Activity::CurrentProgress);
        member("ShowingChestID", &Activity::ShowingChestID);
        member("ShowingProgress", &Activity::ShowingProgress);
        member("ActivityComplete", &Activity::ActivityComplete);
    }

private:
    bool CheckAssetReady() const;
    static void ModifyCurrentActivities(std::vector<ActivityType> &showing);

    mutable bool IsAssetReady = false;
    mutable int loadAssetErrorCount = 0; // in this run
    static inline std::vector<Activity *> all;
};

// What a tally of won levels did to the chests, for the home screen to tell.
struct ChestGain
{
    int count = 0;  // what came in
    int chest = 0;  // that it went into first
    int filled = 0; // how many it filled, that one and those after it
};

// An activity whose progress fills one chest after the other.
class ActivityProgress : public Activity
{
public:
    virtual int GetMaxCntByID(int id) const = 0;   // what fills the chest; below 1: nothing does
    virtual int GetRewardIDByID(int id) const = 0; // its reward set
    virtual int GetNextAvailID(int id) const = 0;  // the chest after it
    virtual void AddProgress(int count);           // the rewards of all chests that it fills are the player's when this returns
    int GetLevelUpCount(int count) const;          // how many chests it would fill
    ActivityFace Face() const override;

    // Counts what levels have earned. All of it, with the rewards, is saved in one step, so nothing is lost or paid twice.
    ChestGain Take(int RewardGetData::*tally);

protected:
    virtual void ToNextLevel() = 0; // the current chest is full

private:
    int filledChests = 0; // since the last Take
};
