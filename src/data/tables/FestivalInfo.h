#pragma once
#include <string>
#include <vector>

// One effect of a festival: a background, a scene, an offer or a treasure chain.
struct FestivalInfo
{
    int id = 0;
    int FestivalType = 0;
    int ModeType = 0;     // what it changes: see ModeType
    std::string Duration; // "y,m,d,h/y,m,d,h" UTC, empty: never
    std::vector<int> Bundles, BundlesType, BundlesRange;
    std::string BundlesModel, BGModelName, Last, CD, level;
    std::string BGPic; // a BGCollectionInfo
    std::string BGPicDesc, BGTagStr, ChangeScene;

    static void Columns(auto &&column)
    {
        column("id", &FestivalInfo::id);
        column("FestivalType", &FestivalInfo::FestivalType);
        column("ModeType", &FestivalInfo::ModeType);
        column("Duration", &FestivalInfo::Duration);
        column("Bundles", &FestivalInfo::Bundles);
        column("BundlesType", &FestivalInfo::BundlesType);
        column("BundlesRange", &FestivalInfo::BundlesRange);
        column("BundlesModel", &FestivalInfo::BundlesModel);
        column("BGModelName", &FestivalInfo::BGModelName);
        column("Last", &FestivalInfo::Last);
        column("CD", &FestivalInfo::CD);
        column("level", &FestivalInfo::level);
        column("BGPic", &FestivalInfo::BGPic);
        column("BGPicDesc", &FestivalInfo::BGPicDesc);
        column("BGTagStr", &FestivalInfo::BGTagStr);
        column("ChangeScene", &FestivalInfo::ChangeScene);
    }
};
