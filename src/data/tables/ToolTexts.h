#pragma once
#include <string>
#include <string_view>

// The level editor and the debug console keep their given texts as keys and show them in English. Returns the key if there is no
// translation. A placeholder such as {0} stands in both.
std::string English(std::string_view key);
