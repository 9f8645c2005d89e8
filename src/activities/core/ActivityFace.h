#pragma once
#include <cstdint>
#include <string>

// What an activity's button shows. Each activity fills in only the fields that its look uses.
struct ActivityFace
{
    enum class UpdateType
    {
        Same = 0,
        Up = 1,
        Down = 2
    };

    std::int64_t endTime = 0; // end of the count-down
    int count = 0, limit = 0; // a bar, a number, "2/5"
    int waiting = 0;          // unclaimed prizes: the number in the red dot
    bool ready = false;       // shows a red dot without a number
    int rank = 0;             // the player's, from 1; 0: not taking part
    UpdateType rankChange = UpdateType::Same;
    int theme = 0;          // page of its picture
    std::string discount{}; // "60%"
};

// Progress from the last levels, shown as an item that jumps into the activity's button.
struct ButtonProgress
{
    int count = 0;                       // 0: nothing
    std::string icon = {};               // replaces the item's default picture
    int streakBefore = 0, streakNow = 0; // wins in a row, where they count
};
