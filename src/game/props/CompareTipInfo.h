#pragma once
#include <limits>
#include <tuple>

// Reserved: nothing uses it. Ranks the kinds of goods for a hint.
struct CompareTipInfo
{
    int SelectedCnt = -1;                             // goods of this kind in the tray
    int GoldCnt = -1;                                 // candidates with a gold cover
    int GoldRemain = std::numeric_limits<int>::max(); // the sum of those covers' remaining counts
    int boxCnt = -1;                                  // candidates at the front of a box
    float minHeight = std::numeric_limits<float>::max(), minX = std::numeric_limits<float>::max();

    // True if a ranks before b, or if they tie. Because of the tie it cannot serve as the comparison of std::sort.
    static bool Compare(const CompareTipInfo &a, const CompareTipInfo &b)
    {
        return std::tie(b.SelectedCnt, b.GoldCnt, a.GoldRemain, b.boxCnt, a.minHeight, a.minX) <=
               std::tie(a.SelectedCnt, a.GoldCnt, b.GoldRemain, a.boxCnt, b.minHeight, b.minX);
    }
};
