/*
 * Hands out one gift per calendar day and walks through the groups of the table in a circle.
 * CurrentProgress is an index into the rows of the current group, in table order. A claim pays the
 * row at that index, stamps the time and then moves the index on, which also saves the record.
 */
#include "activities/sign_in/ActivitySignIn.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/Clamp.h"
#include "data/tables/Activity_SignInInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/GameUtils.h"
#include "frame/TimeComponent.h"
#include <algorithm>

static const RegisterActivity<ActivitySignIn> activity(LoadOrder::SignIn);

static constexpr int days = 7;

// An incomplete group comes back empty as a whole. Merely dropping a bad row from seven would
// shift the later gifts to earlier days.
static std::vector<const Activity_SignInInfo *> GiftsOf(int group)
{
    std::vector<const Activity_SignInInfo *> rows;
    for(const auto &[id, row] : *GameEntry::ConfigManager().activity_SignInInfo)
        if(row.Group == group && GameEntry::ConfigManager().rewardSetInfoDic->Contains(row.RewardSetID))
            rows.push_back(&row);
    if(rows.size() < days)
        rows.clear();
    return rows;
}

void ActivitySignIn::Load()
{
    ReadJson(PlayerSettingEnum::ActivitySignIn, *this);
    SaveToLocal();
    // Runs at least once, so an empty table is reported as well, and so is a gap in the group
    // numbers.
    for(int group = 1; group <= std::max(GetMaxGroupCnt(), 1); ++group)
        if(GiftsOf(group).empty())
            Log::Error("Activity_SignInInfo: group {0} needs {1} rows with reward sets", group, days);
}

void ActivitySignIn::ClampValues()
{
    ClampTo(CurrentProgress, 0, days - 1);
    if(const int groups = GetMaxGroupCnt()) // a table without rows sets nobody back
        ClampTo(CurrentGroup, 1, groups);
    ClampTime(lastSignInDay);
}

bool ActivitySignIn::CanPopWindow() const
{
    // A claim that lies more than a day ahead was made with a wrong clock and must not block the gift until then.
    const int passed = GameUtils::DaySince1970(TimeComponent::Now()) - GameUtils::DaySince1970(TimeComponent::GetDateTime(lastSignInDay));
    // Day numbers are compared, not spans of 24 hours. 0 means claimed today, and -1, a claim
    // dated tomorrow, still blocks.
    return passed > 0 || passed < -1;
}

std::vector<const Activity_SignInInfo *> ActivitySignIn::GetCurrentGroupInfo() const { return GiftsOf(CurrentGroup); }

// The result of Find can be dereferenced because GiftsOf keeps only rows whose reward set exists.
std::vector<RewardCounts> ActivitySignIn::GetRewardList() const
{
    std::vector<RewardCounts> rewards;
    for(const Activity_SignInInfo *row : GetCurrentGroupInfo())
        rewards.push_back(GetRewardTypeCnt(*GameEntry::ConfigManager().rewardSetInfoDic->Find(row->RewardSetID)));
    return rewards;
}

// Numbers above the row count are ignored: among 15 rows, one stray group 900 beside groups 1 and
// 2 still gives 2, and Load does not loop to 900.
int ActivitySignIn::GetMaxGroupCnt() const
{
    const auto &rows = *GameEntry::ConfigManager().activity_SignInInfo;
    int last = 0;
    for(const auto &[id, row] : rows)
        if(row.Group <= int(rows.Size())) // they are counted from 1
            last = std::max(last, row.Group);
    return last;
}

void ActivitySignIn::AddCurrentProgress(int count)
{
    CurrentProgress += count;
    // After the seventh gift of group 3 of 3, progress 6 + 1 = 7 gives group 3 % 3 + 1 = 1 and
    // progress 0.
    if(CurrentProgress >= days)
        CurrentGroup = CurrentGroup % std::max(GetMaxGroupCnt(), 1) + 1;
    CurrentProgress %= days;
    SaveToLocal();
}

void ActivitySignIn::ReceiveSignReward()
{
    const auto rows = GetCurrentGroupInfo();
    if(!CanPopWindow() || rows.empty())
        return;
    GameEntry::DataManager().AddRewardSet(rows[std::size_t(CurrentProgress)]->RewardSetID, "签到奖励", int(ActivityType::SignIn));
    // The time must be set before AddCurrentProgress, which saves. Otherwise the saved record
    // would lack this claim, and a restart could offer another gift the same day.
    lastSignInDay = TimeComponent::Ts();
    AddCurrentProgress(1);
}
