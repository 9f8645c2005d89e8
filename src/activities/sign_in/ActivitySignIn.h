#pragma once
#include "activities/core/Activity.h"
#include "data/player/RewardType.h"

struct Activity_SignInInfo;

// A present for each day on which the player comes to take it, seven in a row and then the next seven. Who misses a day misses nothing.
class ActivitySignIn final : public Activity
{
public:
    int CurrentGroup = 1;           // of seven days
    std::int64_t lastSignInDay = 0; // when the last one was taken; 0: never

    ActivityType GetActivityType() const override { return ActivityType::SignIn; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivitySignIn, *this); }

    bool CanPopWindow() const; // today's is still there
    void ReceiveSignReward();
    std::vector<RewardCounts> GetRewardList() const; // of the seven days; CurrentProgress of them were taken

    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("CurrentGroup", &ActivitySignIn::CurrentGroup);
        member("lastSignInDay", &ActivitySignIn::lastSignInDay);
    }

private:
    std::vector<const Activity_SignInInfo *> GetCurrentGroupInfo() const;
};
