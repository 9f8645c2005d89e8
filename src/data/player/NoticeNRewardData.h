#pragma once
#include "data/player/PlayerRecord.h"
#include "data/player/RewardType.h"
#include "engine/base/Weak.h"
#include <cstdint>
#include <map>

// A pushed announcement with an optional gift. It is kept until it has been shown and the gift claimed.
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
    void RemindOfGift(); // called at start-up: shows the notice again if its gift is unclaimed
    const std::string &GetTitleTxt() const { return ssData.title; }
    const std::string &GetContentTxt() const { return ssData.content; }
    RewardCounts GetRewardInfo() const; // in display order

    // Stores a pushed announcement. Throws without changing anything if `params` are invalid.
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
