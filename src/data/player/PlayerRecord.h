#pragma once
#include "data/player/Json.h"
#include "engine/base/Task.h"
#include "frame/PlayerSettingEnum.h"

// What the player's records have in common. A record is plain data until it was read; only then it listens to what happens.

void SaveText(const PlayerSetting<std::string> &setting, const std::string &text);
std::string ReadText(const PlayerSetting<std::string> &setting); // "" when nothing was ever saved
void KeepUnreadable(const PlayerSetting<std::string> &setting, const std::string &text, const std::string &reason);

template <class T> void SaveJson(const PlayerSetting<std::string> &setting, const T &record) { SaveText(setting, Json::Write(record)); }

// False when there is none that can be read: the record is as it was made. What could not be read, in whole or in part, is kept under a
// second key, since the record will be saved again.
template <class T> bool ReadJson(const PlayerSetting<std::string> &setting, T &record)
{
    const std::string text = ReadText(setting);
    if(text.empty())
        return false;
    try
    {
        for(const std::string &misfit : Json::Read(text, record))
            KeepUnreadable(setting, text, misfit);
        return true;
    }
    catch(const std::runtime_error &error)
    {
        KeepUnreadable(setting, text, error.what());
        return false;
    }
}

// A record or an activity with something that runs out. The hub has it look at the clock once a second, and when the app comes back.
class ITime
{
public:
    virtual ~ITime() = default;
    virtual void CheckInfo() = 0;
    virtual void TimeCountDown() { CheckInfo(); } // once a second

    Task<> TimeCoroutine; // the hub's
};
