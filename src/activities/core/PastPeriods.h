#pragma once
#include "frame/PlayerSettingEnum.h"

// The records of the last few periods of each kind of activity, apart from the running one. A wrong date can end a period too early. When
// it runs again, it goes on with the record that was kept here.
namespace PastPeriods
{
void Keep(const PlayerSetting<std::string> &saveKey, const std::string &period, const std::string &record);
std::string Find(const PlayerSetting<std::string> &saveKey, const std::string &period); // "" if none was kept
}
