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

// A collect target: a kind of goods that must be eliminated a given number of times.
struct GameTargetRecord
{
    int logicNum = 0; // still to collect
    int showNum = 0;  // the number shown, which follows with a delay
};

// Settings that decide which goods a level uses, in addition to its table row.
struct DealingRules
{
    std::vector<const GoodModelInfo *> models;                        // all models, in table order
    std::vector<int> unlocked;                                        // ids the player has; ignored with allModels
    bool allModels = false;                                           // ignore `unlocked`; for dungeons and instance maps
    bool shuffleSeries = false;                                       // for all modes but the main levels
    int raceSeries = 0;                                               // series of the model race, which is always shuffled; 0: none
    bool raceSeriesFirst = false;                                     // deal that series before the others
    bool isFirstLevel = false;                                        // kinds stand row by row
    std::vector<const ShelfRegionDifficultyModConfig *> shelfRegions; // from front to back; if empty, kinds are spread over the whole board
    const BoxRegionDifficultyModConfig *boxRegion = nullptr;
    int magnets = 0;                           // magnets to place in front of goods
    int magnetRowsFrom = 0, magnetRowsTo = 80; // rows of the shelves that may get magnets

    bool Allow(const GoodModelInfo &model, const GameInfo &levelInfo) const;
    bool SetDifficulty(const ConfigTables &tables, int difficultyLevel); // sets the regions; returns false if there is no such difficulty
};

// Chooses the goods of a board: the kind of each place, the model of each kind, golden foil and collect targets.
class Dealing
{
public:
    Dealing(Board &board, const GameInfo &levelInfo, const DealingRules &rules, Random &random);

    void Deal();                                       // throws an exception that names the rule if the level needs goods that do not exist
    OrderedMap<int, GameTargetRecord> conveyorTargets; // by kind, in display order
    std::string regionLog;                             // for developers: one line per region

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
