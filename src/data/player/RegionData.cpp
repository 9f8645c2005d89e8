/*
 * Holds the player's region code and answers questions about it. The code is taken from the device
 * when none is stored, kept locally and exchanged with the server as JSON. A code from the server
 * overwrites the local one and is saved at once.
 */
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
    // The device is asked only while the code is empty, so a stored or restored region is not
    // replaced.
    if(CurRegionCode.empty())
    {
        CurRegionCode = GetRegionCode();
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

// The language index is sent as a constant 0, and SyncToLocal does not bring it back, as
// RegionData::Members names only the region code.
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

std::string RegionData::GetRegionCode() { return PlatformUtilityManager::GetRegionCode(); }

std::vector<std::string> RegionData::GetTrackAllRegion()
{
    std::vector<std::string> codes;
    for(const auto &[id, country] : GameEntry::ConfigManager().CountryRegionInfoDic.OrEmpty())
        if(country.TrackAll == 1)
            codes.push_back(country.RegionISOCode);
    return codes;
}

// The list is built from the table on each call, so keep the result when testing many players.
bool RegionData::IsTracked(const std::string &regionCode) { return std::ranges::count(GetTrackAllRegion(), regionCode) > 0; }
