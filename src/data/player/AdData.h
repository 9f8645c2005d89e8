#pragma once
#include "data/player/PlayerRecord.h"

// From which level on the makers let interstitials appear; they tell by a pushed message.
class AdData
{
public:
    int ShuShuInterAdLevel = 0; // 0: from the first on

    void SaveToLocal() const;
    bool ShuShuCanInterAd() const;
    void TraceAdAdactivity(bool isProactive, const std::string &position) const; // an offer was opened, by the player or by itself

    static void Members(auto &&member) { member("ShuShuInterAdLevel", &AdData::ShuShuInterAdLevel); }
};
