#pragma once
#include "data/tables/ConfigTables.h"
#include "frame/ActivityType.h"
#include "frame/GameEntry.h"
#include <cstdint>

enum class Language;

// What a festival changes.
enum class ModeType
{
    MainMenuBG = 1,
    ChangeScene = 2,
    BGModel = 3,
    FestivalInpur = 4,
    EndlessTreasure = 5
};

struct FestivalInfoDecorator
{
    const FestivalInfo *festivalInfo;
    std::int64_t startTime = -1, endTime = -1; // -1: never
};

// The tables as this player sees them: with the variants of the player's test groups and region in the place of the base tables.
class ConfigManager : public ConfigTables
{
public:
    explicit ConfigManager(std::string folder) : ConfigTables(std::move(folder)) {}

    // The row of a main level. With `loop`, levels after the last one come round again.
    const LevelInfo &GetLevelInfoByPlayerLevel(int playerLevel, bool loop);
    const std::vector<FestivalInfoDecorator> &FestivalInfoDecoratorDic();
    int GetActivityUnlockLevel(ActivityType type) const; // out of reach when the table does not know it

    // For LanguageDataComponent: null for an unknown key, an empty text where a language has none.
    const std::string *FindText(const std::string &key, Language language) const;

    // An index without a variant changes nothing. Who kept a row of the earlier table may go on with it.
    void ReplaceLevelInfo(int index);
    void ReplaceRewardInfo(int index); // and what the region changes in it
    void ReplaceGameConfigInfo(int index);
    void ReplaceInpurInfo(int index);
    void ReplaceAdaptDiffInfo(int index);
    void ReplaceRewardAdConfigInfo(); // for members of group 18
    void ReplaceRewardInfoRegion();

    // Decides on level 1 which activities open when, and never again makes an activity wait for a higher level than it once did.
    void ReplaceActivityUnlockInfo();

private:
    void ReplaceUnlockLevel();

    std::vector<FestivalInfoDecorator> festivalInfoDecoratorDic;
    GameEntry::Registered<ConfigManager> registered{*this};
};
