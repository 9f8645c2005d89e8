/*
 * Describes a row of texts, a list, a flag and a number, stored as K and V1 to V8 in the order of
 * Columns.
 */
#pragma once
#include <string>
#include <vector>

// A series of goods in the collection.
struct ModelCollectionInfo
{
    int id = 0;
    std::string bgName, iconName, windownName, windownTitle, titleName;
    std::vector<int> modeSeries;
    // The cell must be true or false; 0 and 1 are refused.
    bool activity = false;
    int reward = 0;

    static void Columns(auto &&column)
    {
        column("id", &ModelCollectionInfo::id);
        column("bgName", &ModelCollectionInfo::bgName);
        column("iconName", &ModelCollectionInfo::iconName);
        column("windownName", &ModelCollectionInfo::windownName);
        column("windownTitle", &ModelCollectionInfo::windownTitle);
        column("titleName", &ModelCollectionInfo::titleName);
        // The list is cell V6, and one series still has to be written as a list, such as [3].
        column("modeSeries", &ModelCollectionInfo::modeSeries);
        column("activity", &ModelCollectionInfo::activity);
        column("reward", &ModelCollectionInfo::reward);
    }
};
