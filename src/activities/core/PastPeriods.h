#pragma once
#include "frame/PlayerSettingEnum.h"

// The records of the last few periods of each kind of activity, apart from the running one. A wrong date can end a period too early. When
// it runs again, it goes on with the record that was kept here.
namespace PastPeriods
{
void Keep(const PlayerSetting<std::string> &saveKey, const std::string &period, const std::string &record);
std::string Find(const PlayerSetting<std::string> &saveKey, const std::string &period); // "" if none was kept

// For the activities of the calendar, whose periods have no names. Any moment of a period stands for it.
void Keep(const PlayerSetting<std::string> &saveKey, std::int64_t moment); // keeps what is saved
// Saves what was kept of the period between these times. Returns false if nothing was.
bool Restore(const PlayerSetting<std::string> &saveKey, std::int64_t begin, std::int64_t end);
}

// An activity whose record belongs to one period of the calendar. It calls ChangePeriod when it finds itself in another one.
class PeriodRecord
{
protected:
    ~PeriodRecord() = default;

    // Pays what the record owes, keeps it, and goes on with what was kept of the new period, or else starts that. `moment` lies in the
    // record's own period, the new one between `begin` and `end`.
    void ChangePeriod(const PlayerSetting<std::string> &saveKey, std::int64_t moment, std::int64_t begin, std::int64_t end);

private:
    virtual void PayOwed() {}      // grants rewards that are earned but not taken, and saves that
    virtual void ReadRecord() = 0; // from the save
    virtual void StartPeriod() = 0;
};
