/*
 * Keeps track of which daily levels were won or unlocked by video, counts wins per month, and pays
 * for them. DailyGameVictory records a win and notes its date; PayPassedDay later pays the coins
 * and any monthly boxes that have come due, then clears the date. The days are edited in
 * DailyLevelRecordDic but stored as a string in Data, so changes to them must be followed by
 * SaveToLocalAndServer. An older record is merged in once, by CheckInfo.
 */
#include "activities/daily/ActivityDailyChallengeNew.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/DailyActivityReward.h"
#include "engine/base/Text.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include <algorithm>

static const RegisterActivity<ActivityDailyChallengeNew> activity(LoadOrder::DailyChallenge);

// March 2024 gives 2024 * 100 + 3, the key "202403".
static std::string MonthKey(CalendarMonth month) { return std::to_string(int(month.year()) * 100 + int(unsigned(month.month()))); }

static int CountOf(const std::map<std::string, int> &counts, CalendarMonth month)
{
    const auto found = counts.find(MonthKey(month));
    return found == counts.end() ? 0 : found->second;
}

// ---- loading and saving ----

void ActivityDailyChallengeNew::Load()
{
    ReadJson(PlayerSettingEnum::ActivityDailyChallengeNew, Data);
    ReadJson(PlayerSettingEnum::ActivityDailyChallenge, legacy);
    ConvertStringToData();

    AsyncPlayerData &saved = GameEntry::NetManager().User().Saved;
    saved.Add(
        "ActivityDailyString", [this] { return legacy.DataToString(); },
        [this](const std::string &text) {
            legacy.SyncToLocal(text);
            hasSyncToLocal = true;
        });
    saved.Add(
        "ActivityDailyStringNew", [this] { return DataToString(); }, [this](const std::string &text) { SyncToLocal(text); });
}

void ActivityDailyChallengeNew::CheckInfo()
{
    // The merge waits for hasSyncToLocal, so that an old record restored from the server can still
    // be included. An upload request sets that flag as well.
    if(!Data.HasChangeSaveJson && hasSyncToLocal)
        MoveLegacyData();
    SaveToLocalAndServer();
}

// The records are merged, because the player may have won days before the first contact with the server.
void ActivityDailyChallengeNew::MoveLegacyData()
{
    // The larger count is taken and not the sum, since both records may count the same wins: 5 and
    // 3 give 5.
    for(const auto counts : {&DailyChallengeProgress::MonthlyCompleteCountDic, &DailyChallengeProgress::MonthlyRewardCountDic})
        for(const auto &[month, count] : legacy.*counts)
            (Data.*counts)[month] = std::max((Data.*counts)[month], count);
    for(const auto &[date, record] : legacy.ReadRecords())
    {
        DailyLevelRecordDic[date].IsWatchAd |= record.IsWatchAd;
        DailyLevelRecordDic[date].IsPassed |= record.IsPassed;
    }
    if(!CheckPassDate())
        Data.PassDate = legacy.PassDate;
    Data.DailyTipPropted |= legacy.DailyTipPropted;
    // Keeps CheckInfo from merging again. The merged days are still only in DailyLevelRecordDic
    // here, and CheckInfo encodes and saves them after this method returns.
    Data.HasChangeSaveJson = true;
    legacy.Init();
    legacy.SaveToLocal();
}

// Replaces all days in memory, so a change that has not been encoded yet would be lost.
void ActivityDailyChallengeNew::ConvertStringToData()
{
    DailyLevelRecordDic = DailyRecordString::DecompressWithRLE(Data.DailyRecordString);
}

void ActivityDailyChallengeNew::SaveToLocalAndServer()
{
    Data.DailyRecordString = DailyRecordString::CompressWithRLE(DailyLevelRecordDic);
    SaveToLocal();
}

std::string ActivityDailyChallengeNew::DataToString()
{
    hasSyncToLocal = true;
    return Json::Write<ActivityDailyChallengeServerDataNew>(Data);
}

// Decodes at once. Otherwise the next save would write the old days over the restored ones.
void ActivityDailyChallengeNew::SyncToLocal(const std::string &text)
{
    // Set for an empty text too: the answer has arrived, even if it holds nothing to restore and
    // the local record stays.
    hasSyncToLocal = true;
    if(text.empty())
        return;
    Json::Read<ActivityDailyChallengeServerDataNew>(text, Data);
    ConvertStringToData();
    SaveToLocal();
}

void ActivityDailyChallengeNew::UpdateTipPropted()
{
    Data.DailyTipPropted = true;
    SaveToLocalAndServer();
}

// ---- levels ----

bool ActivityDailyChallengeNew::IsWatchAd(const DateTime &date) const { return GetDailyLevelRecord(ToDay(date)).IsWatchAd; }

void ActivityDailyChallengeNew::SetWatchAd(const DateTime &date)
{
    DailyLevelRecordDic[ToDay(date)].IsWatchAd = true;
    SaveToLocalAndServer();
}

// Call once for each day won, because the month's count rises on every call. PassDate holds a
// single day, so PayPassedDay must run before the next win, or the earlier day's coins are not
// paid.
void ActivityDailyChallengeNew::DailyGameVictory(const DateTime &date)
{
    const CalendarDay day = ToDay(date);
    DailyLevelRecordDic[day].IsPassed = true;
    UpdateMothlyCount(MonthOf(day));
    Data.PassDate = WriteStoredDate(day);
    SaveToLocalAndServer();
}

