#pragma once
#include <string>
#include <vector>

// The table variants for the players of one campaign. The first matching row applies. A range [a, b] matches a <= value < b, [a] is a lower
// bound, and an empty range matches everything. Each `classify` list names the test groups for the index list before it.
struct ADGroup
{
    int id = 0;
    std::string desc;          // campaign
    std::vector<int> dataLife; // age of the account in days
    std::vector<int> levelThreshold;
    std::vector<float> InPurchaseThreshold;
    std::vector<std::string> closeCountry, openCountry;
    std::vector<int> goldThreshold, propThreshold;
    int type = 0;
    std::vector<int> levelIndex;
    std::vector<std::string> classify;
    std::vector<int> diff; // reported to analytics only
    std::vector<int> RewardIndex;
    std::vector<std::string> classify2;
    std::vector<int> ConfigIndex;
    std::vector<std::string> classify3;
    std::vector<int> InpurIndex;
    std::vector<std::string> classify4;
    std::vector<int> AdaptDiffIndex;
    std::vector<std::string> classify5;
    std::vector<int> ActivityUnlockInfoIndex;
    std::vector<std::string> classify6;

    static void Columns(auto &&column)
    {
        column("id", &ADGroup::id);
        column("desc", &ADGroup::desc);
        column("dataLife", &ADGroup::dataLife);
        column("levelThreshold", &ADGroup::levelThreshold);
        column("InPurchaseThreshold", &ADGroup::InPurchaseThreshold);
        column("closeCountry", &ADGroup::closeCountry);
        column("openCountry", &ADGroup::openCountry);
        column("goldThreshold", &ADGroup::goldThreshold);
        column("propThreshold", &ADGroup::propThreshold);
        column("type", &ADGroup::type);
        column("levelIndex", &ADGroup::levelIndex);
        column("classify", &ADGroup::classify);
        column("diff", &ADGroup::diff);
        column("RewardIndex", &ADGroup::RewardIndex);
        column("classify2", &ADGroup::classify2);
        column("ConfigIndex", &ADGroup::ConfigIndex);
        column("classify3", &ADGroup::classify3);
        column("InpurIndex", &ADGroup::InpurIndex);
        column("classify4", &ADGroup::classify4);
        column("AdaptDiffIndex", &ADGroup::AdaptDiffIndex);
        column("classify5", &ADGroup::classify5);
        column("ActivityUnlockInfoIndex", &ADGroup::ActivityUnlockInfoIndex);
        column("classify6", &ADGroup::classify6);
    }
};
