#pragma once
#include <string>
#include <vector>

// The level at which an activity unlocks, and the regions that have it.
struct ActivityUnlockInfo
{
    int id = 0;
    std::string name;        // of the ActivityType
    int level = 0;           // from which it can be played
    int LevelPreview = 0;    // from which its button shows
    int dataLife = 0;        // age of the account in days
    bool autoFinish = false; // false: a period stays current until the activity calls ManualFinish
    std::vector<std::string> closeCountry, openCountry;

    static void Columns(auto &&column)
    {
        column("id", &ActivityUnlockInfo::id);
        column("name", &ActivityUnlockInfo::name);
        column("level", &ActivityUnlockInfo::level);
        column("LevelPreview", &ActivityUnlockInfo::LevelPreview);
        column("dataLife", &ActivityUnlockInfo::dataLife);
        column("autoFinish", &ActivityUnlockInfo::autoFinish);
        column("closeCountry", &ActivityUnlockInfo::closeCountry);
        column("openCountry", &ActivityUnlockInfo::openCountry);
    }
};
