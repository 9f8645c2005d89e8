#pragma once
#include <functional>
#include <string>

// What TeamConfirmUI_UIView is opened with.
struct ConfirmData
{
    std::string tip;                   // the question, in the player's language
    std::function<void()> YseCallback; // runs when the player says yes
};
