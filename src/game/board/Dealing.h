#pragma once
#include "engine/base/OrderedMap.h"
#include <map>
#include <string>
#include <vector>

class Board;
class ConfigTables;
class Random;
struct GameInfo;
struct GoodModelInfo;
struct BoxRegionDifficultyModConfig;
struct ShelfRegionDifficultyModConfig;
struct Block;

// A collect target: goods of one kind that have to vanish.
struct GameTargetRecord
{
    int logicNum = 0; // still to collect
    int showNum = 0;  // as the player sees it, a little later
};

// What decides which goods a level shows, besides its own row.
struct DealingRules
{
    std::vector<const GoodModelInfo *> models;                        // all there are, in the order of their table
    std::vector<int> unlocked;                                        // ids the player has; ignored with allModels
    bool allModels = false;                                           // in dungeons and on instance maps
    bool shuffleSeries = false;                                       // everywhere but on the main road
    int raceSeries = 0;                                               // the model race counts this series, which is shuffled; 0: none
    bool raceSeriesFirst = false;                                     // and dealt before the others
    bool isFirstLevel = false;                                        // kinds stand row by row
    std::vector<const ShelfRegionDifficultyModConfig *> shelfRegions; // from the front to the back; none: kinds lie anywhere
    const BoxRegionDifficultyModConfig *boxRegion = nullptr;
    int magnets = 0;                           // magnet goods before the shelves
    int magnetRowsFrom = 0, magnetRowsTo = 80; // on boards between these rows

    bool Allow(const GoodModelInfo &model, const GameInfo &levelInfo) const;
    bool SetDifficulty(const ConfigTables &tables, int difficultyLevel); // its regions; false: there is no such one
};

// Decides which goods stand on the places of a board: kinds of three and more, a model for each kind, foil and collect targets.
class Dealing
{
public:
    Dealing(Board &board, const GameInfo &levelInfo, const DealingRules &rules, Random &random);

    void Deal(); // all of it; throws, and names the rule, when the level asks for goods that do not exist
    OrderedMap<int, GameTargetRecord> conveyorTargets; // by kind, in the order they are shown
    std::string regionLog;                             // a line for each region

private:
    void RemapBlockIndexs();
    void FirstLevelSet();
    void GetModels();
    void SetBloctType();
    void SetBlockTypeNew(); // by regions
    int GetGoodModelCntByWidth(int width) const;
    int ModTypeCnt(int width, int typeCnt, int goods) const;
    void GiveKind(Block &block, int modelId, const GoodModelInfo &model);
    void DistributionModel(int width, int modelId, const GoodModelInfo &model, int groupId, int triples);
    void DistributionModelToBlock(int width, int modelId, const GoodModelInfo &model, int groupId);
    Block &PopupBlock(int width, int groupId);
    const GoodModelInfo &NextModel(int width);
    void SetGold();
    void SetGainBlock();
    bool IsBlockCanGold(const Block &block) const;
    template <class T> void RemapList(std::vector<T> &list);

    Board &board;
    const GameInfo &levelInfo;
    const DealingRules &rules;
    Random &random;
    std::map<int, std::vector<const GoodModelInfo *>> goodModelInfoListByWidth; // the next one first
};
