#pragma once
#include "data/config/ConfigManager.h"

// Finds the festival that is running.
class FestivalManager
{
public:
    void InitFestivalManager() { FestivalInfoInited = true; } // called once the tables are up to date; until then there is no festival

    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode) const; // now; null: none
    const FestivalInfo *GetFestivalInfoByModeType(ModeType mode, std::int64_t timeStamp) const;

private:
    bool FestivalInfoInited = false;
    GameEntry::Registered<FestivalManager> registered{*this};
};
