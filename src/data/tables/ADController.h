/*
 * Holds one row of ad timing rules, in which interstitials and banners have separate opening
 * levels and separate conditions on account age and purchases.
 */
#pragma once
#include <string>

// When interstitials and banners may appear, by the player's install campaign.
struct ADController
{
    int id = 0;
    std::string desc; // campaign
    int InterAdOpenLevel = 0;
    // Kept as text here, so whoever applies these conditions has to parse them.
    std::string InterRegistTime, InterInpurCnt;
    int PlayCD = 0; // seconds between interstitials
    int BannerAdOpenLevel = 0;
    std::string BannerRegistTime, BannerInpurCnt;

    // Passes each column name with its field to the callback. A new field must be added here too,
    // or the callback never sees it.
    static void Columns(auto &&column)
    {
        column("id", &ADController::id);
        column("desc", &ADController::desc);
        column("InterAdOpenLevel", &ADController::InterAdOpenLevel);
        column("InterRegistTime", &ADController::InterRegistTime);
        column("InterInpurCnt", &ADController::InterInpurCnt);
        column("PlayCD", &ADController::PlayCD);
        column("BannerAdOpenLevel", &ADController::BannerAdOpenLevel);
        column("BannerRegistTime", &ADController::BannerRegistTime);
        column("BannerInpurCnt", &ADController::BannerInpurCnt);
    }
};
