#pragma once
#include "data/player/PlayerRecord.h"
#include <map>

// The level from which interstitials may appear, as set by a pushed message.
class AdData
{
public:
    std::map<int, int> RewardAdsCountDic; // stored, but unused
    int ShuShuInterAdLevel = 0;           // 0: no limit

    void SaveToLocal() const;
    bool ShuShuCanInterAd() const;
    void OnWatchRewardAd(int goodId) const; // reserved: a video was watched instead of buying this product
    void TraceAdAdactivity(bool isProactive, const std::string &position) const; // reports that an offer was opened

    static void Members(auto &&member)
    {
        member("RewardAdsCountDic", &AdData::RewardAdsCountDic);
        member("ShuShuInterAdLevel", &AdData::ShuShuInterAdLevel);
    }
};
