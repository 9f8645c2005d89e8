/*
 * Holds the game's tables as members and ties each to its stored file, its row type and, for a
 * variant, the table that stands in for it. While a ConfigTables is built, its members are
 * initialised from top to bottom, and each table adds itself to `all`. The tables share `files`
 * and read their bundles through it when they load. The row types are merely declared in this
 * header, so code that looks into a row has to include that row's own header.
 */
#pragma once
#include "data/tables/ConfigFiles.h"
#include "data/tables/ConfigTable.h"

// All tables of the game. If a variant for a test group or region is missing, its base table is used.
class ConfigTables
{
public:
    explicit ConfigTables(std::string folder); // of the packed bundles
    // Defined in the source file because destroying the tables' rows needs the complete row types.
    ~ConfigTables();
    // The tables keep a reference to this object and pointers to their base tables in it, so the
    // tables of a copy would still refer to the first object.
    ConfigTables(const ConfigTables &) = delete;

    // What can be known of a table without its row type, so that code can go through all tables in
    // one loop.
    struct Info
    {
        // A variant has its number in the name: "LevelInfo2" is stored here although its row type
        // is LevelInfo. The file adds the suffix and "_Json".
        std::string name, file; // name of the row type and of the stored file
        // Comes from InfoOf of the row type, which a base and its variants have in common. A
        // changed column therefore affects the files of all of them.
        const RecordInfo *record;
        // True exactly for the tables that were given a base.
        bool variant; // may be missing
    };
    // Has to stay above the tables: their constructors append to it, and members are initialised
    // in the order of declaration. The entries follow that same order.
    std::vector<Info> all;
    // Mutable so that tables can be loaded through a const ConfigTables. Declared before the
    // tables, it is also destroyed after them.
    mutable ConfigFiles files;

