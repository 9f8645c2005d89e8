#pragma once
#include "data/PlayerRecord.h"

// From which level on the makers let interstitials appear; they tell by a pushed message.
class AdData
{
public:
    int ShuShuInterAdLevel = 0; // 0: from the first on

    void SaveToLocal() const;
    bool ShuShuCanInterAd() const;

    static void Members(auto &&member) { member("ShuShuInterAdLevel", &AdData::ShuShuInterAdLevel); }
};
