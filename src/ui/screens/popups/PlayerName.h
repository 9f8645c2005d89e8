#pragma once
#include <functional>
#include <string>

// What a player may be called, and how the servers hear of it.
namespace PlayerName
{
bool IsValid(const std::string &name); // 3 to 15 characters; says so when it is not

// Tells the player how it went; `renamed` is called only when the new name is stored.
void Upload(const std::string &name, std::function<void()> renamed);
}
