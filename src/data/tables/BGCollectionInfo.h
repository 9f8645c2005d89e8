/*
 * Holds the names that belong to one background as text and its two settings as integers, and
 * lists them in Columns for a visitor that must accept both types.
 */
#pragma once
#include <string>

// A background of the home screen.
struct BGCollectionInfo
{
    int id = 0;
    std::string resName, titleName, bgName;
    int FestivalBG = 0, WideScreenOffset = 0;

    static void Columns(auto &&column)
    {
        column("id", &BGCollectionInfo::id);
        column("resName", &BGCollectionInfo::resName);
        column("titleName", &BGCollectionInfo::titleName);
        column("bgName", &BGCollectionInfo::bgName);
        column("FestivalBG", &BGCollectionInfo::FestivalBG);
        column("WideScreenOffset", &BGCollectionInfo::WideScreenOffset);
    }
};
