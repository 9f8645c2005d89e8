/*
 * Records the first start and the recent days of play; CheckDay moves the record to today, at
 * launch or when the week is read on another day.
 */
#include "data/AnalysisData.h"
#include "frame/TimeComponent.h"

void AnalysisData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AnalysisData, *this); }

void AnalysisData::OnClientLunch()
{
    if(!RegisterTs)
        RegisterTs = TimeComponent::Ts();
    CheckDay();
    SaveToLocal();
}

void AnalysisData::CheckDay()
{
    const int today = TimeComponent::DaySince1970(TimeComponent::Now());
    LastLoginDayRecord = LastLoginDay ? std::max(today - LastLoginDay, 0) : 0;
    LastLoginDay = today;
    // On day 100, days 94 to 99 stay. Today is removed too, so adding it below makes no duplicate.
    std::erase_if(WeekLoginInfo, [&](int day) { return day < today - 6 || day >= today; });
    WeekLoginInfo.push_back(today);
}

const std::vector<int> &AnalysisData::GetWeekLoginInfo()
{
    if(TimeComponent::DaySince1970(TimeComponent::Now()) != LastLoginDay)
    {
        CheckDay();
        SaveToLocal();
    }
    return WeekLoginInfo;
}
