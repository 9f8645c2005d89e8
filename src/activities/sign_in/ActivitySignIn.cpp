#include "activities/sign_in/ActivitySignIn.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/tables/Activity_SignInInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static const RegisterActivity<ActivitySignIn> activity(LoadOrder::SignIn);

static constexpr int days = 7;

void ActivitySignIn::Load()
{
    ReadJson(PlayerSettingEnum::ActivitySignIn, *this);
    CurrentProgress = std::clamp(CurrentProgress, 0, days - 1);
    CurrentGroup = std::max(CurrentGroup, 1);
    SaveToLocal();
}

bool ActivitySignIn::CanPopWindow() const
{
    // A claim that lies more than a day ahead was made with a wrong clock and must not block the gift until then.
    const int passed = GameUtils::DaySince1970(TimeComponent::Now()) - GameUtils::DaySince1970(TimeComponent::GetDateTime(lastSignInDay));
    return passed > 0 || passed < -1;
}

std::vector<const Activity_SignInInfo *> ActivitySignIn::GetCurrentGroupInfo() const
{
    std::vector<const Activity_SignInInfo *> rows;
    for(const auto &[id, row] : *GameEntry::ConfigManager().activity_SignInInfo)
        if(row.Group == CurrentGroup)
            rows.push_back(&row);
    return rows;
}

std::vector<RewardCounts> ActivitySignIn::GetRewardList() const
{
    std::vector<RewardCounts> rewards;
    for(const Activity_SignInInfo *row : GetCurrentGroupInfo())
    {
        const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(row->RewardSetID);
        rewards.push_back(reward ? GetRewardTypeCnt(*reward) : RewardCounts());
    }
    return rewards;
}

int ActivitySignIn::GetMaxGroupCnt() const
{
    int last = 0;
    for(const auto &[id, row] : *GameEntry::ConfigManager().activity_SignInInfo)
        last = std::max(last, row.Group);
    return last;
}

void ActivitySignIn::AddCurrentProgress(int count)
{
    CurrentProgress += count;
    if(CurrentProgress >= days)
        CurrentGroup = CurrentGroup % std::max(GetMaxGroupCnt(), 1) + 1;
    CurrentProgress %= days;
    SaveToLocal();
}

void ActivitySignIn::ReceiveSignReward()
{
    if(!CanPopWindow())
        return;
    const auto rows = GetCurrentGroupInfo();
    const int rewardId = CurrentProgress < int(rows.size()) ? rows[CurrentProgress]->RewardSetID : 0;
    lastSignInDay = TimeComponent::Ts();
    AddCurrentProgress(1);
    if(const RewardSetInfo *reward = GameEntry::ConfigManager().rewardSetInfoDic->Find(rewardId))
        GameEntry::DataManager().AddProp(*reward, "签到奖励", int(ActivityType::SignIn));
}
