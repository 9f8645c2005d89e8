#pragma once
#include "data/config/ConfigManager.h"

// Which festival is on.
class FestivalManager
{
public:
    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode) const; // now; null: none
    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode, std::int64_t timeStamp) const;

private:
    GameEntry::Registered<FestivalManager> registered{*this};
};
