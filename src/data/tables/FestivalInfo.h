#pragma once
#include <string>
#include <vector>

// One effect of a festival: a background, a scene, an offer or a treasure chain.
struct FestivalInfo
{
    int id = 0;
    int FestivalType = 0;
    int ModeType = 0;                      // what it changes: see ModeType
    std::string Duration;                  // "y,m,d,h/y,m,d,h" UTC, empty: never
    std::vector<int> Bundles, BundlesType; // for each stage of the offer: the number of products, and its look
    std::vector<int> BundlesRange;         // the first and the last product
    std::string BundlesModel;              // a kind of goods that purchases of the first stage unlock
    std::string BGModelName;               // the room of levels
    std::string Last, CD;                  // it appears in so many levels, then pauses for so many
    std::string level;                     // from which it appears
    std::string BGPic;                     // a BGCollectionInfo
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
