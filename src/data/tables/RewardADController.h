#pragma once
#include <string>
#include <vector>

// Which players a placement offers rewarded videos to, and how often.
struct RewardADController
{
    int id = 0;
    int AdType = 0; // RewardADType
    std::vector<std::string> CampaignOpen, CampaignClose, CountryOpen, CountryClose;
    std::vector<int> OpenLevel;          // one: from this level on; two: from, below
    std::vector<std::string> InpurCnt;   // money paid; one: at most, -1 any; two: from, below
    std::vector<std::string> RegistTime; // age of the account in hours; one: from; two: from, below
    int NoAdState = 0;                   // 0: without no-ads right, 1: with it, else all
    int DailyWatchCnt = 0;               // -1: no limit
    int AdCD = 0;                        // minutes between two
    int DailyShowCnt = 0;                // -1: no limit
    int ShowCD = 0;                      // minutes between two

    static void Columns(auto &&column)
    {
        column("id", &RewardADController::id);
        column("AdType", &RewardADController::AdType);
        column("CampaignOpen", &RewardADController::CampaignOpen);
        column("CampaignClose", &RewardADController::CampaignClose);
        column("CountryOpen", &RewardADController::CountryOpen);
        column("CountryClose", &RewardADController::CountryClose);
        column("OpenLevel", &RewardADController::OpenLevel);
        column("InpurCnt", &RewardADController::InpurCnt);
        column("RegistTime", &RewardADController::RegistTime);
        column("NoAdState", &RewardADController::NoAdState);
        column("DailyWatchCnt", &RewardADController::DailyWatchCnt);
        column("AdCD", &RewardADController::AdCD);
        column("DailyShowCnt", &RewardADController::DailyShowCnt);
        column("ShowCD", &RewardADController::ShowCD);
    }
};
