/*
 * Feeds the small helpers for tables, progress bars, prices, random draws and escaped text with
 * edge cases, mostly input and expected result side by side. The random ones are given input that
 * leaves one possible outcome, so no fixed seed is needed.
 */
#include "frame/GameUtils.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "frame/CultureUtils.h"
#include "frame/UTF8String.h"
#include <gtest/gtest.h>

using namespace GameUtils;
using CultureUtils::ParsePrice;

TEST(GameUtils, LoopsTheLastRowsOfATable)
{
    struct Case
    {
        // Past row 10 the six rows from 5 to 10 come round again: 11 gives 5, 16 would give 10,
        // and 17 is back at 5.
        int id, row;
    } cases[] = {{3, 3}, {10, 10}, {11, 5}, {12, 6}, {17, 5}};
    for(const auto &[id, row] : cases)
        EXPECT_EQ(GetLoopRealID(id, 5, 10), row) << id;
}

TEST(GameUtils, MapsProgressToABarOfEqualSteps)
{
    struct Case
    {
        // Each stretch fills a third of the bar, however long it is: 70 is halfway from 40 to 100,
        // so 25 of 30. Values outside are held at the ends.
        float progress, bar;
    } cases[] = {{-1, 0}, {0, 0}, {5, 1.f / 6}, {10, 1.f / 3}, {40, 2.f / 3}, {70, 5.f / 6}, {100, 1}, {101, 1}};
    for(const auto &[progress, bar] : cases)
        EXPECT_FLOAT_EQ(Remap({0, 10, 40, 100}, {0, 10, 20, 30}, progress), bar) << progress;
    // Lists of different length give -1 instead of a position.
    EXPECT_EQ(Remap({0, 10}, {0, 10, 20}, 5), -1);
}

TEST(GameUtils, ReadsPrices)
{
    Log::Watch log;
    EXPECT_FLOAT_EQ(ParsePrice("1,299.99"), 1299.99f);
    EXPECT_FLOAT_EQ(ParsePrice("4,99"), 499); // groups may have any length
    EXPECT_FLOAT_EQ(ParsePrice(""), 0);
    EXPECT_EQ(log.errors, 0);
    EXPECT_FLOAT_EQ(ParsePrice("free"), 0);
    EXPECT_EQ(log.errors, 1);
}

TEST(GameUtils, DrawsByWeightAndWithoutRepeats)
{
    Random random;
    for(int i = 0; i < 20; ++i)
        EXPECT_EQ(OddsRandom({0, 5, 0}, random), 1);
    EXPECT_EQ(OddsRandom({0, 0}, random), 0);
    EXPECT_EQ(OddsRandom({}, random), 0);

    // The upper bound is excluded, so six draws must use up 3 to 8, and a seventh has nothing
    // left.
    std::vector<int> drawn = ListExtension::RandomUnduplicated(3, 9, 6, random), gap{1, 3};
    EXPECT_TRUE(ListIsConsequent(drawn));
    EXPECT_EQ(drawn, (std::vector{3, 4, 5, 6, 7, 8}));
    EXPECT_FALSE(ListIsConsequent(gap));
    const Log::Watch log;
    EXPECT_THROW(ListExtension::RandomUnduplicated(3, 9, 7, random), std::out_of_range);
}

TEST(GameUtils, DecodesOnlyCompleteUnicodeEscapes)
{
    EXPECT_EQ(UnicodeToString("a\\u4E2d\\U00e9"), "a中é");
    EXPECT_EQ(UnicodeToString("\\ud83d\\ude00"), "\U0001F600");
    // Unknown, broken or cut-off escapes stay as they are.
    EXPECT_EQ(UnicodeToString("\\x41 \\u12g4 \\u12"), "\\x41 \\u12g4 \\u12");
}

TEST(UTF8String, EscapesAndUnescapes)
{
    const UTF8String escaped = UTF8String::ValueOf("é中");
    // é is kept and only 中 is escaped, with capital hex digits.
    EXPECT_EQ(escaped.Escaped(), "é\\u4E2D");
    EXPECT_EQ(escaped.ToString(), "é中");
    // An unknown escape loses its backslash: \q becomes q.
    EXPECT_EQ(UTF8String("a\\n\\q\\\\\\/").ToString(), "a\nq\\/");
    EXPECT_EQ(UTF8String("\\u12\\").ToString(), "\\u12\\");
}
