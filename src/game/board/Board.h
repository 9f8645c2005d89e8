#pragma once
#include "engine/base/OrderedMap.h"
#include "game/board/Block.h"
#include <map>
#include <memory>
#include <vector>

class Random;

// Where the goods of a level stand and how they move up. It knows nothing of players, time or pictures, and it owns all goods of the
// level until the next one begins.
class Board
{
public:
    // Layers keep the order of the file on the very first level, whose goods are dealt row by row.
    Board(MapData map, bool isFirstLevel);

    Block &NewBlock() { return *goods.emplace_back(std::make_unique<Block>()); }

    int IsRactInter(const Rect &ract) const;          // the box it lies in, or -1
    int GetBlockLevelIndex(const Block &block) const; // its layer, or -1
    int GetBlockInBoxIndex(const Block &block) const; // its box, or -1
    bool IsIceBlockMode() const { return !iceBlocks.Empty(); }
    bool IsBombMode() const { return !bombBlocks.Empty(); }
    bool IsFirstBoxGood(const Block &block) const;
    bool IsRactCross(const Goods &layer, const Rect &ract) const;
    int GetClickedHeightByMapSize() const { return mapData.GetClickedHeightByMapSize(); }

    void CollapseBoxBlock();    // goods within a box go into it; once, after the goods are dealt
    void CollapseNormalBlock(); // goods come forward wherever nothing stands before them
    bool Remove(Block &block);  // from the front layer or its box; false: it stood in neither

    int Count() const;                                    // normal goods in layers and boxes
    std::vector<int> GetCurrentAllBlockId() const;        // kinds of normal goods that are left
    std::vector<int> GetCurrentFirstLevelBlockId() const; // kinds of normal goods among FrontGoods
    Block *GetBlockById(int id) const;
    Goods FrontGoods() const; // what a player sees whole: the front layer, and the first of each box

    MapData mapData;
    std::vector<Goods> blocks;            // layers, the front one first
    std::vector<Rect> boxs;               // as placed on the shelves
    std::vector<Goods> boxBlocks;         // of each box, the one to be taken first
    std::vector<int> boxBlockMaxCounts;   // how many it held at first
    OrderedMap<Block *, int> goldBlocks;  // golden foil: steps left
    OrderedMap<Block *, int> iceBlocks;   // hits left
    OrderedMap<Block *, int> bombBlocks;  // takes left
    Goods canGoldBlocks;                  // could be golden
    std::map<int, std::string> modeNames; // model of each kind
    std::map<int, Block> IdFindBlock;     // a sample of each kind, for when none is left

    // Places to be dealt: of each width, the goods that have no kind yet. Emptied by the dealing.
    std::map<int, Goods> blockIndexs;

private:
    void InitLogicMap(bool isFirstLevel);
    void InitBlockFun(Block &block);

    std::vector<std::unique_ptr<Block>> goods;
};
