#pragma once
#include "data/player/PlayerRecord.h"

// The level from which interstitials may appear, as set by a pushed message.
class AdData
{
public:
    int ShuShuInterAdLevel = 0; // 0: no limit

    void SaveToLocal() const;
    bool ShuShuCanInterAd() const;
    void TraceAdAdactivity(bool isProactive, const std::string &position) const; // reports that an offer was opened

    static void Members(auto &&member) { member("ShuShuInterAdLevel", &AdData::ShuShuInterAdLevel); }
};
