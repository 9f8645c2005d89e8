#pragma once
#include <functional>
#include <string>

// Validates the player's name and uploads it.
namespace PlayerName
{
bool IsValid(const std::string &name); // 3 to 15 characters; shows a toast otherwise

// Shows the result in a toast. The local name changes only after the server has stored it.
void Upload(const std::string &name, std::function<void(bool stored)> answered);
}