    // Levels, goods and difficulty
    ConfigTable<struct LevelInfo> levelInfoDic{*this, "LevelInfo", "(ASS)"};
    // Reads "LevelInfo2(ASS)_Json" if the bundles have it, otherwise "LevelInfo(ASS)_Json". The
    // rows are then a second set, held apart from those of levelInfoDic.
    ConfigTable<struct LevelInfo> levelInfo2Dic{*this, "LevelInfo2", "(ASS)", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo3Dic{*this, "LevelInfo3", "(ASS)", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo4Dic{*this, "LevelInfo4", "(ASS)", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo5Dic{*this, "LevelInfo5", "(ASS)", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo6Dic{*this, "LevelInfo6", "(ASS)", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo7Dic{*this, "LevelInfo7", "", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo8Dic{*this, "LevelInfo8", "", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo9Dic{*this, "LevelInfo9", "", &levelInfoDic};
    ConfigTable<struct LevelInfo> levelInfo10Dic{*this, "LevelInfo10", "", &levelInfoDic};
    // Without a base there is no other file to turn to: the table's own file is read whether or
    // not it exists.
    ConfigTable<struct DailyLevelInfo> dailyLevelInfoDic{*this, "DailyLevelInfo"};
    // Rows of dungeonInfoDic point in here with levelStartId and levelEndId, so ids have to change
    // in both tables together.
    ConfigTable<struct DungeonLevelInfo> dungeonLevelInfoDic{*this, "DungeonLevelInfo"};
    ConfigTable<struct InstanceLevel> InstanceLevelDic{*this, "InstanceLevel", "(ASS)"};
    ConfigTable<struct LevelAdaptInfo> levelAdaptInfo{*this, "LevelAdaptInfo", "(ASS)"};
    // The string, not the member's name, decides which file is read: here
    // "LevelAdaptInfo2(ASS)_Json".
    ConfigTable<struct LevelAdaptInfo> levelAdapt2Info{*this, "LevelAdaptInfo2", "(ASS)", &levelAdaptInfo};
    ConfigTable<struct LevelAdaptInfo> levelAdapt3Info{*this, "LevelAdaptInfo3", "(ASS)", &levelAdaptInfo};
    ConfigTable<struct LevelAdaptInfo> levelAdapt4Info{*this, "LevelAdaptInfo4", "(ASS)", &levelAdaptInfo};
    // Each row has a region count and a list with the rule of each region, which have to agree in
    // length.
    ConfigTable<struct DifficultyLevelConfig> DifficultyLevelConfigDic{*this, "DifficultyLevelConfig"};
    ConfigTable<struct ShelfRegionDifficultyModConfig> ShelfRegionDifficultyModConfigDic{*this, "ShelfRegionDifficultyModConfig"};
    ConfigTable<struct BoxRegionDifficultyModConfig> BoxRegionDifficultyModConfigDic{*this, "BoxRegionDifficultyModConfig"};
    ConfigTable<struct GoodModelInfo> goodModelInfoDic{*this, "GoodModelInfo"};
    ConfigTable<struct UnlockModesInfo> unlockModesInfoDic{*this, "UnlockModesInfo"};
    ConfigTable<struct PropInfo> propInfoDic{*this, "PropInfo"};

    // Rewards, tunables, shop and offers
    ConfigTable<struct RewardSetInfo> rewardSetInfoDic{*this, "RewardSetInfo", "(ASS)"};
    // The variants need not share a suffix: this one has "(ASS)", the next two have none. Each
    // suffix has to match the stored file, or the base would silently be used instead.
    ConfigTable<struct RewardSetInfo> rewardSetInfoDic2{*this, "RewardSetInfo2", "(ASS)", &rewardSetInfoDic};
    ConfigTable<struct RewardSetInfo> rewardSetInfoDic3{*this, "RewardSetInfo3", "", &rewardSetInfoDic};
    ConfigTable<struct RewardSetInfo> rewardSetInfoDic4{*this, "RewardSetInfo4", "", &rewardSetInfoDic};
    // Has the row type of the other reward sets but no base. It is not marked as a variant, and
    // rewardSetInfoDic does not stand in for it.
    ConfigTable<struct RewardSetInfo> rewardSetInfoDicRU{*this, "RewardSetInfoRU"};
    ConfigTable<struct GameConfigInfo> gameConfigInfoDic{*this, "GameConfigInfo", "(ASS)"};
    ConfigTable<struct GameConfigInfo> gameConfigInfo2Dic{*this, "GameConfigInfo2", "(ASS)", &gameConfigInfoDic};
    // Stored as "GameConfigInfo3_Json"; if that is missing, "GameConfigInfo(ASS)_Json" is read.
    ConfigTable<struct GameConfigInfo> gameConfigInfo3Dic{*this, "GameConfigInfo3", "", &gameConfigInfoDic};
    ConfigTable<struct GameConfigInfo> gameConfigInfo4Dic{*this, "GameConfigInfo4", "", &gameConfigInfoDic};
    ConfigTable<struct InPurchaseConfig> inPurchaseConfigDic{*this, "InPurchaseConfig", "(ASS)"};
    // Both variants name the first table as their base, not each other: if variant 3 is missing,
    // variant 2 is not tried.
    ConfigTable<struct InPurchaseConfig> inPurchaseConfig2Dic{*this, "InPurchaseConfig2", "(ASS)", &inPurchaseConfigDic};
    ConfigTable<struct InPurchaseConfig> inPurchaseConfig3Dic{*this, "InPurchaseConfig3", "(ASS)", &inPurchaseConfigDic};
    ConfigTable<struct ShopRevealInfo> shopRevealInfoDic{*this, "ShopRevealInfo"};
    ConfigTable<struct ResidentGiftInfo> ResidentGiftInfoDic{*this, "ResidentGiftInfo"};
    ConfigTable<struct LimitGiftInfo> limitGiftInfoDic{*this, "LimitGiftInfo"};
    ConfigTable<struct FestivalInfo> festivalInfoDic{*this, "FestivalInfo"};
    ConfigTable<struct FestivalBundleInfo> FestivalBundleInfoDic{*this, "FestivalBundleInfo"};
    ConfigTable<struct BreakIceInfo> BreakIceInfoDic{*this, "BreakIceInfo"};

    // Ads
    ConfigTable<struct ADController> AdControllerInfo{*this, "ADController", "(ASS)"};
    ConfigTable<struct ADGroup> adGroupDic{*this, "ADGroup", "(ASS)"};
    ConfigTable<struct RewardADController> RewardAdControllerInfo{*this, "RewardADController", "(ASS)"};
    // The row type is that of RewardAdControllerInfo, so code can use either table in the same
    // way.
    ConfigTable<struct RewardADController> RewardAdControllerInfo2{*this, "RewardADController2", "(ASS)", &RewardAdControllerInfo};
    ConfigTable<struct RewardADConfig> RewardADConfigInfo{*this, "RewardADConfig", "(ASS)"};
    ConfigTable<struct RewardADConfig> RewardADConfigInfo2{*this, "RewardADConfig2", "(ASS)", &RewardADConfigInfo};
    // Not a variant of RewardADConfig in spite of the similar name: it has its own row type and
    // file and no base.
    ConfigTable<struct AdRewardConfig> adRewardConfigDic{*this, "AdRewardConfig"};

    // Activities
    ConfigTable<struct ActivityOpenInfo> activityOpenInfoDic{*this, "ActivityOpenInfo", "(ASS)"};
    ConfigTable<struct ActivityUnlockInfo> activityUnlockInfoDic{*this, "ActivityUnlockInfo", "(ASS)"};
    // Replaced as a whole by its base if the file is missing. Single rows are not filled in: an id
    // that is absent from an existing file stays absent.
    ConfigTable<struct ActivityUnlockInfo> activityUnlockInfo2Dic{*this, "ActivityUnlockInfo2", "(ASS)", &activityUnlockInfoDic};
    // The member's name is longer than the stored one, "Activity_BPLvlInfo(ASS)_Json"; a search
    // for the file has to use the string.
    ConfigTable<struct Activity_BPLvlInfo> activity_BattlePassLevelInfoDic{*this, "Activity_BPLvlInfo", "(ASS)"};
    ConfigTable<struct Activity_BPMainInfo> activity_BattlePassMainInfoDic{*this, "Activity_BPMainInfo", "(ASS)"};
    ConfigTable<struct Activity_CollectInfo> activity_CollectInfoDic{*this, "Activity_CollectInfo", "(ASS)"};
    ConfigTable<struct Activity_LevelChestInfo> activity_LevelChestInoDic{*this, "Activity_LevelChestInfo", "(ASS)"};
    ConfigTable<struct Activity_StarChestInfo> activity_StarChestInoDic{*this, "Activity_StarChestInfo", "(ASS)"};
    ConfigTable<struct Activity_SignInInfo> activity_SignInInfo{*this, "Activity_SignInInfo"};
    ConfigTable<struct Activity_TurnTableInfo> activity_TurnTableInfoDic{*this, "Activity_TurnTableInfo", "(ASS)"};
    ConfigTable<struct Activity_UIPositionInfo> activity_UIPositionInfoDic{*this, "Activity_UIPositionInfo"};
    ConfigTable<struct Activity_StreakClimbInfo> activity_StreakClimbInfo{*this, "Activity_StreakClimbInfo", "(ASS)"};
    ConfigTable<struct Activity_StreakClimbMInfo> activity_StreakClimbMainInfo{*this, "Activity_StreakClimbMInfo", "(ASS)"};
    ConfigTable<struct Activity_StreakRankInfo> activity_StreakRankInfoDic{*this, "Activity_StreakRankInfo"};
    ConfigTable<struct Activity_StreakRankConfigInfo> activity_StreakRankConfigInfoDic{*this, "Activity_StreakRankConfigInfo"};
    ConfigTable<struct Activity_CrossRiverConfig> activity_CrossRiverConfigDic{*this, "Activity_CrossRiverConfig"};
    ConfigTable<struct Activity_InstanceLvlInfo> Activity_InstanceLevelInfoDic{*this, "Activity_InstanceLvlInfo", "(ASS)"};
    ConfigTable<struct Activity_InstanceAdmInfo> Activity_InstanceAdmissionInfoDic{*this, "Activity_InstanceAdmInfo", "(ASS)"};
    // The lists rewardLevel, rewardId and rewardUiType of a row belong together by index: entry 0
    // of each describes the first chest. They have to be kept equally long.
    ConfigTable<struct DungeonInfo> dungeonInfoDic{*this, "DungeonInfo", "(ASS)"};
    // Keyed by id, not by year and month, so the row of a given month has to be searched for.
    ConfigTable<struct DailyActivityReward> dailyActivityRewardDic{*this, "DailyActivityReward"};
    // The key is id; the weekday is a column of its own, dayOfWeekEnum, and need not equal it.
    ConfigTable<struct DayOfWeekInfo> dayOfWeekInfoDic{*this, "DayOfWeekInfo"};
    ConfigTable<struct RaceAward> raceAwardDic{*this, "RaceAward"};
    ConfigTable<struct ModeRaceAward> modeRaceAwardDic{*this, "ModeRaceAward"};
    ConfigTable<struct RandomPlayerName> randomPlayerNameDic{*this, "RandomPlayerName"};
    ConfigTable<struct TreasureHuntingInfo> TreasureHuntingInfoDic{*this, "TreasureHuntingInfo"};
    ConfigTable<struct GemInfos> GemInfosDic{*this, "GemInfos"};
    // This suffix has no brackets, so the file is "Activity_EndlessTreasureInfoASS_Json".
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfoDic{*this, "Activity_EndlessTreasureInfo", "ASS"};
    // The variants 2 to 9 end in "AS" while their base ends in "ASS":
    // "Activity_EndlessTreasureInfo2AS_Json" is tried first, then
    // "Activity_EndlessTreasureInfoASS_Json".
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo2Dic{*this, "Activity_EndlessTreasureInfo2", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo3Dic{*this, "Activity_EndlessTreasureInfo3", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo4Dic{*this, "Activity_EndlessTreasureInfo4", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo5Dic{*this, "Activity_EndlessTreasureInfo5", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo6Dic{*this, "Activity_EndlessTreasureInfo6", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo7Dic{*this, "Activity_EndlessTreasureInfo7", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo8Dic{*this, "Activity_EndlessTreasureInfo8", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    ConfigTable<struct Activity_EndlessTreasureInfo> activity_EndlessTreasureInfo9Dic{*this, "Activity_EndlessTreasureInfo9", "AS",
                                                                                      &activity_EndlessTreasureInfoDic};
    // Layers and themes have one table each, without variants or a base.
    ConfigTable<struct Activity_EndlessTreasureLayer> activity_EndlessTreasureLayerDic{*this, "Activity_EndlessTreasureLayer", "AS"};
    ConfigTable<struct Activity_EndlessTreasureTheme> activity_EndlessTreasureThemeDic{*this, "Activity_EndlessTreasureTheme", "AS"};
    // Name and suffix run together here: the file is "Activity_ETLayerADASS_Json".
    ConfigTable<struct Activity_ETLayerAD> activity_EndlessTreasureLayerADDic{*this, "Activity_ETLayerAD", "ASS"};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfoDic{*this, "Activity_NewTreasureInfo", "(ASS)"};
    // Unlike the endless treasure, this group has the bracketed suffix throughout, in the variants
    // 2 to 9 as well as in the base.
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo2Dic{*this, "Activity_NewTreasureInfo2", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo3Dic{*this, "Activity_NewTreasureInfo3", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo4Dic{*this, "Activity_NewTreasureInfo4", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo5Dic{*this, "Activity_NewTreasureInfo5", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo6Dic{*this, "Activity_NewTreasureInfo6", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo7Dic{*this, "Activity_NewTreasureInfo7", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo8Dic{*this, "Activity_NewTreasureInfo8", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureInfo> activity_NewTreasureInfo9Dic{*this, "Activity_NewTreasureInfo9", "(ASS)",
                                                                              &activity_NewTreasureInfoDic};
    ConfigTable<struct Activity_NewTreasureLayer> activity_NewTreasureLayerDic{*this, "Activity_NewTreasureLayer", "(ASS)"};
    ConfigTable<struct Activity_NewTreasureTheme> activity_NewTreasureThemeDic{*this, "Activity_NewTreasureTheme", "(ASS)"};

    // Collection, texts and other
    ConfigTable<struct CardCcollectInfo> CardCcollectInfoDic{*this, "CardCcollectInfo"};
    ConfigTable<struct CardCcollectGroupInfo> CardCcollectGroupInfoDic{*this, "CardCcollectGroupInfo"};
    ConfigTable<struct ModelCollectionInfo> modelCollectionInfoDic{*this, "ModelCollectionInfo"};
    ConfigTable<struct BGCollectionInfo> BGCollectionInfoDic{*this, "BGCollectionInfo"};
    // The key is the numeric id. Looking up a country by its RegionISOCode means going through the
    // rows.
    ConfigTable<struct CountryRegionInfo> CountryRegionInfoDic{*this, "CountryRegionInfo"};
    ConfigTable<struct ForcedUpdateInfo> ForcedUpdateInfoDic{*this, "ForcedUpdateInfo", "(ASS)"};
    ConfigTable<struct SoundInfo> soundInfoDic{*this, "SoundInfo"};
    // The key type is given because the ids are texts. It has to match the type of the row's first
    // column, whose storage is read as a Key.
    ConfigTable<struct LanguageInfo, std::string> languageInfoDic{*this, "LanguageInfo"};
};
