#pragma once
#include <vector>

// Which products the shop shows first, and which after "show more", by what the player paid so far.
struct ShopRevealInfo
{
    int id = 0;
    int buy = 0;
    std::vector<int> inpurCost;
    int shopOpen = 0, shopShowMore = 0;
    std::vector<int> revealIds, showMoreIds;

    static void Columns(auto &&column)
    {
        column("id", &ShopRevealInfo::id);
        column("buy", &ShopRevealInfo::buy);
        column("inpurCost", &ShopRevealInfo::inpurCost);
        column("shopOpen", &ShopRevealInfo::shopOpen);
        column("shopShowMore", &ShopRevealInfo::shopShowMore);
        column("revealIds", &ShopRevealInfo::revealIds);
        column("showMoreIds", &ShopRevealInfo::showMoreIds);
    }
};
