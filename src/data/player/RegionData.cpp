#include "data/player/RegionData.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfig.h"
#include "data/tables/CountryRegionInfo.h"
#include "engine/base/Log.h"
#include "platform/device/PlatformUtilityManager.h"
#include <algorithm>

void RegionData::SaveToLocal() const { SaveJson(PlayerSettingEnum::RegionData, *this); }

void RegionData::CheckRegionCode()
{
    if(CurRegionCode.empty())
    {
        CurRegionCode = PlatformUtilityManager::GetRegionCode();
        SaveToLocal();
    }
    Log::Info("regionCode: {0}", CurRegionCode);
}

namespace
{
struct RegionDataServerData
{
    int CurLanguageIndex = 0;
    std::string CurRegionCode;

    static void Members(auto &&member)
    {
        member("CurLanguageIndex", &RegionDataServerData::CurLanguageIndex);
        member("CurRegionCode", &RegionDataServerData::CurRegionCode);
    }
};
}

std::string RegionData::DataToString() const { return Json::Write(RegionDataServerData{0, CurRegionCode}); }

void RegionData::SyncToLocal(const std::string &serverString)
{
    if(serverString.empty())
        return;
    Json::Read(serverString, *this);
    SaveToLocal();
}

bool RegionData::IsInADRegion() const
{
    return std::find(std::begin(GameConfig::ADRegion), std::end(GameConfig::ADRegion), CurRegionCode) != std::end(GameConfig::ADRegion);
}

bool RegionData::IsTracked(const std::string &regionCode)
{
    const auto &countries = *GameEntry::ConfigManager().CountryRegionInfoDic;
    return std::any_of(countries.begin(), countries.end(),
                       [&](const auto &country) { return country.second.TrackAll == 1 && country.second.RegionISOCode == regionCode; });
}
