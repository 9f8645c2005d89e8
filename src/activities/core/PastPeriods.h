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
