#pragma once
#include "data/player/PlayerRecord.h"
#include "engine/base/Log.h"

// ReadJson for the activities that warn when they have to start with a fresh record.
template <class T> bool ReadJsonOrWarn(std::string_view activity, const PlayerSetting<std::string> &setting, T &record)
{
    if(ReadJson(setting, record))
        return true;
    Log::Warning("Catch Read {0} Error {1}", activity, ReadText(setting).empty() ? "(nothing is stored)" : "(the record is unreadable)");
    return false;
}
