/*
 * Copies the designers' table into a dictionary by name and from there into the fields, then lets
 * the player's test groups override some prices. A missing row is logged and leaves its field as
 * it was. The second half switches the developers' test mode, which needs an access code in this
 * run as well as a saved setting.
 */
#include "data/player/GameConfigData.h"
#include "data/config/ConfigManager.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/tables/GameConfigInfo.h"
#include "engine/base/Log.h"
#include "frame/GameTypes.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"

void GameConfigData::Init()
{
    // Names from an earlier table must not survive a second Init.
    gameConfigDic.clear();
    for(const auto &[id, row] : *GameEntry::ConfigManager().gameConfigInfoDic)
        if(!gameConfigDic.insert_or_assign(row.FieldName, row.LevelNum).second)
            Log::Error("GameConfigInfo: {0} is defined twice, using row {1}", row.FieldName, id);
    // The field's present value is the fallback, so on a repeated Init a missing row keeps the
    // last value read, not the default in the class.
    Members([this](const char *name, auto member) { this->*member = Row(name, int(this->*member)); });
    SetGroupPrices();
}

int GameConfigData::Row(const std::string &name, int otherwise) const
{
    if(const auto row = gameConfigDic.find(name); row != gameConfigDic.end())
        return row->second;
    Log::Error("GameConfigInfo: no row {0}, using {1}", name, otherwise);
    return otherwise;
}

void GameConfigData::SetGroupPrices()
{
    const ClassifyData &groups = GameEntry::DataManager().ClassifyData;
    // A tested RefreshPropCost is read from the row "RefreshPropCostTest", otherwise from
    // "RefreshPropCost". If the row is missing, the price stays as it is. Reading the plain row
    // again restores the normal price when a player leaves the group.
    const auto set = [this](const std::string &name, bool isTested, int &price) { price = Row(isTested ? name + "Test" : name, price); };
    set("RefreshPropCost", groups.IsRefreshPriceVariation(), RefreshPropCost);
    set("LevelReborn1Cost", groups.IsResurrectionPriceVariation(), LevelReborn1Cost);
    set("LevelReborn2Cost", groups.IsResurrectionPriceVariation(), LevelReborn2Cost);
    set("LevelReborn3Cost", groups.IsResurrectionPriceVariation(), LevelReborn3Cost);
    set("LevelReborn4Cost", groups.IsResurrectionPriceVariation(), LevelReborn4Cost);
    set("LevelReborn5Cost", groups.IsResurrectionPriceVariation(), LevelReborn5Cost);
}

int GameConfigData::GetPropCost(PropType prop) const
{
    switch(prop)
    {
    case PropType::Tip:
        return TipPropCost;
    case PropType::Revert:
        return RevertPropCost;
    case PropType::Refresh:
        return GetRefreshPropCost();
    case PropType::StopTime:
        return StopTimePropCost;
    case PropType::AddOneTile:
        return AddOneTileCost;
    default:
        return 0;
    }
}

int GameConfigData::GetRebornCost(int levelFailedCount) const
{
    const int costs[] = {LevelReborn1Cost, LevelReborn2Cost, LevelReborn3Cost, LevelReborn4Cost};
    // Two failures cost costs[1], which is 120 by default. Five or more, and also 0, cost
    // LevelReborn5Cost.
    return levelFailedCount >= 1 && levelFailedCount <= 4 ? costs[levelFailedCount - 1] : LevelReborn5Cost;
}

// ---- developers ----

void GameConfigData::AllowClientTest(std::string code)
{
    accessCode = std::move(code);
    // The mode may have been saved in an earlier run but counts only with a code, so the clock is
    // told again once the code is known.
    GameEntry::TimeComponent().SetClientTestMode(ClientTestMode());
}

bool GameConfigData::ClientTestMode() const
{
    return !accessCode.empty() && GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ClientTestMode);
}

std::string GameConfigData::OpenClientTest()
{
    if(accessCode.empty())
        return "";
    if(ClientTestMode())
        return "Already In Test Mode";
    WaitForOpen = true;
    TapCount = 5;
    return "";
}

std::string GameConfigData::OnCountTap()
{
    // Taps count only after OpenClientTest. From 5, the first four leave 4, 3, 2 and 1 and return
    // nothing; the fifth reaches 0 and goes on.
    if(!WaitForOpen || --TapCount > 0)
        return "";
    // Saved so that the mode lasts beyond this run, while the next line makes the clock follow it
    // at once.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ClientTestMode, true);
    GameEntry::TimeComponent().SetClientTestMode(true);
    return "Enter Test Mode";
}
