#pragma once
#include "data/tables/ConfigTables.h"
#include "frame/ActivityType.h"
#include "frame/GameEntry.h"
#include <cstdint>
#include <optional>

enum class Language;
struct DateTime;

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

// The tables for this player: base tables are replaced by the variants of the player's test groups and region.
class ConfigManager : public ConfigTables
{
public:
    explicit ConfigManager(std::string folder);
    ~ConfigManager();

    const std::vector<FestivalInfoDecorator> &FestivalInfoDecoratorDic() { return GetFestivals().all; }
    const std::vector<FestivalInfoDecorator> &GetFestivalSales() { return GetFestivals().sales; }
    int GetActivityUnlockLevel(ActivityType type) const; // INT_MAX if the table has no row for it

    // The calendar's row for a UTC date, or null. The table holds the first years; later ones are read from one file per year.
    const ActivityOpenInfo *FindActivityOpenInfo(const DateTime &date);

    // For LanguageDataComponent: null for an unknown key, an empty text where a language has none.
    const std::string *FindText(const std::string &key, Language language) const;

    // ---- These depend on the player's records and are defined in PlayerTables.cpp. ----

    // The row of a main level. With `loop`, levels past the last one repeat earlier rows.
    const LevelInfo &GetLevelInfoByPlayerLevel(int playerLevel, bool loop);

    // An index without a variant changes nothing. References to rows of the previous table stay valid.
    void ReplaceLevelInfo(int index);
    void ReplaceRewardInfo(int index); // also applies the regional rows
    void ReplaceGameConfigInfo(int index);
    void ReplaceInpurInfo(int index);
    void ReplaceAdaptDiffInfo(int index);
    void ReplaceRewardAdConfigInfo(); // for members of group 18
    void ReplaceRewardInfoRegion();

    // Chooses the unlock table once, on level 1. An activity's unlock level never rises again for this player.
    void ReplaceActivityUnlockInfo();

private:
    struct Festivals
    {
        std::vector<FestivalInfoDecorator> all, sales; // sales: those that sell bundles and have a time
    };
    const Festivals &GetFestivals();
    void ReplaceUnlockLevel();
    void ReadCalendarYear(int year);

    std::map<int, std::shared_ptr<const ActivityOpenInfo>> laterCalendarDays; // by id, which is the date
    std::optional<Festivals> festivalInfoDecoratorDic;                        // read on first use
    GameEntry::Registered<ConfigManager> registered{*this};
};
