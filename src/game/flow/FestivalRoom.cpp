/*
 * Decides from the festival row for the BGModel mode whether a level gets the festival background,
 * and rewrites a level's material names to match a room. Two saved settings carry the state
 * between levels: the id of the festival last applied and a count of wins within its cycle. Asking
 * for the name resets both when the active festival has changed, and each counted win moves the
 * cycle on.
 */
#include "game/flow/FestivalRoom.h"
#include "data/config/FestivalManager.h"
#include "data/tables/FestivalInfo.h"
#include "data/tables/GameInfo.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"

using namespace PlayerSettingEnum;

static const FestivalInfo *GetBgModelFestivalInfo() { return GameEntry::FestivalManager().GetFestivalInfoByModeType(ModeType::BGModel); }

static void InitFestivalChangeBgMode(const FestivalInfo &festival)
{
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    settings.SaveSetting(lastFestivalChangeBgModeId, festival.id);
    settings.SaveSetting(currentFestivalChangeBgModeCount, 0);
}

std::string FestivalRoom::GetFestivalBgModelName(int level)
{
    const FestivalInfo *const festival = GetBgModelFestivalInfo();
    if(!festival)
        Log::Debug("未读到节日表");
    if(!festival || level < ToInteger(festival->level))
        return "";
    Log::Debug("读到节日表");
    const PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    // The count belongs to one festival, so another id starts again at 0.
    if(settings.ReadSetting(lastFestivalChangeBgModeId) != festival->id)
        InitFestivalChangeBgMode(*festival);
    // With Last 3 and CD 2, counts 0 to 2 give the festival room, and 3 and 4 the level's own.
    if(settings.ReadSetting(currentFestivalChangeBgModeCount) >= ToInteger(festival->Last))
        return "";
    Log::Debug("返回节日表背景名:{0}", festival->BGModelName);
    return festival->BGModelName;
}

void FestivalRoom::AddFestivalBgModelCount()
{
    const FestivalInfo *const festival = GetBgModelFestivalInfo();
    if(!festival)
        return;
    PlayerSettingComponent &settings = GameEntry::PlayerSettingComponent();
    const int next = settings.ReadSetting(currentFestivalChangeBgModeCount) + 1;
    // With Last 3 and CD 2, the win at count 4 gives 5 % 5 = 0, and the festival room returns. A
    // cycle of 0 cannot be a divisor, so the count then simply grows.
    const int cycle = int(ToInteger(festival->Last) + ToInteger(festival->CD));
    settings.SaveSetting(currentFestivalChangeBgModeCount, cycle > 0 ? next % cycle : next);
}

void FestivalRoom::Furnish(GameInfo &levelInfo, const std::string &room)
{
    constexpr std::string_view prefix = "Room";
    // "Room3" leaves "3", which gives "ShelfWood3" and "box13". A name without the prefix leaves
    // "", so the base names are used.
    const std::string variant = room.starts_with(prefix) ? room.substr(prefix.size()) : "";
    levelInfo.BgMode = room;
    levelInfo.shelfMaterial = "ShelfWood" + variant;
    levelInfo.shelfLineMaterial = "ShelfWoodEdge" + variant;
    levelInfo.dropShelfName = "xialuo_full" + variant;
    levelInfo.BoxMode = "box1" + variant;
}
