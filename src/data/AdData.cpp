/*
 * Saves the level that gates interstitials, tells whether the player has reached it, and reports
 * ad clicks while the pig cannot be bought.
 */
#include "data/AdData.h"
#include "data/ActivityAnswers.h"
#include "data/DataManager.h"
#include "data/LevelData.h"
#include "platform/AnalysisHelper.h"

void AdData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AdData, *this); }
bool AdData::ShuShuCanInterAd() const
{
    // With 20 stored, level 19 gives false and level 20 gives true.
    return ShuShuInterAdLevel == 0 || GameEntry::DataManager().LevelData.levelIndex >= ShuShuInterAdLevel;
}

void AdData::TraceAdAdactivity(bool isProactive, const std::string &position) const
{
    if(!GameEntry::DataManager().activities->PigCanBeBought())
        AnalysisHelper::TraceEventWithData("adactivity_click", {{"if_proactive", isProactive}, {"act_positon", position}});
}
