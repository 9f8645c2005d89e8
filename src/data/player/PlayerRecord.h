#pragma once
#include "data/player/Json.h"
#include "engine/base/Task.h"
#include "frame/PlayerSettingEnum.h"

// Saving and loading of the player's records. A record subscribes to events only after it has been loaded.

void SaveText(const PlayerSetting<std::string> &setting, const std::string &text);
std::string ReadText(const PlayerSetting<std::string> &setting); // "" when nothing was ever saved
void KeepUnreadable(const PlayerSetting<std::string> &setting, const std::string &text, const std::string &reason);

template <class T> void SaveJson(const PlayerSetting<std::string> &setting, const T &record) { SaveText(setting, Json::Write(record)); }

// Returns false and leaves the record unchanged if nothing readable is stored. A text that is wholly or partly unreadable is backed up
// under another key, because the record will be overwritten. Calls the record's ClampValues(), if it has one: see Json.h.
template <class T> bool ReadJson(const PlayerSetting<std::string> &setting, T &record)
{
    const std::string text = ReadText(setting);
    if(text.empty())
        return false;
    try
    {
        for(const std::string &problem : Json::Read(text, record))
            KeepUnreadable(setting, text, problem);
        return true;
    }
    catch(const std::runtime_error &error)
    {
        KeepUnreadable(setting, text, error.what());
        return false;
    }
}

// A record or activity with a count-down. DataManager::StartTimeCountDown calls it once a second.
class ITime
{
public:
    virtual ~ITime() = default;
    virtual void CheckInfo() = 0;
    virtual void TimeCountDown() { CheckInfo(); } // once a second

    Task<> TimeCoroutine; // managed by DataManager
};
