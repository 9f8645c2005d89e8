#include "game/flow/FestivalRoom.h"
#include "data/config/FestivalManager.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/GameInfo.h"
#include "engine/base/Text.h"
#include "frame/PlayerSettingComponent.h"

using namespace PlayerSettingEnum;

static const FestivalInfo *GetBgModelFestivalInfo() { return GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::BGModel); }

std::string FestivalRoom::GetFestivalBgModelName(int level)
{
    const FestivalInfo *const festival = GetBgModelFestivalInfo();
    if(!festival || level < ToInteger(festival->level))
        return "";
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    if(settings.ReadSetting(lastFestivalChangeBgModeId) != festival->id) // a new one begins from the start
    {
        settings.SaveSetting(lastFestivalChangeBgModeId, festival->id);
        settings.SaveSetting(currentFestivalChangeBgModeCount, 0);
    }
    return settings.ReadSetting(currentFestivalChangeBgModeCount) < ToInteger(festival->Last) ? festival->BGModelName : "";
}

void FestivalRoom::AddFestivalBgModelCount()
{
    const FestivalInfo *const festival = GetBgModelFestivalInfo();
    if(!festival)
        return;
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const int next = settings.ReadSetting(currentFestivalChangeBgModeCount) + 1;
    const int cycle = int(ToInteger(festival->Last) + ToInteger(festival->CD));
    settings.SaveSetting(currentFestivalChangeBgModeCount, cycle > 0 ? next % cycle : next);
}

void FestivalRoom::Furnish(GameInfo &levelInfo, const std::string &room)
{
    constexpr std::string_view prefix = "Room";
    const std::string variant = room.starts_with(prefix) ? room.substr(prefix.size()) : "";
    levelInfo.BgMode = room;
    levelInfo.shelfMaterial = "ShelfWood" + variant;
    levelInfo.shelfLineMaterial = "ShelfWoodEdge" + variant;
    levelInfo.dropShelfName = "xialuo_full" + variant;
    levelInfo.BoxMode = "box1" + variant;
}
