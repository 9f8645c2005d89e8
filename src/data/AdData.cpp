#include "data/AdData.h"
#include "data/DataManager.h"
#include "data/LevelData.h"

void AdData::SaveToLocal() const { SaveJson(PlayerSettingEnum::AdData, *this); }
bool AdData::ShuShuCanInterAd() const
{
    return ShuShuInterAdLevel == 0 || GameEntry::DataManager().LevelData.levelIndex >= ShuShuInterAdLevel;
}
