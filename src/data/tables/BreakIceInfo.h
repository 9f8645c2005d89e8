#pragma once
#include <vector>

// A personal offer. The first matching row applies. A range [a, b] matches a <= value < b, [a] is a lower bound, and an empty range matches
// nobody.
struct BreakIceInfo
{
    int id = 0;
    bool isLoop = false;           // after the last day, the table repeats from the first row with this
    int dataLife = 0;              // age of the account in days
    bool isNoAD = false;           // for players who own "no ads"
    std::vector<int> Discontinued; // days since the last purchase
    std::vector<float> totalPay;   // money paid
    int buttonType = 0;            // the look
    bool allBuy = false;           // the last product buys all the others
    std::vector<int> RewardSetID;  // products, not reward sets
    int duration = 0;              // days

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
