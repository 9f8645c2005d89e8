#pragma once
#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"

// ReadJson for the activities that log why they start with a fresh record.
template <class T> bool ReadJsonOrWarn(std::string_view activity, const PlayerSetting<std::string> &setting, T &record)
{
    if(ReadJson(setting, record))
        return true;
    if(ReadText(setting).empty()) // a new player, or a new activity
        Log::Info("Catch Read {0} Error (nothing is stored)", activity);
    else
        Log::Warning("Catch Read {0} Error (the record is unreadable)", activity);
    return false;
}
