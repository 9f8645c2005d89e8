#pragma once
#include "engine/base/OrderedMap.h"
#include "game/board/Block.h"
#include <map>
#include <memory>
#include <vector>

// The positions of a level's goods, and how goods move forward. Owns all goods of the level until the next one begins. Independent of time
// and rendering.
class Board
{
public:
    // On the first level the layers keep the order of the file, because its goods are dealt row by row.
    Board(MapData map, bool isFirstLevel);

    Block &NewBlock() { return *goods.emplace_back(std::make_unique<Block>()); }

    int IsRactInter(const Rect &ract) const;          // index of the box that contains it, or -1
    int GetBlockLevelIndex(const Block &block) const; // index of its layer, or -1
    int GetBlockInBoxIndex(const Block &block) const; // index of its box, or -1
    bool IsIceBlockMode() const { return !iceBlocks.Empty(); }
    bool IsBombMode() const { return !bombBlocks.Empty(); }
    bool IsFirstBoxGood(const Block &block) const;
    bool IsRactCross(const Goods &layer, const Rect &ract) const;
    int GetClickedHeightByMapSize() const { return mapData.GetClickedHeightByMapSize(); }

    void CollapseBoxBlock();    // moves goods that lie within a box into it; call once, after dealing
    void CollapseNormalBlock(); // moves goods forward wherever the place in front is free
    bool Remove(Block &block);  // from the front layer or its box; returns false if it is in neither

    int Count() const;                                    // normal goods in layers and boxes
    std::vector<int> GetCurrentAllBlockId() const;        // kinds of normal goods that are left
    std::vector<int> GetCurrentFirstLevelBlockId() const; // kinds of normal goods among FrontGoods
    Block *GetBlockById(int id) const;
    Goods FrontGoods() const; // the fully visible goods: the front layer, and the first good of each box

    MapData mapData;
    std::vector<Goods> blocks; // layers, the front one first
    std::vector<Rect> boxs;
    std::vector<Goods> boxBlocks;         // by box, the next good first
    std::vector<int> boxBlockMaxCounts;   // initial number of goods in each box
    OrderedMap<Block *, int> goldBlocks;  // steps until the golden foil is gone
    OrderedMap<Block *, int> iceBlocks;   // hits left
    OrderedMap<Block *, int> bombBlocks;  // takes left
    Goods canGoldBlocks;                  // goods that may get a golden foil
    std::map<int, std::string> modeNames; // model name of each kind
    std::map<int, Block> IdFindBlock;     // a copy of one good of each kind, for kinds of which none is left

    // Places without a kind, by width. Dealing empties it.
    std::map<int, Goods> blockIndexs;

private:
    void InitLogicMap(bool isFirstLevel);
    void InitBlockFun(Block &block);

    std::vector<std::unique_ptr<Block>> goods;
};
