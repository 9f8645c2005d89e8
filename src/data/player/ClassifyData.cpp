/*
 * Holds the player's test groups as bits of N1 and turns them into choices. Init clears the values
 * of the last run, applies the loaded groups through SetN1 and subscribes to two events that
 * trigger a new campaign check. GetClassifyIndex maps membership in up to two groups to a table
 * variant. The setters save at once.
 */
#include "data/player/ClassifyData.h"
#include "data/config/ConfigManager.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/PlayerRecord.h"
#include "data/player/RegionData.h"
#include "data/player/TableVariants.h"
#include "data/tables/ADController.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"

void ClassifyData::Init()
{
    IsLogin = false;
    LevelDifficulty = 0;
    AdControllerID = 1;
    // Saves the values reset above and applies the prices for the groups from the save.
    SetN1(N1);
    GameEntry::Event().Subscribe<ADGroupCheckEventArg>(*this, &ClassifyData::OnCheckAdGroup);
    GameEntry::Event().Subscribe<ActivityCrossDayEventArg>(*this, &ClassifyData::OnCheckAdGroup);
}

void ClassifyData::SaveToLocal() const { SaveJson(PlayerSettingEnum::ClassifyData, *this); }

void ClassifyData::SetN1(int groups)
{
    // Assigned first, so that both the save and the price update see the new groups.
    N1 = groups;
    SaveToLocal();
    GameEntry::DataManager().GameConfigData.SetGroupPrices();
}

void ClassifyData::SetDiff(int difficulty)
{
    LevelDifficulty = difficulty;
    SaveToLocal();
}

void ClassifyData::SetAdControllerID(int id)
{
    AdControllerID = id;
    SaveToLocal();
}

void ClassifyData::OnCheckAdGroup() { GameEntry::DataManager().TableVariants.CheckCampaignExisted(); }

bool ClassifyData::IsPropBuyVariation() const { return IsN(2) && !GameEntry::DataManager().RegionData.IsInADRegion(); }

int ClassifyData::GetClassifyIndex(const std::vector<std::string> &classifys, const std::vector<int> &indexs) const
{
    const auto outside = [&](const std::string &name) {
        // Group 2 also depends on the region, so the bit alone is not enough.
        if(name == "n2")
            return !IsPropBuyVariation();
        return !name.starts_with('n') || !IsN(int(ToInteger(std::string_view(name).substr(1))));
    };
    std::size_t place = 0;
    // Reads membership as binary digits, 0 for member, with the first group as the higher one. In
    // the first but not the second gives 0 * 2 + 1 = 1, and in neither gives 3. Further names are
    // ignored.
    for(std::size_t i = 0; i < classifys.size() && i < 2; ++i)
        place = place * 2 + outside(classifys[i]);
    // A row without groups and numbers is normal, so it is not logged.
    if(classifys.empty() && indexs.empty())
        return 1;
    if(!classifys.empty() && place < indexs.size())
        return indexs[place];
    Log::Error("ADGroup: {0} numbers are too few for {1} groups, or there is no group", indexs.size(), classifys.size());
    return 1;
}

void ClassifyData::CheckAdControllerId(const std::string &campaign)
{
    // The first matching row wins. Without a match the current id stays.
    for(const auto &[id, row] : *GameEntry::ConfigManager().AdControllerInfo)
        if(row.desc == campaign)
        {
            SetAdControllerID(id);
            return;
        }
}

const ADController *ClassifyData::GetADControllerInfo() const { return GameEntry::ConfigManager().AdControllerInfo->Find(AdControllerID); }

void ClassifyData::LogClassifyDataInfo() const
{
    Log::Info("用户测试分组N：{0}", N1);
    Log::Info("用户测试分组N：{0}", GetNLogStr());
    static constexpr const char *names[] = {"道具变体", "道具捆绑销售变体", "重排价格变体", "复活价格变体", "新的关卡动态难度N5"};
    for(int k = 1; k <= 31; ++k)
    {
        const std::string name = k <= 5    ? names[k - 1]
                                 : k <= 8  ? Format("渠道关卡控制N{0}", k)
                                 : k <= 12 ? Format("渠道奖励和配置控制N{0}", k)
                                 : k == 13 ? "主线关卡插屏时机变化N13"
                                           : Format("渠道控制N{0}", k);
        // The same special case as in GetClassifyIndex, so the log shows the membership that is in
        // effect.
        const bool member = k == 2 ? IsPropBuyVariation() : IsN(k);
        Log::Info("用户测试分组{0}：{1}", name, member ? "True" : "False");
    }
}

std::string ClassifyData::GetNLogStr() const
{
    std::string text;
    // Runs until the highest set bit has been subtracted, with a 0 for each gap: 5 gives 1, 0 and
    // 4. If N1 is 0, the text stays empty.
    for(long long rest = N1, i = 0; rest >= 1LL << i; ++i)
    {
        const long long group = N1 & 1LL << i;
        text += (i ? "+" : "") + ToText(group);
        rest -= group;
    }
    return text;
}
