#include "data/player/AdData.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/ports/ActivityAnswers.h"
#include "platform/analytics/AnalysisHelper.h"

void AdData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AdData, *this); }
bool AdData::ShuShuCanInterAd() const
{
    return ShuShuInterAdLevel == 0 || GameEntry::DataManager().LevelData.levelIndex >= ShuShuInterAdLevel;
}

void AdData::TraceAdAdactivity(bool isProactive, const std::string &position) const
{
    if(!GameEntry::DataManager().activities->PigCanBeBought())
        AnalysisHelper::TraceEventWithData("adactivity_click", {{"if_proactive", isProactive}, {"act_positon", position}});
}
