#pragma once
#include <vector>

// An offer for players who have not bought anything for a while.
struct BreakIceInfo
{
    int id = 0;
    bool isLoop = false;
    int dataLife = 0;
    bool isNoAD = false;
    std::vector<int> Discontinued;
    std::vector<float> totalPay;
    int buttonType = 0;
    bool allBuy = false;
    std::vector<int> RewardSetID;
    int duration = 0;

    static void Columns(auto &&column)
    {
        column("id", &BreakIceInfo::id);
        column("isLoop", &BreakIceInfo::isLoop);
        column("dataLife", &BreakIceInfo::dataLife);
        column("isNoAD", &BreakIceInfo::isNoAD);
        column("Discontinued", &BreakIceInfo::Discontinued);
        column("totalPay", &BreakIceInfo::totalPay);
        column("buttonType", &BreakIceInfo::buttonType);
        column("allBuy", &BreakIceInfo::allBuy);
        column("RewardSetID", &BreakIceInfo::RewardSetID);
        column("duration", &BreakIceInfo::duration);
    }
};
