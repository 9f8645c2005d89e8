#pragma once
#include "activities/core/Activity.h"
#include "data/player/RewardType.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivitySignIn = Record("ActivitySignIn");
}

struct Activity_SignInInfo;

// One gift a day, in groups of seven. Skipping a day does not reset the progress.
class ActivitySignIn final : public Activity
{
public:
    int CurrentGroup = 1;           // of seven days
    std::int64_t lastSignInDay = 0; // time of the last claim; 0: never

    ActivityType GetActivityType() const override { return ActivityType::SignIn; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivitySignIn, *this); }
    bool ActivityCanShow() const override { return Activity::ActivityCanShow() && !GetCurrentGroupInfo().empty(); }

    bool CanPopWindow() const; // today's gift has not been claimed
    void ReceiveSignReward();
    void AddCurrentProgress(int count);              // moves on by claimed days, into the next group after the seventh
    int GetMaxGroupCnt() const;                      // the last group; 0 if the table is empty
    std::vector<RewardCounts> GetRewardList() const; // the current seven; the first CurrentProgress are claimed

    void ClampValues();
    static void Members(auto &&member)
    {
        Activity::Members(member);
        member("CurrentGroup", &ActivitySignIn::CurrentGroup);
        member("lastSignInDay", &ActivitySignIn::lastSignInDay);
    }

private:
    std::vector<const Activity_SignInInfo *> GetCurrentGroupInfo() const; // empty if one of the seven gifts is missing
};
