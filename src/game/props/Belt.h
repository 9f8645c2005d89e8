#pragma once
#include "game/board/Block.h"
#include <functional>
#include <vector>

class Board;
class Random;

// Goods that ride past before the shelves, for as long as the level runs. Each keeps its place on the belt in ract.x; its row is -1.
class Belt
{
public:
    static constexpr int Row = -1, Step = 6; // units that the belt moves in the time from one good to the next
    using Kinds = std::function<std::vector<int>()>;

    Belt(Board &board, float secondsPerStep, Random &random) : board(board), conveyorTimeSpace(secondsPerStep), random(random) {}

    // New goods, one at most, that are due by this clock. `kinds` says which the player can still use.
    Block *GenerateConveyorBlock(double clock, const Kinds &kinds);
    void StartEarly(float steps);      // as if it had been running for so many steps: their goods are due at once
    Block &Make(int id, double clock); // one that a magnet calls
    bool Take(Block &block) { return std::erase(conveyorblocks, &block) > 0; }
    void GiveBack(Block &block) { revertConveyorblocks.push_back(&block); } // comes before any new one
    bool Holds(const Block &block) const;
    float Way(const Block &block, double clock) const; // to the right from the belt's beginning, in units
    bool IsConveyorBlockInScreen(const Block &block, double clock) const;

    Goods conveyorblocks; // the oldest first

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
