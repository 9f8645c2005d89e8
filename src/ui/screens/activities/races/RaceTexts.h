#pragma once
#include <string>

class RaceActivity;

// The texts that both races show on their track and in their round window.
namespace RaceTexts
{
std::string Round(const RaceActivity &race); // "Round 2"
std::string Goal(const RaceActivity &race);  // what the round asks for
}
