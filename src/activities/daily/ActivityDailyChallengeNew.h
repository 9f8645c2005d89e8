#pragma once
#include "activities/core/Activity.h"
#include "activities/core/LevelHosts.h"
#include "activities/daily/DailyChallengeData.h"
#include "frame/ResBundleEnum.h"
#include <array>

// The daily challenge: one extra level for each calendar day. A missed day is unlocked by a video. Every win pays coins and counts towards
// the four boxes of that day's month. Wins are paid when the calendar screen next opens.
class ActivityDailyChallengeNew final : public Activity, public DailyHost
{
public:
    static constexpr std::array<int, 4> boxThresholds = {1, 3, 10, 28}; // wins in one month
    static constexpr CalendarMonth firstMonth = std::chrono::year(2023) / 1;

    ActivityDailyChallengeLocalDataNew Data;
    DailyLevelRecords DailyLevelRecordDic; // Data.DailyRecordString, decoded

    // ---- Activity ----

    ActivityType GetActivityType() const override { return ActivityType::DailyChallenge; }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityDaily}; }
    void Load() override;
    void PostLoginCheck() override { CheckInfo(); }
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityDailyChallengeNew, Data); }

    // ---- DailyHost ----

    bool IsWatchAd(const DateTime &date) const override;
    void SetWatchAd(const DateTime &date) override;
    void DailyGameVictory(const DateTime &date) override;
    void OpenCalendar() override;

    // ---- days and months ----

    static CalendarDay ToDay(const DateTime &date);
    static CalendarMonth MonthOf(CalendarDay date) { return date.year() / date.month(); }
    static CalendarDay Today();
    static std::vector<CalendarDay> GetThisMonthDays(CalendarMonth month);
    static std::string GetMonthString(int month);       // the text key of its name
    static std::string GetMonthStringInGame(int month); // of its short name, for the level's title

    DailyLevelRecord GetDailyLevelRecord(CalendarDay date) const;
    bool CanPlay(CalendarDay date) const { return date <= Today() && !GetDailyLevelRecord(date).IsPassed; }
    bool NeedsVideo(CalendarDay date) const;
    int GetThisMonthCompleteCount(CalendarMonth month) const;
    int GetThisMonthRewardCount(CalendarMonth month) const;                // boxes are paid in order, so this is also the next box
    static std::vector<int> GetThisMonthRewardIdList(CalendarMonth month); // the boxes' reward sets; empty if the table lacks the month

    // ---- paying ----

    struct Box
    {
        int index = 0, rewardId = 0;
    };
    struct Payment
    {
        CalendarDay day;
        int coins = 0;
        std::vector<Box> boxes;
    };
    bool CheckPassDate() const { return ReadStoredDate(Data.PassDate).has_value(); }
    // Grants the coins of the won day and every box that its month has reached, in one step. Empty if no win is waiting.
    std::optional<Payment> PayPassedDay();

    void UpdateTipPropted();

    // ---- the server's copy ----

    std::string DataToString();
    void SyncToLocal(const std::string &text);

private:
    void CheckInfo();
    void MoveLegacyData();
    void ConvertStringToData();
    void SaveToLocalAndServer();
    void UpdateMothlyCount(CalendarMonth month);
    void UpdateMothlyReward(CalendarMonth month);
    void ClearPassDate();
    std::vector<Box> PayBoxes(CalendarMonth month);

    ActivityDailyChallenge legacy;
    bool hasSyncToLocal = false; // the records were uploaded or restored in this session, so the legacy one is up to date
};
