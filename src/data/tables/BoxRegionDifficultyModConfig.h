/*
 * Carries three integer counts per row, each 0 until it is set, and passes their column names and
 * member pointers to whatever visitor Columns receives.
 */
#pragma once

// How many kinds of goods the boxes get.
struct BoxRegionDifficultyModConfig
{
    int id = 0;
    int DefaultTypeCnt = 0, RandomTypeCnt = 0, RandomWidthCnt = 0;

    static void Columns(auto &&column)
    {
        column("id", &BoxRegionDifficultyModConfig::id);
        column("DefaultTypeCnt", &BoxRegionDifficultyModConfig::DefaultTypeCnt);
        column("RandomTypeCnt", &BoxRegionDifficultyModConfig::RandomTypeCnt);
        column("RandomWidthCnt", &BoxRegionDifficultyModConfig::RandomWidthCnt);
    }
};
