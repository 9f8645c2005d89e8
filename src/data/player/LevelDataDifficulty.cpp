/*
 * Chooses an adaptation rule for the coming try and applies it to the level's difficulty. The
 * player's facts are gathered once and serve both the rule check and the developer text. The first
 * fitting row is added to diffAdaptId, and ApplyRules then adds up the whole list, so earlier rows
 * keep working even when no new one fits. LevelData empties that list on a win.
 */
#include "data/config/ConfigManager.h"
#include "data/levels/MapData.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/TableVariants.h"
#include "data/tables/DifficultyLevelConfig.h"
#include "data/tables/LevelAdaptInfo.h"
#include "data/tables/LevelInfo.h"
#include "data/tables/Ranges.h"
#include "frame/TimeComponent.h"
#include <algorithm>

// A player who struggles gets an easier level. Each try takes the first row of LevelAdaptInfo that fits the player; what the rows take off
// adds up until the level is won.

namespace
{
// A fact about the player, and the column that holds a rule's range for it.
struct Fact
{
    const char *name;
    float value;
    // Lets one loop check every fact against its own column of a row.
    std::vector<int> LevelAdaptInfo::*range;
    std::string suffix{}; // follows the value in the developer text
};
}

// An empty range matches everyone, and so does one with more than two numbers.
static bool Judge_ArratType(float value, const std::vector<int> &range)
{
    return range.empty() || range.size() > 2 || IsAboveAndAtMost(value, range);
}

static bool Judge_ClassifyType(int group, const ClassifyData &groups)
{
    // -1 admits every player. Group 2 has a test of its own; other numbers go to IsN.
    return group == -1 || (group == 2 ? groups.IsPropBuyVariation() : groups.IsN(group));
}

