/*
 * Describes a card by name, star number and icon, and gives a visitor the column name of each
 * field.
 */
#pragma once
#include <string>

// A card to collect.
struct CardCcollectInfo
{
    int id = 0;
    std::string Name;
    int Star = 0;
    std::string Icon;

    static void Columns(auto &&column)
    {
        column("id", &CardCcollectInfo::id);
        column("Name", &CardCcollectInfo::Name);
        column("Star", &CardCcollectInfo::Star);
        column("Icon", &CardCcollectInfo::Icon);
    }
};
