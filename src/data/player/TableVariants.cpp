/*
 * Chooses an ADGroup row for the player and swaps the config tables for the variants it names.
 * CheckCampaignExisted saves the id of the row, and HandleLevelType reads it back through Group,
 * so the latter can also run alone to apply an earlier choice. The families array drives that
 * step: each entry links an index in use to the row's lists, the function that replaces the tables
 * and the analytics property. The indexes in use live in memory, while the row id and some
 * reported indexes are saved settings.
 */
#include "data/player/TableVariants.h"
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RegionData.h"
#include "data/tables/ADGroup.h"
#include "data/tables/Ranges.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include <utility>

// An empty range contains every value.
template <class T> static bool Within(double value, const std::vector<T> &range)
{
    return range.empty() || IsAtLeastAndBelow(value, range);
}

bool TableVariants::CanChangeType(const ADGroup &group) const
{
    const DataManager &data = GameEntry::DataManager();
    // Days with their fraction: 36 hours give 1.5, so the range [1, 2] covers the second day of
    // the account.
    const double age = double(TimeComponent::Ts() - data.AnalysisData.GetCreateTime()) / TimeComponent::day;
    // All six conditions must hold; one that fails rules the row out.
    return Within(age, group.dataLife) && Within(data.LevelData.levelIndex, group.levelThreshold) &&
           Within(data.InPurchaseData.InPurchaseCnt, group.InPurchaseThreshold) &&
           Within(data.PlayerGameData.GoldCnt, group.goldThreshold) && Within(data.PlayerGameData.GetPropCnt(), group.propThreshold) &&
           IsAdmitted(data.RegionData.CurRegionCode, group.closeCountry, group.openCountry);
}

void TableVariants::CheckCampaignExisted()
{
    const std::string &campaign = GameEntry::DataManager().AnalysisData.Campaign;
    // These apply when no row fits. Row 1 is then used without checking its own conditions.
    int id = 1, type = 1;
    // Takes the first fit in the table's order, so a narrow row must come before a broad one of
    // the same campaign.
    for(const auto &[number, group] : *GameEntry::ConfigManager().adGroupDic)
        if(group.desc == campaign && CanChangeType(group))
        {
            id = number;
            type = group.type;
            break;
        }
    // Must be saved before HandleLevelType, which would otherwise apply the previously chosen row.
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ADGroupId, id);
    GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::PlayerInfoADGroup, type);
    HandleLevelType();
}

const ADGroup *TableVariants::Group() const
{
    // An id of 0 counts as no choice and stays silent. An id that the table lacks is logged, and
    // both cases return null, which callers turn into index 1.
    const int id = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::ADGroupId);
    const ADGroup *group = id ? GameEntry::ConfigManager().adGroupDic->Find(id) : nullptr;
    if(id && !group)
        Log::Error("ADGroup: no row {0}, the base tables are used", id);
    return group;
}

int TableVariants::GetActivityUnlockInfoIndex() const
{
    const ADGroup *group = Group();
    // Worked out on each call, because no table is swapped for this index here.
    return group ? GameEntry::DataManager().ClassifyData.GetClassifyIndex(group->classify6, group->ActivityUnlockInfoIndex) : 1;
}

namespace
{
// One kind of tables that has variants.
struct Family
{
    const char *name;
    // Pointers to members let one loop in HandleLevelType serve each kind of table.
    int TableVariants::*current;
    std::vector<std::string> ADGroup::*groups;
    std::vector<int> ADGroup::*variants;
    void (ConfigManager::*replace)(int);
    const char *property;               // for analytics
    const PlayerSetting<int> *reported; // the last reported index; null: report when the table changes
};

// A new kind needs an entry here and an index in TableVariants that starts at 1. The array is
// constexpr, so the settings it points to must be static objects.
constexpr Family families[] = {
    {"LevelType", &TableVariants::LevelType, &ADGroup::classify, &ADGroup::levelIndex, &ConfigManager::ReplaceLevelInfo, "level_type",
     &PlayerSettingEnum::LevelType},
    {"RewardType", &TableVariants::RewardType, &ADGroup::classify2, &ADGroup::RewardIndex, &ConfigManager::ReplaceRewardInfo, "reward_type",
     &PlayerSettingEnum::RewardType},
    {"ConfigType", &TableVariants::ConfigType, &ADGroup::classify3, &ADGroup::ConfigIndex, &ConfigManager::ReplaceGameConfigInfo,
     "config_excel", nullptr},
    {"InpurType", &TableVariants::InpurType, &ADGroup::classify4, &ADGroup::InpurIndex, &ConfigManager::ReplaceInpurInfo, "inpur_excel",
     nullptr},
    {"AdaptDiffType", &TableVariants::AdaptDiffType, &ADGroup::classify5, &ADGroup::AdaptDiffIndex, &ConfigManager::ReplaceAdaptDiffInfo,
     "level_adapt", nullptr},
};
}

void TableVariants::HandleLevelType()
{
    DataManager &data = GameEntry::DataManager();
    const ADGroup *group = Group();
    // Without a row the diff set earlier stays as it is. The level tables and the diff share the
    // test groups in classify.
    if(group)
        data.ClassifyData.SetDiff(data.ClassifyData.GetClassifyIndex(group->classify, group->diff));

    for(const Family &family : families)
    {
        // Without a row the index is 1, which also brings the base tables back if a variant was in
        // use.
        const int index = group ? data.ClassifyData.GetClassifyIndex(group->*family.groups, group->*family.variants) : 1;
        Log::Info("{0} is {1}", family.name, index);
        // Stores the new index and compares the old one. Going from 1 to 3 replaces the tables; a
        // second run with 3 leaves them alone.
        const bool changes = std::exchange(this->*family.current, index) != index;
        if(changes)
            (GameEntry::ConfigManager().*family.replace)(index);
        if(changes && family.current == &TableVariants::ConfigType)
        {
            // Init comes before the event so that listeners find the new values.
            data.GameConfigData.Init();
            GameEntry::Event().Fire(GameConfigDataReplaceEventArg{});
        }

        auto &settings = GameEntry::PlayerSettingComponent();
        // With a saved index, a report is sent only if the value differs from the last one, even
        // across runs. The others start each run at 1, so variant 3 is reported again in each run
        // that applies it.
        if(family.reported ? settings.ReadSetting(*family.reported) != index : changes)
            AnalysisHelper::ChangeUserProperties(1, family.property, index);
        // Saved after the comparison above, which would otherwise always find equal values.
        if(family.reported)
            settings.SaveSetting(*family.reported, index);
    }
}
