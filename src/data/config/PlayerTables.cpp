/*
 * Fits the tables to the player: whole tables are swapped for a variant by index, then single rows
 * are adjusted for the region or for unlock levels promised earlier. The order matters, since a
 * swap made after such an adjustment would discard it. Level lookups work on whichever table is in
 * force and fold high levels back into the repeated range. The chosen unlock table and the lowest
 * unlock levels are saved in the player's settings, so they hold across starts.
 */
#include "data/config/ConfigManager.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerRecord.h"
#include "data/player/RegionData.h"
#include "data/player/TableVariants.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/GameConfigInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/LevelAdaptInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/LevelInfoVariants.h"
#include "data/tables/RewardADConfig.h"
#include "data/tables/RewardADController.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Log.h"
#include "frame/PlayerSettingComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include <array>
#include <map>

// The operations of ConfigManager that depend on the player's records: they choose the rows and the table variants for the player.

const LevelInfo &ConfigManager::GetLevelInfoByPlayerLevel(int playerLevel, bool loop)
{
    const GameConfigData &config = GameEntry::DataManager().GameConfigData;
    const int last = config.LevelLoopThreshold, start = config.LevelLoopStartLevel;
    // With a threshold of 120 and a start of 61, level 121 gives 61 + 1 % 59 = 62, level 178 gives
    // 119 and level 179 gives 61 again. A threshold not above the start would make the divisor
    // zero or negative, so that case takes a fixed row.
    if(loop && playerLevel > last)
        playerLevel = last > start ? start + (playerLevel - last) % (last - start) : start - 1;
    const LevelInfo *row = levelInfoDic->Find(playerLevel);
    // Only looped lookups get the fallback below; otherwise the table's own indexing deals with a
    // missing row.
    if(row || !loop)
        return levelInfoDic[playerLevel];
    // The player must be able to go on without it, so the row before it is used. The table is never empty.
    while(!row && --playerLevel > 0)
        row = levelInfoDic->Find(playerLevel);
    return row ? *row : levelInfoDic->begin()->second;
}

// ---- variants ----

// If the variant cannot be read, the table keeps its rows.
template <class Row> static void Replace(ConfigTable<Row> &table, const ConfigTable<Row> &with)
{
    try
    {
        table.Replace(with);
    }
    catch(const std::exception &error)
    {
        Log::Error("A variant is not used: {0}", error.what());
    }
}

// `variants` begins with the base table, which has index 1.
template <class Row, class Tables> static void ReplaceByIndex(ConfigTable<Row> &table, const Tables &variants, int index)
{
    // Index 3 takes the element at position 2. Index 1 does nothing, so it does not bring the base
    // rows back once a variant is in place.
    if(index >= 2 && index <= int(variants.size()))
        Replace(table, *variants[std::size_t(index - 1)]);
}

void ConfigManager::ReplaceLevelInfo(int index) { ReplaceByIndex(levelInfoDic, LevelInfoVariants(*this), index); }

void ConfigManager::ReplaceRewardInfo(int index)
{
    ReplaceByIndex(rewardSetInfoDic, std::array{&rewardSetInfoDic, &rewardSetInfoDic2, &rewardSetInfoDic3, &rewardSetInfoDic4}, index);
    // Runs whatever the index is, and after the swap, which would otherwise drop the regional
    // rows.
    ReplaceRewardInfoRegion();
}

void ConfigManager::ReplaceGameConfigInfo(int index)
{
    ReplaceByIndex(gameConfigInfoDic, std::array{&gameConfigInfoDic, &gameConfigInfo2Dic, &gameConfigInfo3Dic, &gameConfigInfo4Dic}, index);
}

void ConfigManager::ReplaceInpurInfo(int index)
{
    ReplaceByIndex(inPurchaseConfigDic, std::array{&inPurchaseConfigDic, &inPurchaseConfig2Dic, &inPurchaseConfig3Dic}, index);
}

void ConfigManager::ReplaceAdaptDiffInfo(int index)
{
    ReplaceByIndex(levelAdaptInfo, std::array{&levelAdaptInfo, &levelAdapt2Info, &levelAdapt3Info, &levelAdapt4Info}, index);
}

void ConfigManager::ReplaceRewardAdConfigInfo()
{
    if(!GameEntry::DataManager().ClassifyData.IsN(18))
        return;
    // Each table is replaced on its own, so a failure in one does not keep the other from
    // changing.
    Replace(RewardADConfigInfo, RewardADConfigInfo2);
    Replace(RewardAdControllerInfo, RewardAdControllerInfo2);
}

void ConfigManager::ReplaceRewardInfoRegion()
{
    if(GameEntry::DataManager().RegionData.CurRegionCode != "RU")
        return;
    auto &rows = rewardSetInfoDic.Change();
    for(const auto &[id, row] : rewardSetInfoDicRU.OrEmpty())
        if(rows.Contains(id))
            rows[id] = row;
}

void ConfigManager::ReplaceActivityUnlockInfo()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    const int before = settings.ReadSetting(PlayerSettingEnum::UnlockInfoType);
    int type = before;
    // -1 stands for no choice yet. A player who is already past level 1 without one is not given a
    // variant but falls to type 1 below, and that is saved as the choice.
    if(type == -1 && GameEntry::DataManager().LevelData.levelIndex == 1)
        type = GameEntry::DataManager().TableVariants.GetActivityUnlockInfoIndex();
    if(type != 1 && type != 2)
        type = 1;
    Log::Debug("用户解锁等级类型: {0}", type);
    if(type == 2)
        Replace(activityUnlockInfoDic, activityUnlockInfo2Dic);
    // Has to follow the swap, because it lowers the levels in the rows of the table in force.
    ReplaceUnlockLevel();
    // An unchanged type is neither saved nor reported again.
    if(type == before)
        return;
    settings.SaveSetting(PlayerSettingEnum::UnlockInfoType, type);
    AnalysisHelper::ChangeUserProperties(1, "unlock_type", type);
}

void ConfigManager::ReplaceUnlockLevel()
{
    // The keys are saved as numbers, so renumbering ActivityType would hand the saved levels to
    // other activities.
    std::map<int, int> lowest; // by ActivityType
    ReadJson(PlayerSettingEnum::ActivityLevelUnlockInfos, lowest);
    for(auto &[id, row] : activityUnlockInfoDic.Change())
    {
        const auto type = ToActivityType(row.name);
        if(!type)
        {
            Log::Error("ActivityUnlockInfo: row {0}: no activity is called {1}", id, row.name);
            continue;
        }
        // A first encounter stores the table's level. After that the lower one wins on both sides:
        // saved 20 and table 25 give 20, saved 20 and table 15 give 15.
        int &level = lowest.try_emplace(int(*type), row.level).first->second;
        level = row.level = std::min(level, row.level);
        row.LevelPreview = std::min(row.LevelPreview, row.level); // the table may have raised both
    }
    SaveJson(PlayerSettingEnum::ActivityLevelUnlockInfos, lowest);
}