void ActivityDailyChallengeNew::OpenCalendar() { GameEntry::UIManager().OpenUI(UISortingOrder::DailyActivityUI_UIView); }

// ---- days and months ----

CalendarDay ActivityDailyChallengeNew::ToDay(const DateTime &date) { return std::chrono::year(date.year) / date.month / date.day; }
CalendarDay ActivityDailyChallengeNew::Today() { return ToDay(TimeComponent::Now()); }

std::vector<CalendarDay> ActivityDailyChallengeNew::GetThisMonthDays(CalendarMonth month)
{
    std::vector<CalendarDay> days;
    // An invalid date ends the loop: February gives 28 days in 2023 and 29 in 2024.
    for(int day = 1; (month / day).ok(); ++day)
        days.push_back(month / day);
    return days;
}

std::string ActivityDailyChallengeNew::GetMonthString(int month)
{
    static constexpr const char *names[] = {"January", "February", "March",     "April",   "May",      "June",
                                            "July",    "August",   "September", "October", "November", "December"};
    return names[month >= 1 && month <= 12 ? month - 1 : 0];
}

// The suffix keeps the short form distinct from the full one even for May, whose first three
// letters are the whole name.
std::string ActivityDailyChallengeNew::GetMonthStringInGame(int month) { return GetMonthString(month).substr(0, 3) + "短"; }

DailyLevelRecord ActivityDailyChallengeNew::GetDailyLevelRecord(CalendarDay date) const
{
    const auto found = DailyLevelRecordDic.find(date);
    return found == DailyLevelRecordDic.end() ? DailyLevelRecord() : found->second;
}

// Today's level is free. Another day needs one video, which SetWatchAd remembers, unless DailyNoAd
// lifts the requirement.
bool ActivityDailyChallengeNew::NeedsVideo(CalendarDay date) const
{
    return date != Today() && !GetDailyLevelRecord(date).IsWatchAd && !GameEntry::DataManager().PlayerGameData.DailyNoAd;
}

int ActivityDailyChallengeNew::GetThisMonthCompleteCount(CalendarMonth month) const { return CountOf(Data.MonthlyCompleteCountDic, month); }
int ActivityDailyChallengeNew::GetThisMonthRewardCount(CalendarMonth month) const { return CountOf(Data.MonthlyRewardCountDic, month); }
void ActivityDailyChallengeNew::UpdateMothlyCount(CalendarMonth month) { ++Data.MonthlyCompleteCountDic[MonthKey(month)]; }
void ActivityDailyChallengeNew::UpdateMothlyReward(CalendarMonth month) { ++Data.MonthlyRewardCountDic[MonthKey(month)]; }

std::vector<int> ActivityDailyChallengeNew::GetThisMonthRewardIdList(CalendarMonth month)
{
    for(const auto &[id, row] : *GameEntry::ConfigManager().dailyActivityRewardDic)
        if(std::chrono::year(row.year) / row.month == month)
            return row.RewardSetID;
    return {};
}

// ---- paying ----

std::optional<ActivityDailyChallengeNew::Payment> ActivityDailyChallengeNew::PayPassedDay()
{
    const std::optional<CalendarDay> day = ReadStoredDate(Data.PassDate);
    if(!day)
        return {};
    DataManager &player = GameEntry::DataManager();
    // A negative value in the configuration must not take coins away.
    const int coins = std::max(player.GameConfigData.GoldRewardPerDailyLevel, 0);
    player.AddProp({{RewardType::GoldCnt, coins}}, "每日通关");
    // Boxes are paid before ClearPassDate, whose save also stores the raised reward count.
    // PayBoxes does not save by itself.
    const Payment payment{*day, coins, PayBoxes(MonthOf(*day))};
    ClearPassDate();
    return payment;
}

// A box without a reward set stays closed, and is paid with the month's next win once the table has one.
std::vector<ActivityDailyChallengeNew::Box> ActivityDailyChallengeNew::PayBoxes(CalendarMonth month)
{
    const std::vector<int> rewardIds = GetThisMonthRewardIdList(month);
    const int wins = GetThisMonthCompleteCount(month);
    std::vector<Box> paid;
    // The number of boxes already paid is also the index of the next one, so boxes must be paid in
    // order without gaps. If the first thresholds were 5 and 10, a month with 10 wins and no box
    // paid would get boxes 0 and 1 in one call.
    for(int box = GetThisMonthRewardCount(month); box < int(boxThresholds.size()) && wins >= boxThresholds[box]; ++box)
    {
        const int rewardId = box < int(rewardIds.size()) ? rewardIds[box] : -1;
        if(!GameEntry::DataManager().AddRewardSet(rewardId, "每日挑战", int(GetActivityType())))
            break;
        // Counted only after the reward was added, so a box that could not be paid remains the
        // next in line.
        UpdateMothlyReward(month);
        paid.push_back({box, rewardId});
    }
    return paid;
}

void ActivityDailyChallengeNew::ClearPassDate()
{
    Data.PassDate = zeroDate;
    SaveToLocalAndServer();
}
