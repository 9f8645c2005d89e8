#pragma once
#include "activities/daily/DailyRecordString.h"
#include "frame/PlayerSettingEnum.h"
#include <optional>

namespace PlayerSettingEnum
{
inline constexpr Text ActivityDailyChallenge = Record("ActivityDailyChallenge");
inline constexpr Text ActivityDailyChallengeNew = Record("ActivityDailyChallengeNew");
}

// The saved and uploaded records of the daily challenge.

inline constexpr const char *zeroDate = "0001-01-01T00:00:00"; // stands for "no date"

std::string WriteStoredDate(CalendarDay date);
// Reads "2024-01-31" or "31/01/2024", with or without a time. Empty for the zero date and for any other text.
std::optional<CalendarDay> ReadStoredDate(std::string_view text);

// What the current and the legacy records have in common.
struct DailyChallengeProgress
{
    std::map<std::string, int> MonthlyCompleteCountDic; // wins by month: "202401"
    std::map<std::string, int> MonthlyRewardCountDic;   // boxes paid by month
    bool DailyTipPropted = false;                       // the player has seen the guide
    std::string DailyRecordString = "StringNew";

    void ClampValues();
    static void Members(auto &&member)
    {
        member("MonthlyCompleteCountDic", &DailyChallengeProgress::MonthlyCompleteCountDic);
        member("MonthlyRewardCountDic", &DailyChallengeProgress::MonthlyRewardCountDic);
        member("DailyTipPropted", &DailyChallengeProgress::DailyTipPropted);
        member("DailyRecordString", &DailyChallengeProgress::DailyRecordString);
    }
};

struct ActivityDailyChallengeServerDataNew : DailyChallengeProgress
{
    bool HasChangeSaveJson = false; // the legacy record has been moved into this one

    static void Members(auto &&member)
    {
        DailyChallengeProgress::Members(member);
        member("HasChangeSaveJson", &ActivityDailyChallengeServerDataNew::HasChangeSaveJson);
    }
};

struct ActivityDailyChallengeLocalDataNew : ActivityDailyChallengeServerDataNew
{
    std::string PassDate = zeroDate; // a won day that is not paid yet

    static void Members(auto &&member)
    {
        ActivityDailyChallengeServerDataNew::Members(member);
        member("PassDate", &ActivityDailyChallengeLocalDataNew::PassDate);
    }
};

struct ActivityDailyChallengeServerData : DailyChallengeProgress
{
    std::string PassDate = zeroDate;

    static void Members(auto &&member)
    {
        DailyChallengeProgress::Members(member);
        member("PassDate", &ActivityDailyChallengeServerData::PassDate);
    }
};

// The legacy record. It is still loaded, uploaded and restored, so that its days can move into the current record once.
struct ActivityDailyChallenge : ActivityDailyChallengeServerData
{
    int SaveNum = 1;

    void Init() { *this = {}; }
    void SaveToLocal() const;
    std::string DataToString() const;
    void SyncToLocal(const std::string &text);
    DailyLevelRecords ReadRecords() const; // skips the entries that cannot be read

    static void Members(auto &&member)
    {
        ActivityDailyChallengeServerData::Members(member);
        member("SaveNum", &ActivityDailyChallenge::SaveNum);
    }
};
