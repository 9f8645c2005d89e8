#pragma once
#include <functional>
#include <string>

// What a player may be called, and how the servers hear of it.
namespace PlayerName
{
bool IsValid(const std::string &name); // 3 to 15 characters; says so when it is not

// Tells the player how it went. The name changes only when the servers have stored it.
void Upload(const std::string &name, std::function<void(bool stored)> answered);
}
