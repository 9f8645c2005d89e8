#pragma once
#include "data/config/ConfigManager.h"

// Finds the festival that is running.
class FestivalManager
{
public:
    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode) const; // now; null: none
    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode, std::int64_t timeStamp) const;

private:
    GameEntry::Registered<FestivalManager> registered{*this};
};
