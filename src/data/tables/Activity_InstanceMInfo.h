#pragma once
#include <string>

// The opening dates of a group of instance maps. There is no such table at present: the server opens the maps.
struct Activity_InstanceMInfo
{
    int id = 0;
    int GroupID = 0;
    std::string OpenDateInfo;

    static void Columns(auto &&column)
    {
        column("id", &Activity_InstanceMInfo::id);
        column("GroupID", &Activity_InstanceMInfo::GroupID);
        column("OpenDateInfo", &Activity_InstanceMInfo::OpenDateInfo);
    }
};
