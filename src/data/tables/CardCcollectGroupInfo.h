#pragma once
#include <string>
#include <vector>

// An album of cards.
struct CardCcollectGroupInfo
{
    int id = 0;
    std::string Name, Icon;
    std::vector<int> Cards;
    int Level = 0; // packs contain its cards from this main level on; -1: never
    int Reward = 0;
    std::vector<int> ActivityId; // the activities whose packs draw from it
    std::string getWay, ActivityIconName;

    static void Columns(auto &&column)
    {
        column("id", &CardCcollectGroupInfo::id);
        column("Name", &CardCcollectGroupInfo::Name);
        column("Icon", &CardCcollectGroupInfo::Icon);
        column("Cards", &CardCcollectGroupInfo::Cards);
        column("Level", &CardCcollectGroupInfo::Level);
        column("Reward", &CardCcollectGroupInfo::Reward);
        column("ActivityId", &CardCcollectGroupInfo::ActivityId);
        column("getWay", &CardCcollectGroupInfo::getWay);
        column("ActivityIconName", &CardCcollectGroupInfo::ActivityIconName);
    }
};
