#pragma once
#include "activities/core/ActivityBase.h"
#include "data/player/PlayerRecord.h"

// An activity that the calendar opens and the client runs. It has a position on a ladder of chests; screens animate from the Showing values
// to the Current ones.
class Activity : public ActivityBase
{
public:
    int CurrentChestID = 0, CurrentProgress = 0;
    int ShowingChestID = 0, ShowingProgress = 0;
    bool ActivityComplete = false; // the last chest is filled

    virtual void SaveToLocal() const = 0;
    bool ActivityCanShow() const override; // the calendar has it open, the account is old enough, and its bundles are present
    bool ActivityCanOpen() const override; // and the player has reached its level
    ActivityFace Face() const override;    // the end of its period and the progress last shown

    bool IsCreateDaysReached() const;
    bool ManualFinish(); // ends its period early; true if the next one was waiting
    void SyncShowingData();
    void SetCurrentProgress(int chestId, int progress); // sets the current and the shown values

    static std::vector<ActivityType> GetCurrentActivities(); // all that show now, the server's included

    // Null if this game has no such activity, or if the server runs it.
    static Activity *Find(ActivityType type) { return dynamic_cast<Activity *>(ActivityBase::Find(type)); }
    template <class T> static T *Find() { return ActivityBase::Find<T>(); }

    static void Members(auto &&member)
    {
        member("CurrentChestID", &Activity::CurrentChestID);
        member("CurrentProgress", &Activity::CurrentProgress);
        member("ShowingChestID", &Activity::ShowingChestID);
        member("ShowingProgress", &Activity::ShowingProgress);
        member("ActivityComplete", &Activity::ActivityComplete);
    }

    // Reserved: nothing in the game calls this.
    bool IsInfoDiff() const { return CurrentChestID != ShowingChestID || CurrentProgress != ShowingProgress; }

private:
    static void ModifyCurrentActivities(std::vector<ActivityType> &showing);
};

// An activity whose progress fills one chest after the other.
class ActivityProgress : public Activity
{
public:
    virtual int GetMaxCntByID(int id) const = 0;   // progress that fills the chest; below 1 it never fills
    virtual int GetRewardIDByID(int id) const = 0; // its reward set
    virtual int GetNextAvailID(int id) const = 0;  // the chest after it
    virtual void AddProgress(int count);           // grants the rewards of all chests that it fills
    int GetLevelUpCount(int count) const;          // how many chests AddProgress would fill
    ActivityFace Face() const override;

    // Adds what a won level has earned to a tally of RewardGetData. The win that unlocks the activity earns nothing.
    void Earn(int RewardGetData::*tally, int count) const;
    // Moves such a tally into the chests and returns it. Tally, progress and rewards are saved together, so nothing is lost or
    // paid twice.
    int Take(int RewardGetData::*tally);

    // Full chests that the home screen has not opened for the player yet, the oldest first. Their rewards are granted already.
    std::vector<int> unopenedChests;

protected:
    virtual void ToNextLevel() = 0; // called when the current chest is full
};
