/*
 * Copies the rows of the current GameConfigInfo table into the fields, matched by name, and picks
 * the prices that depend on the player's test group. Init has to run again after the table is
 * replaced, because lookups use the copy it makes. The rest guards the developers' test mode,
 * which needs an access code, a request to open it and then a run of taps.
 */
#include "data/config/GameConfigData.h"
#include "data/config/ConfigManager.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/tables/GameConfigInfo.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"

void GameConfigData::Init()
{
    gameConfigDic.clear();
    for(const auto &[id, row] : *GameEntry::ConfigManager().gameConfigInfoDic)
        if(!gameConfigDic.insert_or_assign(row.FieldName, row.LevelNum).second)
            Log::Error("GameConfigInfo: {0} is defined twice, using row {1}", row.FieldName, id);
    // A missing row keeps the field's present value, which after a second Init is the value read
    // before and not the default.
    Members([this](const char *name, auto member) { this->*member = Row(name, int(this->*member)); });
}

int GameConfigData::Row(const std::string &name, int otherwise) const
{
    if(const auto row = gameConfigDic.find(name); row != gameConfigDic.end())
        return row->second;
    Log::Error("GameConfigInfo: no row {0}, using {1}", name, otherwise);
    return otherwise;
}

int GameConfigData::GetRefreshPropCost()
{
    const bool variation = GameEntry::DataManager().ClassifyData.IsRefreshPriceVariation();
    return RefreshPropCost = Row(variation ? "RefreshPropCostTest" : "RefreshPropCost", RefreshPropCost);
}

int GameConfigData::GetRebornCost(int levelFailedCount)
{
    int *const costs[] = {&LevelReborn1Cost, &LevelReborn2Cost, &LevelReborn3Cost, &LevelReborn4Cost, &LevelReborn5Cost};
    // Counts of 1 to 4 have their own price and all others take the fifth: 3 reads
    // LevelReborn3Cost, 7 reads LevelReborn5Cost.
    const int which = levelFailedCount >= 1 && levelFailedCount <= 4 ? levelFailedCount : 5;
    const bool variation = GameEntry::DataManager().ClassifyData.IsResurrectionPriceVariation();
    int &cost = *costs[which - 1];
    return cost = Row(Format(variation ? "LevelReborn{0}CostTest" : "LevelReborn{0}Cost", which), cost);
}

// ---- developers ----

void GameConfigData::AllowClientTest(std::string code)
{
    accessCode = std::move(code);
    // A test mode saved in an earlier session resumes here, but only if the code is not empty.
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
    // The counter starts at 5, so four taps bring it to 1 and return nothing; the fifth brings it
    // to 0 and goes on.
    if(!WaitForOpen || --TapCount > 0)
        return "";
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ClientTestMode, true);
    GameEntry::TimeComponent().SetClientTestMode(true);
    return "Enter Test Mode";
}
