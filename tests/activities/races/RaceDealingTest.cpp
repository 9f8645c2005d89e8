/*
 * Checks how a race's series of goods changes the dealing of a level. Deals() deals one level with
 * the same twenty seeds on each call and collects the distinct results, so two calls differ only
 * through their settings.
 */
#include "engine/base/Random.h"
#include "game/board/Board.h"
#include "tests/game/RealMaps.h"
#include <gtest/gtest.h>
#include <set>

using Names = std::vector<std::string>;

// The different sequences of goods that twenty deals of a small level give.
static std::set<Names> Deals(std::vector<int> series, int raceSeries, bool first)
{
    // Loaded anew for each call, because the rules are changed below.
    RealMaps maps;
    GameInfo level = maps.levels.at(1);
    level.modeSeries = std::move(series);
    level.specialMode = level.unuseMode = {};
    maps.rules.raceSeries = raceSeries;
    maps.rules.raceSeriesFirst = first;
    std::set<Names> deals;
    for(std::uint64_t seed = 1; seed <= 20; ++seed)
    {
        Board board(maps.Load(1), false);
        Random random(seed);
        Dealing(board, level, maps.rules, random).Deal();
        Names goods;
        for(const auto &[kind, name] : board.modeNames)
            goods.push_back(name);
        deals.insert(goods);
    }
    return deals;
}

TEST(RaceDealing, TheSeriesIsShuffledEvenWhenItIsNotDealtFirst)
{
    // Without a race, twenty seeds give one sequence; the race's series makes them differ.
    EXPECT_EQ(Deals({2}, 0, false).size(), 1u);
    EXPECT_GT(Deals({2}, 2, false).size(), 1u);
}

TEST(RaceDealing, ALevelThatLacksTheSeriesDoesNotGetIt) { EXPECT_EQ(Deals({1}, 2, true), Deals({1}, 0, false)); }
