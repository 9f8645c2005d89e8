#pragma once
#include "data/player/PlayerRecord.h"
#include "data/player/RewardType.h"
#include "engine/base/Weak.h"
#include <cstdint>
#include <map>

// A notice from the makers, which may bring rewards. It waits until the home screen has shown it and the player has taken them.
class NoticeNRewardData : public Trackable
{
public:
    struct NoticeNRewardSSData
    {
        std::string title, content;
        std::map<RewardType, int> rewardTypeCntDic;

        static void Members(auto &&member)
        {
            member("title", &NoticeNRewardSSData::title);
            member("content", &NoticeNRewardSSData::content);
            member("rewardTypeCntDic", &NoticeNRewardSSData::rewardTypeCntDic);
        }
    };

    std::int64_t messageID = 0;
    bool needPop = false;
    NoticeNRewardSSData ssData;

    void SubscribeEvents();
    void SaveToLocal() const;
    void SetNeedPop(bool b);
    void RemindOfGift(); // at the start: one that was shown and not taken is shown again
    const std::string &GetTitleTxt() const { return ssData.title; }
    const std::string &GetContentTxt() const { return ssData.content; }
    RewardCounts GetRewardInfo() const { return {ssData.rewardTypeCntDic.begin(), ssData.rewardTypeCntDic.end()}; }

    // `params` are those of the pushed message. Throws when they are none of a notice; then nothing has changed.
    void ReceiveAnnouncement(std::int64_t id, const std::map<std::string, std::string> &params);

    static void Members(auto &&member)
    {
        member("messageID", &NoticeNRewardData::messageID);
        member("needPop", &NoticeNRewardData::needPop);
        member("ssData", &NoticeNRewardData::ssData);
    }

private:
    void SendReward();
};
