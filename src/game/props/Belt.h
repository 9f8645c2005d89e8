#pragma once
#include "game/board/Block.h"
#include <functional>
#include <vector>

class Board;
class Random;

// The conveyor belt, which carries goods past the shelves during the level. The position of a good on the belt is its ract.x; its row is
// -1.
class Belt
{
public:
    static constexpr int Row = -1, Step = 6; // Step: distance in grid units between two new goods
    using Kinds = std::function<std::vector<int>()>;

    Belt(Board &board, float secondsPerStep, Random &random) : board(board), conveyorTimeSpace(secondsPerStep), random(random) {}

    // Returns the next good if one is due at this time, otherwise null. `kinds` returns the kinds that the player can still use.
    Block *GenerateConveyorBlock(double clock, const Kinds &kinds);
    Block &Make(int id, double clock); // creates a good for a magnet
    bool Take(Block &block) { return std::erase(conveyorblocks, &block) > 0; }
    void GiveBack(Block &block) { revertConveyorblocks.push_back(&block); } // it returns before any new good
    bool Holds(const Block &block) const;
    float Way(const Block &block, double clock) const;                    // distance to the right of the belt's start, in grid units
    bool IsConveyorBlockInScreen(const Block &block, double clock) const; // between the sides of the cupboard
    bool HasPassed(const Block &block, double clock) const;               // to the right of the cupboard

    // Distance from the belt's start, left of the screen, to the middle of the cupboard. Depends on the screen's width divided by its
    // height.
    static float LeadOn(float aspect) { return aspect * 30.4f + 7.1f; }
    float lead = LeadOn(9 / 16.f);

    Goods conveyorblocks; // oldest first

private:
    int GetNextBlock(std::vector<int> ids);

    Board &board;
    const float conveyorTimeSpace;
    Random &random;
    Goods revertConveyorblocks;
    double due = 0;
    float place = 0;
    int lastRandomId = 0;
};
