#pragma once
#include <string>
#include <vector>

// Range tests of the ad rules. An empty range matches every player.
bool IsInpurOpen(float paid, const std::vector<std::string> &range);       // dollars; one: at most, -1 any; two: from, below
bool IsRegistTimeOpen(float hours, const std::vector<std::string> &range); // age of the account; one: from; two: from, below
