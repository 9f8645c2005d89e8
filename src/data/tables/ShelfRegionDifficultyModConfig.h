#pragma once

// How many kinds of goods a region of the shelves gets, by the number of its goods.
struct ShelfRegionDifficultyModConfig
{
    int id = 0;
    int BlockCntLevel1 = 0, TypeCnt = 0, BlockCntLevel2 = 0, TypeCnt2 = 0, TypeDivisor = 0;
    int TypeCntMod = 0, RandomWidthCnt = 0;

    static void Columns(auto &&column)
    {
        column("id", &ShelfRegionDifficultyModConfig::id);
        column("BlockCntLevel1", &ShelfRegionDifficultyModConfig::BlockCntLevel1);
        column("TypeCnt", &ShelfRegionDifficultyModConfig::TypeCnt);
        column("BlockCntLevel2", &ShelfRegionDifficultyModConfig::BlockCntLevel2);
        column("TypeCnt2", &ShelfRegionDifficultyModConfig::TypeCnt2);
        column("TypeDivisor", &ShelfRegionDifficultyModConfig::TypeDivisor);
        column("TypeCntMod", &ShelfRegionDifficultyModConfig::TypeCntMod);
        column("RandomWidthCnt", &ShelfRegionDifficultyModConfig::RandomWidthCnt);
    }
};