// Lowers the level's difficulty by what these rows take off together, within the table's limits.
static void ApplyRules(const std::vector<int> &ruleIds, LevelInfo &gameInfo, std::string &info)
{
    const auto &levels = *GameEntry::ConfigManager().DifficultyLevelConfigDic;
    // A difficulty of -1 exempts the level from adaptation. The check for an empty table also
    // protects the dereferences of easiest and hardest below.
    if(gameInfo.DynamicDifficult == -1 || ruleIds.empty() || levels.Empty())
    {
        info += "难度调整==难度不变";
        return;
    }
    int change = 0;
    info += "执行难度降低表\nID：";
    // Repeated ids count each time: a row with difficultyMod -1 listed twice gives -2. Ids that
    // the table does not contain are skipped, which matters because the list comes from the save.
    for(const int id : ruleIds)
        if(const LevelAdaptInfo *rule = GameEntry::ConfigManager().levelAdaptInfo->Find(id))
        {
            change += rule->difficultyMod;
            info += Format("{0},", id);
        }
    const auto [easiest, hardest] =
        std::minmax_element(levels.begin(), levels.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
    // With keys from 1 to 10, difficulty 5 and a change of -2 give 3, while a change of -7 stops
    // at 1.
    const int wanted = std::clamp(gameInfo.DynamicDifficult + change, easiest->first, hardest->first);
    // The keys may have gaps. If the wanted one is absent, the key of the table's first row is
    // used, not the nearest.
    gameInfo.DynamicDifficult = levels.Contains(wanted) ? wanted : levels.begin()->first;
    info += Format("\n难度调整== 动态难度修正值：{0} 最终动态难度：{1},", change, gameInfo.DynamicDifficult);
}

// Expects the level's own difficulty in gameInfo. The sum of all rows since the last win is added
// on each call, so passing an already adjusted gameInfo would apply them again.
void LevelData::ModDynamicDifficultyLevel(const MapData &map, LevelInfo &gameInfo)
{
    DataManager &data = GameEntry::DataManager();
    const ConfigManager &config = GameEntry::ConfigManager();
    const TableVariants &variants = data.TableVariants;
    // The added 1 makes the count start at 1 on the day of creation.
    const float registered = float((TimeComponent::Ts() - data.AnalysisData.GetCreateTime()) / TimeComponent::day + 1);

    // Taken before a rule resets the give-up counter, so retryTimes sees the full count. The
    // victory rate is cut to whole percent, and its -1 before twenty wins is checked like any
    // other value.
    const Fact facts[] = {
        {" #玩家关卡等级:", float(levelIndex), &LevelAdaptInfo::playerLevel},
        {" #玩家内购金额:", data.InPurchaseData.InPurchaseMoneyCnt, &LevelAdaptInfo::isIap},
        {" #玩家注册天数:", registered, &LevelAdaptInfo::registerDay, Format(" #关卡难度:{0}", gameInfo.levelHard)},
        {" #7天内登录次数:", float(data.AnalysisData.GetWeekLoginInfo().size()), &LevelAdaptInfo::loginDay},
        {" #重开数:", float(failedTimesSinceLastLvlOrAdapt), &LevelAdaptInfo::retryTimes},
        {" #玩家未登录天数:", float(data.AnalysisData.LastLoginDayRecord), &LevelAdaptInfo::offLineDay, "】\n"},
        {" #用户登录金币数:", float(data.PlayerGameData.GoldCnt), &LevelAdaptInfo::playerGold, "】\n"},
        {" #用户持有道具总数:", float(data.PlayerGameData.GetPropCnt()), &LevelAdaptInfo::playerProps, "】\n"},
        {" #用户过去二十关成功率:", float(int(GetLastTwentyLvlVictoryRate())), &LevelAdaptInfo::lastTwentyLvlVictoryRate, "】\n"},
    };
    // All conditions must hold. The last one limits repeats: with adaptTimesLimit 2, a row already
    // listed twice no longer fits, and the search goes on to later rows.
    const auto fits = [&](const LevelAdaptInfo &row) {
        return Judge_ClassifyType(row.nX, data.ClassifyData) && Judge_StringType(data.AnalysisData.Campaign, row.origin) &&
               Judge_IntType(gameInfo.levelHard, row.gameLevel) &&
               std::all_of(std::begin(facts), std::end(facts),
                           [&](const Fact &fact) { return Judge_ArratType(fact.value, row.*fact.range); }) &&
               Judge_IntAreaType(int(std::ranges::count(diffAdaptId, row.id)), row.adaptTimesLimit);
    };

    std::string &info = levelAdapterDebugInfo;
    // Starts the text afresh for this call; ApplyRules appends the outcome through the same
    // reference.
    info = Format(
        "关卡表:LevelInfo{0}\n关卡信息:{1}\nGameConfig表:GameConfig{2}\n内购表:Inpurchase{3}\n难度调整表:LevelAdaptInfo{4}\n块种类：",
        variants.LevelType, gameInfo.mapDataIndex, variants.ConfigType, variants.InpurType, variants.AdaptDiffType);
    for(const auto &[width, kinds] : map.blockTypeKinds)
        info += Format("宽度{0}数量{1},", width, kinds);
    // Records the difficulty before ApplyRules changes it.
    info += Format("\n动态难度调整：\n默认生成难度等级：{0}\n筛选信息【#玩家分组:{1}#玩家渠道:{2}", gameInfo.DynamicDifficult,
                   data.ClassifyData.N1, data.AnalysisData.Campaign);
    for(const Fact &fact : facts)
        info += fact.name + ToText(fact.value) + fact.suffix;
    info += "==========================\n";

    const auto &rules = *config.levelAdaptInfo;
    // The order of the rows is their priority, and at most one is added per call.
    if(const auto rule = std::find_if(rules.begin(), rules.end(), [&](const auto &entry) { return fits(entry.second); });
       rule != rules.end())
    {
        diffAdaptId.push_back(rule->first);
        // A rule that asks for several give-ups must wait for new ones before it fits again.
        // failedTimesSinceLastLvl keeps counting for the victory rate.
        failedTimesSinceLastLvlOrAdapt = 0;
        SaveToLocal();
    }
    ApplyRules(diffAdaptId, gameInfo, info);
}
