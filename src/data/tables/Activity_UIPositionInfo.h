#pragma once
#include <string>

// Where the button of an activity stands on the home screen. The id is the activity's number.
struct Activity_UIPositionInfo
{
    int id = 0;
    int leftRight = 0; // 0: on the left, 1: on the right, 2: no button
    int Rank = 0;      // the lowest one stands at the top
    std::string name;  // for readers of the table

    static void Columns(auto &&column)
    {
        column("id", &Activity_UIPositionInfo::id);
        column("leftRight", &Activity_UIPositionInfo::leftRight);
        column("Rank", &Activity_UIPositionInfo::Rank);
        column("name", &Activity_UIPositionInfo::name);
    }
};
