/*
 * Keeps one pushed notice together with its unpaid gift until the gift is handed over.
 * ReceiveAnnouncement parses into a local copy, merges in what is still unclaimed, then replaces
 * and saves the members. GetRewardInfo lists the gift, and the reward event leads to SendReward,
 * which empties the record and passes the same list to DataManager. SubscribeEvents must have run
 * for that event to arrive.
 */
#include "data/player/NoticeNRewardData.h"
#include "data/player/Countdown.h"
#include "data/player/DataManager.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "net/protocol/Announcement.h"
#include <algorithm>
#include <charconv>

// GetRewardInfo walks this table, so the order of its rows is the display order, whatever the
// order of the map's keys.
static constexpr std::pair<std::string_view, RewardType> rewardParams[] = {
    {"coins", RewardType::GoldCnt},
    {"hearts", RewardType::HpCnt},
    {"heart_time", RewardType::InfiniteHpTime},
    {"magnet", RewardType::AutoClearCnt},
    {"magnet_time", RewardType::AutoClearTime},
    {"onemore1", RewardType::PreAddOneTile},
    {"refresh", RewardType::RefreshCnt},
    {"undo", RewardType::RevertCnt},
    {"hint", RewardType::TipCnt},
    {"onemore2", RewardType::AddOneTile},
};
// Both lists must hold the same names in the same order, or a name parsed here could be logged as
// unknown.
static_assert(std::ranges::equal(rewardParams, announcedGifts, {}, &std::pair<std::string_view, RewardType>::first));

void NoticeNRewardData::SubscribeEvents()
{
    GameEntry::Event().Subscribe<NoticeNRewardGetRewardEventArg>(*this, &NoticeNRewardData::SendReward);
}
void NoticeNRewardData::SaveToLocal() const { SaveJson(PlayerSettingEnum::NoticeNRewardData, *this); }

void NoticeNRewardData::SetNeedPop(bool b)
{
    needPop = b;
    SaveToLocal();
}

void NoticeNRewardData::RemindOfGift() { needPop = needPop || !ssData.rewardTypeCntDic.empty(); }

RewardCounts NoticeNRewardData::GetRewardInfo() const
{
    RewardCounts rewards;
    for(const auto &[name, type] : rewardParams)
        if(const auto reward = ssData.rewardTypeCntDic.find(type); reward != ssData.rewardTypeCntDic.end())
            rewards.emplace_back(*reward);
    return rewards;
}

void NoticeNRewardData::ReceiveAnnouncement(std::int64_t id, const std::map<std::string, std::string> &params)
{
    Log::Warning("{0} {1}", id, messageID);
    // The same id is accepted again only when no gift is pending; otherwise its amounts would be
    // added twice.
    if(id < messageID || (id == messageID && !ssData.rewardTypeCntDic.empty()))
        return;
    // Starting from the old texts means that a missing title or content keeps its earlier value.
    NoticeNRewardSSData notice{ssData.title, ssData.content, {}};
    if(const auto title = params.find("title"); title != params.end())
        notice.title = title->second;
    if(const auto content = params.find("content"); content != params.end())
        notice.content = content->second;
    for(const auto &[name, value] : params)
        if(name != "title" && name != "content" && !std::ranges::count(announcedGifts, name))
            Log::Warning("The announcement {0} holds \"{1}\", which is no reward", id, name);
    for(const auto &[name, type] : rewardParams)
        if(const auto amount = params.find(std::string(name)); amount != params.end())
        {
            const std::string &text = amount->second;
            int count = 0;
            // Parsing must reach the end of the text: "12x" stops at the x and throws while the
            // members are still untouched.
            if(const auto end = text.data() + text.size(); std::from_chars(text.data(), end, count).ptr != end || count < 0)
                throw std::runtime_error(Format("{0}: an amount is expected, not \"{1}\"", name, text));
            if(count > 0)
                notice.rewardTypeCntDic[type] = count;
        }
    // A newer notice replaces a pending one, but an unclaimed gift is carried over.
    for(const auto &[type, count] : ssData.rewardTypeCntDic)
        notice.rewardTypeCntDic[type] = AddUp(notice.rewardTypeCntDic[type], count);
    // From here on nothing is parsed any more. With two hints pending and three announced, five
    // are stored.
    messageID = id;
    needPop = true;
    ssData = std::move(notice);
    SaveToLocal();
}

// Resets messageID, so the next notice is accepted whatever its id.
void NoticeNRewardData::SendReward()
{
    // The list is taken before the record is cleared. Because the empty record is saved before
    // paying out, a repeated event finds no gift left.
    const RewardCounts rewards = GetRewardInfo();
    messageID = 0;
    needPop = false;
    ssData = {};
    SaveToLocal();
    GameEntry::DataManager().AddProp(rewards, "公告奖励");
}
