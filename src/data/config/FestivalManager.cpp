/*
 * Finds the first festival of a mode whose period contains a given time, by default the current
 * one, once initialisation has been signalled.
 */
#include "data/config/FestivalManager.h"
#include "data/tables/FestivalInfo.h"
#include "engine/base/Log.h"
#include "frame/TimeComponent.h"

const FestivalInfo *FestivalManager::GetFestivalInfoByModeType(ModeType mode) const
{
    return GetFestivalInfoByModeType(mode, TimeComponent::Ts());
}

const FestivalInfo *FestivalManager::GetFestivalInfoByModeType(ModeType mode, std::int64_t timeStamp) const
{
    if(!FestivalInfoInited)
    {
        Log::Warning("FestivalInfo is not inited");
        return nullptr;
    }
    // Rows without a parsed period start at -1 and are passed over; both ends of a period belong
    // to it.
    for(const auto &[festival, start, end] : GameEntry::ConfigManager().FestivalInfoDecoratorDic())
        if(festival->ModeType == int(mode) && start > 0 && start <= timeStamp && timeStamp <= end)
            return festival;
    return nullptr;
}
