/*
 * Describes a row with two whole numbers and a list of them; a stored table fills id from K,
 * BundlesType from V1 and BundleGroup from V2.
 */
#pragma once
#include <vector>

// Products that a festival sells together.
struct FestivalBundleInfo
{
    int id = 0;
    int BundlesType = 0;
    std::vector<int> BundleGroup;

    static void Columns(auto &&column)
    {
        column("id", &FestivalBundleInfo::id);
        column("BundlesType", &FestivalBundleInfo::BundlesType);
        column("BundleGroup", &FestivalBundleInfo::BundleGroup);
    }
};
