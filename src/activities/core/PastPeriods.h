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

// An activity of the calendar whose record belongs to one period. It calls ChangePeriod when it finds itself in another one.
class PeriodRecord
{
protected:
    ~PeriodRecord() = default;

    // Pays what the old period owes, keeps its record, and goes on with what was kept of the new one or starts it. `moment` is any time of
    // the old period, the new one lies between `begin` and `end`.
    void ChangePeriod(const PlayerSetting<std::string> &saveKey, std::int64_t moment, std::int64_t begin, std::int64_t end);

private:
    virtual void PayOwed() {}       // must save
    virtual void ReadRecord() = 0;  // reads what is saved
    virtual void StartPeriod() = 0; // the old record is still there
};
