#pragma once
#include <cstdint>
#include <string>

// What an activity says of itself on its button at home. Each fills in what its look has room for.
struct ActivityFace
{
    enum class UpdateType
    {
        Same = 0,
        Up = 1,
        Down = 2
    };

    std::int64_t endTime = 0; // that the button counts down to
    int count = 0, limit = 0; // a bar, a number, "2/5"
    int waiting = 0;          // prizes to be fetched: the number in the red dot
    bool ready = false;       // something can be done there now: a red dot without a number
    int rank = 0;             // the player's, from 1; 0: takes no part
    UpdateType rankChange = UpdateType::Same;
    int theme = 0;        // page of its picture
    std::string discount; // "60%"
};

// What levels have brought an activity, to jump into its button.
struct ButtonProgress
{
    int count = 0;                       // 0: nothing
    std::string icon = {};               // a picture of its own for what jumps
    int streakBefore = 0, streakNow = 0; // wins in a row, where they count
};
