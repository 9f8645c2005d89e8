#pragma once
#include <string>
#include <vector>

// How rules for ads say whom they mean. No range holds for everybody.
bool IsInpurOpen(float paid, const std::vector<std::string> &range);       // dollars; one: at most, -1 any; two: from, below
bool IsRegistTimeOpen(float hours, const std::vector<std::string> &range); // age of the account; one: from; two: from, below
